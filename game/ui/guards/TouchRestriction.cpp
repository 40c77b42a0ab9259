/*
 * Tests the first touch against an allowed rectangle that is kept as shares of the screen. The
 * setters only clamp and store; CalculateBoundaries turns the shares into pixels.
 * IsTouchRestricted calls it before its test, so new shares or a new window size count at once.
 */
#include "game/ui/guards/TouchRestriction.h"

#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/maths/Maths.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(TouchRestriction)

void TouchRestriction::SetScreenRestrictedWidthRight(float share) { _screenRestrictedWidthRight = Clamp01(share); }

void TouchRestriction::SetScreenRestrictedWidthLeft(float share) { _screenRestrictedWidthLeft = Clamp01(share); }

void TouchRestriction::SetScreenRestrictedHeightTop(float share) { _screenRestrictedHeightTop = Clamp01(share); }

void TouchRestriction::SetScreenRestrictedHeightBottom(float share) { _screenRestrictedHeightBottom = Clamp01(share); }

void TouchRestriction::CalculateBoundaries() {
    const Vector2 screen = Window::GetSize();
    // Sorted, so swapped shares give the same band: 0.8 and 0.3 on a width of 1000 allow 300 to
    // 800. With braces, std::minmax returns copies and not references.
    const auto [left, right] = std::minmax({_screenRestrictedWidthLeft, _screenRestrictedWidthRight});
    const auto [bottom, top] = std::minmax({_screenRestrictedHeightBottom, _screenRestrictedHeightTop});
    _allowedArea = {{left * screen.x, bottom * screen.y}, {right * screen.x, top * screen.y}};
}

bool TouchRestriction::IsTouchRestricted() {
    CalculateBoundaries();
    const std::span<const Touch> touches = Input::GetTouches();
    if (touches.empty()) {
        return false;
    }
    const Touch& touch = touches.front();
    if (touch.phase != TouchPhase::Moved && touch.phase != TouchPhase::Stationary) {
        return false;
    }
    // The upper edge is already outside, so a pair of equal shares allows nothing.
    const auto isWithin = [](float value, float from, float to) { return value >= from && value < to; };
    return !isWithin(touch.position.x, _allowedArea.min.x, _allowedArea.max.x) ||
           !isWithin(touch.position.y, _allowedArea.min.y, _allowedArea.max.y);
}

} // namespace ui
