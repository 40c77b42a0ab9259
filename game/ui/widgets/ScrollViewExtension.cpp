/*
 * Turns a point or an item of the content into the normalized scroll position that brings it to
 * the middle of the view, and jumps or glides there. An item is first turned into a point of the
 * content, so one overload does the arithmetic for both. The two focus routines work out their
 * target once, before the glide, and leave the movement and the count in _running to
 * LerpToScrollPositionCoroutine.
 */
#include "game/ui/widgets/ScrollViewExtension.h"

#include "engine/core/Time.h"
#include "engine/ui/Canvas.h"

using namespace engine;

namespace ui {

Vector2 ScrollViewExtension::CalculateFocusedScrollPosition(View scrollView, Vector2 focusPoint) {
    const SceneObject& content = scrollView->content->GetObject();
    const Vector3 scale = content.GetLocalScale();
    // The rect leaves out the content's own scale: 1000 units at a scale of 1.5 take up 1500 in
    // the view.
    const Vector2 contentSize = scrollView->content->GetRect().GetSize() * Vector2{scale.x, scale.y};
    const Vector2 viewSize = content.GetParent()->GetComponent<RectTransform>()->GetRect().GetSize();
    // The lower left corner of a view that has the point at its centre. With a content of 1000, a
    // view of 400 and a point at 500 this is 300 of 600 hidden units, so 0.5; a point at 100 gives
    // -100 and is clamped to 0.
    const Vector2 middle = focusPoint * Vector2{scale.x, scale.y} - viewSize * 0.5f;
    const Vector2 hidden = contentSize - viewSize;

    Vector2 position = scrollView->GetNormalizedPosition();
    // The check also keeps the division away from zero.
    if (scrollView->isHorizontal && hidden.x > 0.0f) {
        position.x = Clamp01(middle.x / hidden.x);
    }
    if (scrollView->isVertical && hidden.y > 0.0f) {
        position.y = Clamp01(middle.y / hidden.y);
    }
    return position;
}

Vector2 ScrollViewExtension::CalculateFocusedScrollPosition(View scrollView, Item item) {
    const RectTransform& content = *scrollView->content;
    Canvas::RebuildLayout(content.GetObject()); // the item may be new
    const Vector2 middle = item->GetRect().GetCenter();
    const Vector3 inWorld = item->GetObject().TransformPoint({middle.x, middle.y, 0});
    const Vector3 inContent = content.GetObject().InverseTransformPoint(inWorld);
    // Moves the origin from the content's pivot to its lower left corner, where the other overload
    // counts from.
    return CalculateFocusedScrollPosition(scrollView, Vector2{inContent.x, inContent.y} - content.GetRect().min);
}

void ScrollViewExtension::FocusOnItem(View scrollView, Item item) {
    scrollView->SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, item));
}

Routine ScrollViewExtension::FocusAtPointCoroutine(View scrollView, Vector2 focusPoint, float speed) {
    co_await LerpToScrollPositionCoroutine(scrollView, CalculateFocusedScrollPosition(scrollView, focusPoint), speed);
}

Routine ScrollViewExtension::FocusOnItemCoroutine(View scrollView, Item item, float speed) {
    co_await LerpToScrollPositionCoroutine(scrollView, CalculateFocusedScrollPosition(scrollView, item), speed);
}

Routine ScrollViewExtension::LerpToScrollPositionCoroutine(View scrollView, Vector2 targetNormalizedPos, float speed) {
    struct Running { // also ends when the routine is stopped on its way
        Running() { ++_running; }
        ~Running() { --_running; }
    };

    const Running running;
    const Vector2 start = scrollView->GetNormalizedPosition();
    scrollView->StopMovement();
    // Needs a speed above zero, or t never gets to 1.
    for (float t = 0.0f; t < 1.0f; t += speed * Time::GetUnscaledDelta()) {
        // Fast at first and slow at the end: half of the time covers 0.75 of the way.
        const float share = 1.0f - (1.0f - t) * (1.0f - t);
        scrollView->SetNormalizedPosition(Lerp(start, targetNormalizedPos, share));
        co_await NextFrame();
    }
    // The loop ends without having shown t = 1, so the exact target is set here.
    scrollView->SetNormalizedPosition(targetNormalizedPos);
}

} // namespace ui
