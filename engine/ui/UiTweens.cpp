/*
 * Builds tweens for interface components by handing TweenValue a target, a way to read the present
 * value, a way to write it, the goal and the time. The readers and writers hold the component by
 * reference, so they may run only while it exists. Moves along a single axis share MoveAlong.
 */
#include "engine/ui/UiTweens.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace engine {

namespace {

Tween& MoveAlong(RectTransform& rect, int axis, float goal, float seconds) {
    return TweenValue(
        &rect, [&rect, axis] { return rect.GetAnchoredPosition()[axis]; },
        [&rect, axis](float value) {
            // Reads the whole position again at each step and replaces one axis. A position
            // remembered from the start would undo what a tween along the other axis has done
            // since.
            Vector2 position = rect.GetAnchoredPosition();
            position[axis] = value;
            rect.SetAnchoredPosition(position);
        },
        goal, seconds);
}

} // namespace

Tween& FadeTo(CanvasGroup& group, float alpha, float seconds) {
    return TweenValue(
        &group, [&group] { return group.alpha; }, [&group](float value) { group.alpha = value; }, alpha, seconds);
}

Tween& FadeTo(Graphic& graphic, float alpha, float seconds) {
    return TweenValue(
        &graphic, [&graphic] { return graphic.GetColor().a; },
        [&graphic](float value) { graphic.SetColor(graphic.GetColor().WithAlpha(value)); }, alpha, seconds);
}

// Writes alpha along with the other channels, so it competes with a FadeTo that runs on the same
// graphic.
Tween& ColorTo(Graphic& graphic, Color color, float seconds) {
    return TweenValue(
        &graphic, [&graphic] { return graphic.GetColor(); }, [&graphic](Color value) { graphic.SetColor(value); },
        color, seconds);
}

Tween& FillTo(Image& image, float amount, float seconds) {
    return TweenValue(
        &image, [&image] { return image.GetFillAmount(); }, [&image](float value) { image.SetFillAmount(value); },
        amount, seconds);
}

// Writes both axes at each step, so it doesn't mix with a tween along x or y on the same rect.
Tween& AnchoredMoveTo(RectTransform& rect, Vector2 position, float seconds) {
    return TweenValue(
        &rect, [&rect] { return rect.GetAnchoredPosition(); },
        [&rect](Vector2 value) { rect.SetAnchoredPosition(value); }, position, seconds);
}

Tween& AnchoredMoveXTo(RectTransform& rect, float x, float seconds) { return MoveAlong(rect, 0, x, seconds); }

Tween& AnchoredMoveYTo(RectTransform& rect, float y, float seconds) { return MoveAlong(rect, 1, y, seconds); }

Tween& SizeTo(RectTransform& rect, Vector2 delta, float seconds) {
    return TweenValue(
        &rect, [&rect] { return rect.GetSizeDelta(); }, [&rect](Vector2 value) { rect.SetSizeDelta(value); }, delta,
        seconds);
}

} // namespace engine
