#pragma once
// Tweens of interface objects, beside those of any scene object in engine/animation/Tween.h, which move, turn and scale
// them as well. Their target, by which they are found and killed, is the component that is named first.

#include "engine/animation/Tween.h"

namespace engine {

class CanvasGroup;
class Graphic;
class Image;
class RectTransform;

Tween& FadeTo(CanvasGroup& group, float alpha, float seconds);
Tween& FadeTo(Graphic& graphic, float alpha, float seconds);
Tween& ColorTo(Graphic& graphic, Color color, float seconds);
Tween& FillTo(Image& image, float amount, float seconds);

// Of the anchored position. One along x and one along y may run together.
Tween& AnchoredMoveTo(RectTransform& rect, Vector2 position, float seconds);
Tween& AnchoredMoveXTo(RectTransform& rect, float x, float seconds);
Tween& AnchoredMoveYTo(RectTransform& rect, float y, float seconds);
// Of the size delta, which is the size where the anchors lie at one place.
Tween& SizeTo(RectTransform& rect, Vector2 delta, float seconds);

} // namespace engine
