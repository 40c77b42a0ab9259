#include "game/vehicle/input/DesktopInputProvider.h"

#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(DesktopInputProvider)

static bool IsHeld(Key key) { return !Input::isTyping && Input::IsKeyHeld(key); }
static bool WasPressed(Key key) { return !Input::isTyping && Input::WasKeyPressed(key); }
static float HeldAny(Key a, Key b) { return IsHeld(a) || IsHeld(b) ? 1.0f : 0.0f; }

float DesktopInputProvider::GetThrottle() {
    return std::max(HeldAny(Key::W, Key::Up), Input::GetAxis(GamepadAxis::RightTrigger));
}

float DesktopInputProvider::GetBrake() {
    return std::max(HeldAny(Key::S, Key::Down), Input::GetAxis(GamepadAxis::LeftTrigger));
}

float DesktopInputProvider::GetSteering() {
    const float stick = Input::GetAxis(GamepadAxis::LeftX);
    const float gentle = std::abs(stick) < 0.08f ? 0.0f : stick * std::abs(stick); // fine around the middle
    const float keys = HeldAny(Key::D, Key::Right) - HeldAny(Key::A, Key::Left);
    return keys != 0.0f ? keys : gentle;
}

float DesktopInputProvider::GetHandbrake() {
    return IsHeld(Key::Space) || Input::IsHeld(GamepadButton::South) ? 1.0f : 0.0f;
}

bool DesktopInputProvider::GetEngineStartStop() {
    return WasPressed(Key::E) || Input::WasPressed(GamepadButton::North);
}

bool DesktopInputProvider::GetHorn() { return IsHeld(Key::H) || Input::IsHeld(GamepadButton::LeftStick); }

bool DesktopInputProvider::GetShiftUp() {
    return WasPressed(Key::Period) || Input::WasPressed(GamepadButton::RightShoulder);
}

bool DesktopInputProvider::GetShiftDown() {
    return WasPressed(Key::Comma) || Input::WasPressed(GamepadButton::LeftShoulder);
}

bool DesktopInputProvider::GetLowBeamLights() { return WasPressed(Key::L); }
bool DesktopInputProvider::GetHighBeamLights() { return WasPressed(Key::K); }
bool DesktopInputProvider::GetLeftBlinker() { return WasPressed(Key::Z); }
bool DesktopInputProvider::GetRightBlinker() { return WasPressed(Key::X); }
bool DesktopInputProvider::GetHazardLights() { return WasPressed(Key::C); }
bool DesktopInputProvider::GetCruiseControl() { return WasPressed(Key::B); }

} // namespace vehicle
