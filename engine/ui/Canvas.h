#pragma once
// Canvas: what interface objects below it are drawn on: the screen, or a plane in the world that can be tapped too.
// CanvasGroup: shows, hides and blocks a part of it at once.
//
//   SceneObject& top = scene.AddObject("HUD");
//   top.AddComponent<Canvas>().order = 10;
//   SceneObject& horn = top.AddChild("Horn");
//   horn.AddComponent<RectTransform>().Place({1, 0}, {-40, 40}, {160, 160});
//   horn.AddComponent<Image>();
//   horn.AddComponent<Button>().OnClicked.Add(this, &Hud::Honk);

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <optional>

namespace engine {

class Camera;

GAME_ENUM(CanvasKind, int, Screen, World)

class Canvas : public Component {
    COMPONENT(Canvas, Component)

public:
    using RequiredComponents = ComponentList<RectTransform>;
    static constexpr bool isOnePerObject = true;

    // A canvas below another one is a part of that: it is drawn in its place there and only says whether pointers
    // reach what is on it. The rest of these fields counts for the outermost one.
    CanvasKind kind = CanvasKind::Screen; // WorldCanvas is the other one
    int order = 0;                        // larger is drawn later and tapped first; of two equal ones, that made later
    // The screen counts as this large, or as higher or wider where its shape differs, never as smaller: what fits into
    // this size fits on every screen.
    Vector2 referenceSize{1920.0f, 1080.0f};
    // Whether pointers reach what is on it.
    bool takesPointers = true;
    Ref<Camera> camera; // of canvases in the world; none is the main one

    bool IsOutermost() const;
    // Pixels a unit, on the screen.
    float GetScale() const;
    // What lies under this pixel lies on this ray. None when a canvas in the world has no camera.
    std::optional<Ray> GetRayThrough(Vector2 pixel) const;

    static std::vector<Ref<Canvas>> GetAll(); // active and enabled ones, in the order of drawing
    // The nearest one at or above the object, and the outermost; null when there is none.
    static Canvas* FindNearest(const SceneObject& object);
    static Canvas* FindOutermost(const SceneObject& object);

    // Lays out the object and everything below it now instead of before the next picture.
    static void RebuildLayout(SceneObject& object);
    static void RebuildAll();

    // Moves what is shown on the screen so many pixels up, but for canvases of this order and above: over letters at
    // its foot one sees what one writes. 0 puts it back.
    static void PushUp(float pixels, int below);

    FIELDS(kind, order, referenceSize, takesPointers, camera)

private:
    void WhenEnabled();
    void WhenDisabled();
    void FitToScreen();
};

// Stands in the world where its object does, with 1 unit a metre unless that is scaled. Cards on a map, for example.
class WorldCanvas : public Canvas {
    COMPONENT(WorldCanvas, Canvas)

public:
    WorldCanvas() { kind = CanvasKind::World; }
};

class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr int executionOrder = -1; // before the controls, which ask it for changes

    // Multiplied down the tree. Something invisible still takes pointers unless it is told not to.
    float alpha = 1.0f;
    bool interactable = true;
    bool blocksPointers = true;
    bool ignoresParentGroups = false;

    void Show(bool visible); // all three at once

    // Whether a group below ignores this one. Remembered, as the search for what lies under a finger skips hidden
    // screens by it.
    bool HasIndependentGroupBelow() const;

    // Grows whenever anything below any group may have become usable or unusable.
    static std::uint32_t GetSwitchCount();
    static void NoticeSwitched();

    FIELDS(alpha, interactable, blocksPointers, ignoresParentGroups)

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();

    bool _wasInteractable = true;
    bool _ignoredParentGroups = false;
    mutable bool _hasIndependentGroupBelow = false;
    mutable std::uint32_t _searchedAt = 0; // the count of switches
};

// What all groups from the outermost canvas down to an object come to.
struct GroupState {
    float alpha = 1.0f;
    bool interactable = true;
    bool blocksPointers = true;

    static GroupState At(const SceneObject& object);
    // For walks down the tree: this state with the object's own group, if it has one that is switched on.
    GroupState With(const SceneObject& object) const;
};

} // namespace engine
