#pragma once
// EventSystem: brings touches to what they touch. Each finger is a pointer of its own, and so is the mouse.
//
// A component gets what it has a method for: WhenPointerDown, WhenPointerUp, WhenPointerClicked, WhenPointerEntered,
// WhenPointerLeft, WhenDragStarted, WhenDragged, WhenDragEnded, WhenScrolled, each with a PointerEvent&. It must be on
// an object with a graphic that takes pointers, or above one: an event goes to the topmost graphic under the finger and
// from there up to the first object that wants it. All its components get it, in their order.
//
// A press belongs to the object that it began on until the finger is lifted, wherever that goes. It is a click if the
// finger is lifted over the same object and no other one has taken it for a drag, as a scroll view does with presses on
// the buttons in it once the finger has moved further than `dragThreshold`. What takes both presses and drags, as a
// slider or a steering wheel, is dragged from the first pixel on.
//
// A hurried second tap is meant for what the player saw: what the first tap has brought to its place takes no click
// yet.

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace engine {

struct PointerEvent {
    int pointerId = 0; // of its touch
    Vector2 position;  // pixels from the bottom left of the screen
    Vector2 pressPosition;
    Vector2 delta;  // since the last frame
    Vector2 scroll; // notches of the wheel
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

    // As if a finger had tapped the object, whatever lies over it: for keys that press a control.
    static void Tap(SceneObject& object);

    // How far a finger may move before a press becomes a drag: a share of the screen's height.
    static inline float dragThreshold = 0.015f;

    // What has just come by itself takes no press yet: fingers were meant for what stood there.
    static void HoldBack(double seconds);

    // Off, no interface object gets pointers, and presses that are under way end.
    static inline bool isEnabled = true;

private:
    friend class World;
    static void Deliver();
    static void Clear();
};

} // namespace engine
