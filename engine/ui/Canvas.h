#pragma once
// Canvas: what interface objects below it are drawn on: the screen, or a plane in the world that can be tapped too.
// CanvasGroup: shows, hides and blocks a part of it at once.

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class Camera;

GAME_ENUM(CanvasKind, int, Screen, World)

class Canvas : public Component {
    COMPONENT(Canvas, Component)

public:
    using RequiredComponents = ComponentList<RectTransform>;

    CanvasKind kind = CanvasKind::Screen;
    int order = 0; // larger is drawn later and tapped first
    // The screen counts as this large; where its shape differs, width and height are asked by `match` (0 width, 1
    // height).
    Vector2 referenceSize{1920.0f, 1080.0f};
    float match = 0.5f;
    // Whether pointers reach what is on it.
    bool takesPointers = true;
    Ref<Camera> camera; // of canvases in the world; none is the main one

    // Pixels a unit.
    float GetScale() const;

    static std::vector<Ref<Canvas>> GetAll(); // active and enabled ones, in the order of drawing

    // Places everything below now, children first, instead of before the next picture.
    static void RebuildLayout(SceneObject& object);
    static void RebuildAll();

    FIELDS(kind, order, referenceSize, match, takesPointers, camera)

private:
    void WhenEnabled();
    void WhenDisabled();
};

class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, Component)

public:
    static constexpr bool isOnePerObject = true;

    // Multiplied down the tree. Something invisible still takes pointers unless it is told not to.
    float alpha = 1.0f;
    bool interactable = true;
    bool blocksPointers = true;
    bool ignoresParentGroups = false;

    void Show(bool visible); // all three at once

    FIELDS(alpha, interactable, blocksPointers, ignoresParentGroups)
};

} // namespace engine
