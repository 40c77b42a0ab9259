#pragma once
// EventSystem: brings touches to what they touch. Each finger is a pointer of its own, and so is the mouse.

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace engine {

struct PointerEvent {
    int pointerId = 0;
    Vector2 position; // pixels from the bottom left of the screen
    Vector2 pressPosition;
    Vector2 delta; // since the last frame
    Vector2 scroll;
    bool isDragging = false;
    Ref<SceneObject> pressedObject;
    // Set by a handler: those after it on the same object should leave the event alone.
    bool isUsed = false;
};

struct PointerHit {
    Ref<SceneObject> object;
    int layer = 0;
};

class EventSystem {
public:
    // Everything that takes pointers under this place, topmost first.
    static std::vector<PointerHit> RaycastAll(Vector2 pixel);
    static bool IsOverInterface(Vector2 pixel) { return !RaycastAll(pixel).empty(); }
    static bool IsPointerOverInterface(int pointerId);

    // Pixels that a finger may move before a press becomes a drag, for each 100 dots per inch.
    static inline float dragThreshold = 10.0f;

    // Off, no interface object gets pointers.
    static inline bool isEnabled = true;

private:
    friend class World;
    static void Deliver();
    static void Clear();
};

} // namespace engine
