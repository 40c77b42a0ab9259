#pragma once
// ScrollView: moves its content within the rectangle that this lies in, by dragging, with the wheel or from code.
//
// It stands on or above that rectangle, which usually has a Mask. To be dragged on empty places, it needs a graphic
// that takes pointers. Positions are shares of what doesn't fit: 0, 0 shows the bottom left and 1, 1 the top right.

#include "engine/ui/Selectable.h"

namespace engine {

// Shows how far a scroll view has scrolled, and can be dragged itself. Its handle is as long as what is shown is of
// all.
class Scrollbar : public Selectable {
    COMPONENT(Scrollbar, Selectable)

public:
    bool isVertical = true;
    Ref<RectTransform> handle;

    float GetValue() const { return _value; } // 0 is left or below
    void SetValue(float value);               // raises the event when it changes
    void SetValueSilently(float value);
    float GetShown() const { return _shown; }
    void SetShown(float share);
    Event<float> OnChanged;

    FIELDS(isVertical, handle, _value, _shown, OnChanged)

private:
    void WhenPointerDown(PointerEvent& event) override;
    void WhenDragged(PointerEvent& event);
    float GetPlaceOf(const PointerEvent& event) const; // 0..1 along the track
    void PlaceHandle();

    float _value = 0.0f;
    float _shown = 0.2f;
    float _grip = 0.0f; // from the value's place to where the finger holds the handle, as a share of the track
};

class ScrollView : public Component {
    COMPONENT(ScrollView, Component)

public:
    using RequiredComponents = ComponentList<RectTransform>;

    Ref<RectTransform> content;
    bool isHorizontal = false;
    bool isVertical = true;
    bool isElastic = true; // can be pulled beyond its ends, and returns
    Ref<Scrollbar> horizontalBar;
    Ref<Scrollbar> verticalBar;

    // 0, 1 in a direction in which all fits; the content then lies by its pivot.
    Vector2 GetNormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void StopMovement() { _velocity = {}; }

    // In late callbacks, once for each frame in which it moved, whoever moved it.
    Event<Vector2> OnScrolled;

    FIELDS(content, isHorizontal, isVertical, isElastic, horizontalBar, verticalBar, OnScrolled)

private:
    // Content and view along one axis.
    struct Extent {
        float viewMin;
        float viewSize;
        float contentMin;
        float contentSize;
        float pivot;

        float GetHidden() const { return contentSize - viewSize; }
        // How far the content has to move to leave no gap.
        float GetWayBack() const;
    };

    void WhenEnabled();
    void WhenDisabled();
    void WhenPointerEntered(PointerEvent& event);
    void WhenDragStarted(PointerEvent& event);
    void WhenDragged(PointerEvent& event);
    void WhenDragEnded(PointerEvent& event);
    void WhenScrolled(PointerEvent& event);
    void EachLateFrame();

    bool Moves(int axis) const { return axis == 0 ? isHorizontal : isVertical; }
    Extent GetExtent(int axis) const;
    void Move(int axis, float way);
    void Pull(int axis, float way);
    void Glide(int axis, float seconds);
    void SetShareAlong(int axis, float share);
    void ShowOnBar(Ref<Scrollbar> bar, int axis, float value) const;
    void HandleHorizontalBar(float value) { SetShareAlong(0, value); }
    void HandleVerticalBar(float value) { SetShareAlong(1, value); }

    Vector2 _velocity;                    // units a second
    Vector2 _lastPlace;                   // of the content
    std::optional<Vector2> _lastPosition; // none before the first frame
    Vector2 _resisted;                    // how far the finger has pulled beyond the content's end
    bool _isDragged = false;
};

} // namespace engine
