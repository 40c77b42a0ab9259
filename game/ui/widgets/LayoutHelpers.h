#pragma once
// Helpers that place things: pages that snap, cells that go by the width, and what stands over a thing in the world.

#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"

#include <vector>

namespace ui {

// On the content of a scroll view whose children are pages: the nearest one comes to the middle and is larger than the
// others.
class SwipeMenuNew : public engine::Component {
    COMPONENT(SwipeMenuNew, Component)

public:
    engine::Ref<engine::SceneObject> _Scrollbar; // the horizontal one
    FIELDS(_Scrollbar)

private:
    void EachFrame();

    float _ScrollPos = 0.0f; // of the bar, where it was let go
};

// Beside a grid: as many columns as wanted, with cells as wide as there is room.
class ResponsiveGridLayout : public engine::Component {
    COMPONENT(ResponsiveGridLayout, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::GridLayout>;

    engine::Ref<engine::RectTransform> targetRect; // whose width counts; that of its own object, unless it has another
    int columnCount = 2;
    float aspectRatio = 1.2f; // a cell's height for its width
    engine::Vector2 minCellSize{100, 100};
    engine::Vector2 maxCellSize{500, 500};
    FIELDS(targetRect, columnCount, aspectRatio, minCellSize, maxCellSize)

    void UpdateCellSize();

private:
    void WhenEnabled() { UpdateCellSize(); }
    void WhenRectChanged() { UpdateCellSize(); }
};

// Keeps an element of the interface over a thing in the world.
class AttachToWorldUI : public engine::Component {
    COMPONENT(AttachToWorldUI, Component)

public:
    using Camera = engine::Camera;
    using SceneObject = engine::SceneObject;

    // Without a camera, or with an offset of 0, the former one stays.
    void Initialize(engine::Ref<SceneObject> targetTransform, engine::Ref<Camera> camera, engine::Vector3 offsetPos);
    bool IsInitialized() const { return _targetTransform && _camera; }
    engine::Ref<SceneObject> GetTargetTransform() const { return _targetTransform; }

    FIELDS(_targetTransform, _camera, _offsetPos)

private:
    void EachLateFrame();

    engine::Ref<SceneObject> _targetTransform;
    engine::Ref<Camera> _camera;
    engine::Vector3 _offsetPos; // metres, in the world
};

class AttachToWorldButton : public AttachToWorldUI {
    COMPONENT(AttachToWorldButton, AttachToWorldUI)

public:
    std::vector<engine::Ref<engine::Button>> _buttons;
    FIELDS(_buttons)

    using AttachToWorldUI::Initialize;
    void Initialize(engine::Ref<SceneObject> targetTransform, engine::Ref<Camera> camera, engine::Vector3 offsetPos,
                    std::function<void()> onClick);
};

// An image that shows only outside of the mask that it lies in, as the shade around something that is explained. So
// does everything else in that mask.
class InvertMask : public engine::Image {
    COMPONENT(InvertMask, Image)

private:
    void WhenEnabled();
};

} // namespace ui
