#include "game/ui/focus/HeldArrows.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace ui {

static Vector2 GetHeldDirection(bool isStickFree) {
    constexpr float reach = 0.6f; // of the stick
    const auto isHeld = [](Key key, GamepadButton button) {
        return Input::IsKeyHeld(key) || Input::WasKeyPressed(key) || Input::IsHeld(button) || Input::WasPressed(button);
    };
    const float x = isStickFree ? Input::GetAxis(GamepadAxis::LeftX) : 0.0f;
    const float y = isStickFree ? Input::GetAxis(GamepadAxis::LeftY) : 0.0f;
    const bool isLevel = std::abs(x) > std::abs(y);
    if (isHeld(Key::Up, GamepadButton::Up) || (!isLevel && y > reach)) {
        return {0, 1};
    }
    if (isHeld(Key::Down, GamepadButton::Down) || (!isLevel && y < -reach)) {
        return {0, -1};
    }
    if (isHeld(Key::Left, GamepadButton::Left) || (isLevel && x < -reach)) {
        return {-1, 0};
    }
    return isHeld(Key::Right, GamepadButton::Right) || (isLevel && x > reach) ? Vector2{1, 0} : Vector2{};
}

Vector2 HeldArrows::TakeStep(bool isMenuOpen, bool isStickFree) {
    constexpr double patience = 0.45, interval = 0.11; // seconds
    const Vector2 direction = GetHeldDirection(isStickFree);
    const bool isNew = std::exchange(_held, direction) != direction;
    const double now = Time::GetRealNow();
    _isForMenu = isNew ? isMenuOpen : _isForMenu;
    if (direction == Vector2{} || !_isForMenu || (!isNew && now < _next)) {
        return {};
    }
    _next = now + (isNew ? patience : interval);
    return direction;
}

} // namespace ui
