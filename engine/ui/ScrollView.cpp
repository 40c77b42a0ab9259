/*
 * Scrolls content within its parent's rectangle and keeps the scrollbars in step. Drags, the
 * wheel, bars and code all end in Move, which shifts the content's anchored position; Extent
 * describes content and view along one axis in the view's coordinates. EachLateFrame measures the
 * speed during a drag, lets the content glide or return afterwards, then updates the bars and
 * raises OnScrolled. Bars report to the view through OnChanged, while the view sets them silently,
 * so neither sets off the other in a circle.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/EventSystem.h"

namespace engine {

COMPONENT_CODE(Scrollbar)
COMPONENT_CODE(ScrollView)

namespace {

constexpr float softness = 0.55f;        // of what is pulled beyond its end; the view's length is the most it gives way
constexpr float returnSeconds = 0.1f;    // for the way back from there
constexpr float glidePerSecond = 0.135f; // the share of its speed that is left after a second
constexpr float slowest = 1.0f;          // units a second
constexpr float wheelStep = 60.0f;       // units a notch

} // namespace

// --- Scrollbar ---

void Scrollbar::SetValue(float value) {
    const float before = _value;
    SetValueSilently(value);
    // Compared after clamping, so setting 1.5 on a bar that stands at 1 raises nothing.
    if (_value != before) {
        OnChanged.Raise(_value);
    }
}

void Scrollbar::SetValueSilently(float value) {
    _value = Clamp01(value);
    PlaceHandle();
}

void Scrollbar::SetShown(float share) {
    _shown = Clamp(share, 0.05f, 1.0f);
    PlaceHandle();
}

void Scrollbar::PlaceHandle() {
    if (!handle) {
        return;
    }
    const int axis = isVertical;
    Vector2 min = handle->GetAnchorMin();
    Vector2 max = handle->GetAnchorMax();
    // The value covers only the track that the handle leaves free: 0.5 with a handle of 0.2 puts
    // it from 0.4 to 0.6, and 1 puts it from 0.8 to 1.
    min[axis] = _value * (1.0f - _shown);
    max[axis] = min[axis] + _shown;
    handle->SetAnchors(min, max);
}

// Measured on the handle's parent, because the handle's anchors are shares of that rectangle.
float Scrollbar::GetPlaceOf(const PointerEvent& event) const {
    const RectTransform& track =
        *(handle ? *handle->GetObject().GetParent() : GetObject()).GetComponent<RectTransform>();
    const int axis = isVertical;
    const Rect rect = track.GetRect();
    Vector2 local;
    track.ScreenToLocal(event.position, local);
    return InverseLerp(rect.min[axis], rect.max[axis], local[axis]);
}

void Scrollbar::WhenPointerDown(PointerEvent& event) {
    Selectable::WhenPointerDown(event);
    // Beside the handle, its middle jumps to the finger.
    const float start = _value * (1.0f - _shown);
    const float place = GetPlaceOf(event);
    const bool isOnHandle = place >= start && place <= start + _shown;
    // With value 0.5 and a handle of 0.2, start is 0.4. A press at 0.45 grips at 0.05 and changes
    // nothing; one at 0.8 grips at 0.1 and gives (0.8 - 0.1) / 0.8 = 0.875, which centres the
    // handle on 0.8.
    _grip = isOnHandle ? place - start : _shown * 0.5f;
    WhenDragged(event);
}

void Scrollbar::WhenDragged(PointerEvent& event) {
    // A handle that fills the track has nowhere to go, and the division below would be by 0.
    if (IsInteractable() && _shown < 1.0f) {
        SetValue((GetPlaceOf(event) - _grip) / (1.0f - _shown));
    }
}

// --- ScrollView ---

float ScrollView::Extent::GetWayBack() const {
    if (GetHidden() <= 0.0f) {
        // Content that fits is placed by its pivot: 60 units in a view of 100 with a pivot of 1
        // leave the gap of 40 below.
        return viewMin - contentMin - GetHidden() * pivot;
    }
    // For a view from 0 to 100 and content 300 long, a contentMin of 20 gives -20, -50 gives 0,
    // and -250 gives 50.
    return Clamp(0.0f, viewMin - contentMin - GetHidden(), viewMin - contentMin);
}

// Needs content to be set and its parent to have a RectTransform, which serves as the view. The
// content's local position counts from the view's pivot, as does the view's rectangle, so the two
// can be compared.
ScrollView::Extent ScrollView::GetExtent(int axis) const {
    const SceneObject& object = content->GetObject();
    const Rect view = object.GetParent()->GetComponent<RectTransform>()->GetRect();
    const float scale = object.GetLocalScale()[axis];
    return {view.min[axis], view.GetSize()[axis],
            object.GetLocalPosition()[axis] + content->GetRect().min[axis] * scale, content->GetSize()[axis] * scale,
            content->GetPivot()[axis]};
}

void ScrollView::Move(int axis, float way) {
    if (way != 0.0f) {
        Vector2 position = content->GetAnchoredPosition();
        position[axis] += way;
        content->SetAnchoredPosition(position);
    }
}

Vector2 ScrollView::GetNormalizedPosition() const {
    Vector2 position{0, 1};
    for (const int axis : {0, 1}) {
        const Extent extent = GetExtent(axis);
        if (extent.GetHidden() > 0.0f) {
            // Content that starts 50 below the view with 200 hidden stands at 0.25. Clamping makes
            // content pulled beyond its end count as being at the end.
            position[axis] = Clamp01((extent.viewMin - extent.contentMin) / extent.GetHidden());
        }
    }
    return position;
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    SetShareAlong(0, position.x);
    SetShareAlong(1, position.y);
}

void ScrollView::SetShareAlong(int axis, float share) {
    const Extent extent = GetExtent(axis);
    // Any glide left over would carry the content away from the place set here.
    _velocity[axis] = 0.0f;
    if (extent.GetHidden() > 0.0f) {
        Move(axis, extent.viewMin - extent.contentMin - extent.GetHidden() * Clamp01(share));
    }
}

void ScrollView::WhenEnabled() {
    if (horizontalBar) {
        horizontalBar->OnChanged.Add(this, &ScrollView::HandleHorizontalBar);
    }
    if (verticalBar) {
        verticalBar->OnChanged.Add(this, &ScrollView::HandleVerticalBar);
    }
}

void ScrollView::WhenDisabled() {
    if (horizontalBar) {
        horizontalBar->OnChanged.Remove(this, &ScrollView::HandleHorizontalBar);
    }
    if (verticalBar) {
        verticalBar->OnChanged.Remove(this, &ScrollView::HandleVerticalBar);
    }
    // A drag cut short by disabling must not leave the flag set, or EachLateFrame would never
    // glide again until another drag ended.
    _isDragged = false;
    StopMovement();
}

// A finger anywhere on it stops it.
void ScrollView::WhenPointerEntered(PointerEvent& /*event*/) { StopMovement(); }

