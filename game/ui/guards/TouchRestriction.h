#pragma once
// TouchRestriction: says whether the player's finger is outside a band of the screen, where it must not turn the
// camera.

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

namespace ui {

class TouchRestriction : public engine::Component {
    COMPONENT(TouchRestriction, Component)

public:
    // Shares of the screen, 0..1. Either of a pair may be the larger one.
    float GetScreenRestrictedWidthRight() const { return _screenRestrictedWidthRight; }
    float GetScreenRestrictedWidthLeft() const { return _screenRestrictedWidthLeft; }
    float GetScreenRestrictedHeightTop() const { return _screenRestrictedHeightTop; }
    float GetScreenRestrictedHeightBottom() const { return _screenRestrictedHeightBottom; }
    void SetScreenRestrictedWidthRight(float share);
    void SetScreenRestrictedWidthLeft(float share);
    void SetScreenRestrictedHeightTop(float share);
    void SetScreenRestrictedHeightBottom(float share);

    void CalculateBoundaries();
    // Only of the first finger, and only once it moves or rests.
    bool IsTouchRestricted();

    FIELDS(_screenRestrictedWidthRight, _screenRestrictedWidthLeft, _screenRestrictedHeightTop,
           _screenRestrictedHeightBottom)

private:
    void WhenStarted() { CalculateBoundaries(); }

    float _screenRestrictedWidthRight = 1.0f;
    float _screenRestrictedWidthLeft = 0.0f;
    float _screenRestrictedHeightTop = 1.0f;
    float _screenRestrictedHeightBottom = 0.0f;
    engine::Rect _allowedArea; // pixels
};

} // namespace ui
