/*
 * Places elements by what is around them. SwipeMenuNew eases a scrollbar and the scales of its
 * pages in each frame, and ResponsiveGridLayout works out a cell size from the width. The
 * AttachToWorld classes project a target's position onto the screen once Initialize has given them
 * a target and a camera. InvertMask inverts the mask above it when enabled.
 */
#include "game/ui/widgets/LayoutHelpers.h"

#include "engine/input/Input.h"
#include "engine/ui/Mask.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(SwipeMenuNew)
COMPONENT_CODE(ResponsiveGridLayout)
COMPONENT_CODE(AttachToWorldUI)
COMPONENT_CODE(AttachToWorldButton)
COMPONENT_CODE(InvertMask)

// --- SwipeMenuNew ---

void SwipeMenuNew::EachFrame() {
    constexpr float share = 0.1f; // of the way that is left, in each frame
    constexpr float smallScale = 0.8f;
    const int count = GetObject().GetChildCount();
    // With a single page the step below would divide by 0.
    if (count < 2) {
        return;
    }
    Scrollbar& bar = *_Scrollbar->GetComponent<Scrollbar>();
    const bool isHeld = Input::IsPointerDown();
    if (isHeld) {
        _ScrollPos = bar.GetValue();
    }
    const float step = 1.0f / static_cast<float>(count - 1);
    // Five pages are 0.25 apart, so a bar let go at 0.6 gives 2.4, page 2, and eases to 0.5. While
    // the pointer is down the bar is left to the finger.
    const int nearest = Clamp(RoundToInt(_ScrollPos / step), 0, count - 1);
    if (!isHeld) {
        bar.SetValue(Lerp(bar.GetValue(), step * static_cast<float>(nearest), share));
    }
    for (int i = 0; i < count; ++i) {
        SceneObject& page = GetObject().GetChild(i);
        const float goal = i == nearest ? 1.0f : smallScale;
        page.SetLocalScale(Lerp(page.GetLocalScale(), {goal, goal, 1.0f}, share));
    }
}

// --- ResponsiveGridLayout ---

void ResponsiveGridLayout::UpdateCellSize() {
    GridLayout& grid = *GetComponent<GridLayout>();
    const RectTransform& rect = targetRect ? *targetRect : *GetComponent<RectTransform>();
    if (columnCount < 1) {
        return;
    }
    const auto columns = static_cast<float>(columnCount);
    // There is one gap fewer than columns: a width of 640 with 20 of padding at each side and a
    // spacing of 10 leaves 590 for two, 295 each.
    const float available = rect.GetSize().x - grid.padding.x - grid.padding.z - grid.spacing.x * (columns - 1.0f);
    if (available <= 0.0f) {
        return;
    }
    const float width = available / columns;
    // The height goes by the width before it is clamped: 295 gives 354 at a ratio of 1.2.
    grid.cellSize = {Clamp(width, minCellSize.x, maxCellSize.x),
                     Clamp(width * aspectRatio, minCellSize.y, maxCellSize.y)};
}

// --- Over a thing in the world ---

void AttachToWorldUI::Initialize(Ref<SceneObject> targetTransform, Ref<Camera> camera, Vector3 offsetPos) {
    _targetTransform = targetTransform;
    if (camera) {
        _camera = camera;
    }
    // Compares the squared length, so offsets shorter than 0.00001 count as 0.
    if (Dot(offsetPos, offsetPos) >= 1e-10f) {
        _offsetPos = offsetPos;
    }
}

void AttachToWorldUI::EachLateFrame() {
    if (IsInitialized()) {
        const Vector3 pixel = _camera->WorldToScreen(_targetTransform->GetPosition() + _offsetPos);
        GetObject().SetPosition({pixel.x, pixel.y, 0.0f});
    }
}

void AttachToWorldButton::Initialize(Ref<SceneObject> targetTransform, Ref<Camera> camera, Vector3 offsetPos,
                                     std::function<void()> onClick) {
    Initialize(targetTransform, camera, offsetPos);
    for (const Ref<Button>& button : _buttons) {
        // Cleared first, so that a second Initialize replaces the former onClick; without a new
        // one the buttons are left with none.
        button->OnClicked.Clear();
        if (onClick) {
            button->OnClicked.Add(this, onClick);
        }
    }
}

// --- InvertMask ---

void InvertMask::WhenEnabled() {
    if (const Ref<Mask> mask = GetComponentInParents<Mask>()) {
        mask->isInverted = true;
    }
}

} // namespace ui