void ScrollView::WhenDragStarted(PointerEvent& /*event*/) {
    _isDragged = true;
    _resisted = {};
}

void ScrollView::WhenDragEnded(PointerEvent& /*event*/) { _isDragged = false; }

void ScrollView::WhenDragged(PointerEvent& event) {
    // Both points are taken on the view, which stays put while the content moves, so the
    // difference is the finger's way in the content's units.
    const Ref<RectTransform> view = content->GetObject().GetParent()->GetComponent<RectTransform>();
    Vector2 now;
    Vector2 before;
    if (!view->ScreenToLocal(event.position, now) || !view->ScreenToLocal(event.position - event.delta, before)) {
        return;
    }
    for (const int axis : {0, 1}) {
        if (Moves(axis)) {
            Pull(axis, now[axis] - before[axis]);
        }
    }
}

// Beyond its end the content gives way less and less, and less than the finger goes.
void ScrollView::Pull(int axis, float way) {
    // First gives back what was held back before, which puts the content where the finger alone
    // would have it; the resistance is then worked out anew from the whole overshoot.
    Move(axis, way + _resisted[axis]);
    const float over = -GetExtent(axis).GetWayBack();
    const float room = GetExtent(axis).viewSize;
    float given = 0.0f;
    if (isElastic && room > 0.0f) {
        // In a view of 100, pulling 100 too far gives 100 * (1 - 1 / 1.55), about 35, and the
        // other 65 go to _resisted. Pulling back by 100 therefore returns exactly to the end. When
        // not elastic, nothing is given.
        given = (1.0f - 1.0f / (std::abs(over) * softness / room + 1.0f)) * room * Sign(over);
    }
    _resisted[axis] = over - given;
    Move(axis, -_resisted[axis]);
}

void ScrollView::WhenScrolled(PointerEvent& event) {
    const int axis = isVertical;
    StopMovement();
    Move(axis, event.scroll.y * (isVertical ? -wheelStep : wheelStep));
    // The wheel stops at the ends even when the view is elastic.
    Move(axis, GetExtent(axis).GetWayBack());
}

void ScrollView::EachLateFrame() {
    const float seconds = Time::GetUnscaledDelta();
    if (!content || seconds <= 0.0f) {
        return;
    }
    if (_isDragged) {
        // Approaches the measured speed gradually, so that one uneven frame doesn't decide the
        // glide: in a frame of 0.02 seconds the weight is 0.2.
        _velocity = Lerp(_velocity, (content->GetAnchoredPosition() - _lastPlace) / seconds, 10.0f * seconds);
    } else {
        Glide(0, seconds);
        Glide(1, seconds);
    }
    _lastPlace = content->GetAnchoredPosition();

    const Vector2 position = GetNormalizedPosition();
    ShowOnBar(horizontalBar, 0, position.x);
    ShowOnBar(verticalBar, 1, position.y);
    const std::optional<Vector2> before = std::exchange(_lastPosition, position);
    // The first frame has nothing to compare with and raises no event.
    if (before && !AreSame(*before, position)) {
        OnScrolled.Raise(position);
    }
}

void ScrollView::Glide(int axis, float seconds) {
    if (!Moves(axis)) {
        return;
    }
    float& velocity = _velocity[axis];
    const float back = GetExtent(axis).GetWayBack();
    // Beyond an end the content eases back, and SmoothDamp updates the velocity through the
    // reference. The last 0.1 units, or all of it when not elastic, are made up in one step.
    if (std::abs(back) > 0.1f && isElastic) {
        Move(axis, SmoothDamp(0.0f, back, velocity, returnSeconds, seconds));
    } else if (back != 0.0f) {
        velocity = 0.0f;
        Move(axis, back);
    } else if (velocity != 0.0f) {
        // The power makes the slowing independent of the frame rate: two steps of half a second
        // leave the same share as one of a second. As this never reaches 0, the next line ends the
        // glide.
        velocity *= std::pow(glidePerSecond, seconds);
        velocity = std::abs(velocity) < slowest ? 0.0f : velocity;
        Move(axis, velocity * seconds);
    }
}

void ScrollView::ShowOnBar(Ref<Scrollbar> bar, int axis, float value) const {
    if (!bar) {
        return;
    }
    const Extent extent = GetExtent(axis);
    // Needs the same limits as SetShown. Otherwise content 40 times as long as the view would ask
    // for 0.025, the bar would hold 0.05, and the comparison below would place the handle anew in
    // each frame.
    const float shown = Clamp(extent.viewSize / std::max(extent.contentSize, 1.0f), 0.05f, 1.0f);
    if (bar->GetValue() != value || bar->GetShown() != shown) {
        bar->SetShown(shown);
        bar->SetValueSilently(value);
    }
}

} // namespace engine
