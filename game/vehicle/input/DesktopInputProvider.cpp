#include "game/vehicle/input/DesktopInputProvider.h"

#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(DesktopInputProvider)

static float HeldAny(Key a, Key b) { return Input::IsKeyHeld(a) || Input::IsKeyHeld(b) ? 1.0f : 0.0f; }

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
    return Input::IsKeyHeld(Key::Space) || Input::IsHeld(GamepadButton::South) ? 1.0f : 0.0f;
}

bool DesktopInputProvider::GetEngineStartStop() {
    return Input::WasKeyPressed(Key::E) || Input::WasPressed(GamepadButton::North);
}

bool DesktopInputProvider::GetHorn() { return Input::IsKeyHeld(Key::H) || Input::IsHeld(GamepadButton::LeftStick); }

bool DesktopInputProvider::GetShiftUp() {
    return Input::WasKeyPressed(Key::Period) || Input::WasPressed(GamepadButton::RightShoulder);
}

bool DesktopInputProvider::GetShiftDown() {
    return Input::WasKeyPressed(Key::Comma) || Input::WasPressed(GamepadButton::LeftShoulder);
}

bool DesktopInputProvider::GetLowBeamLights() { return Input::WasKeyPressed(Key::L); }
bool DesktopInputProvider::GetHighBeamLights() { return Input::WasKeyPressed(Key::K); }
bool DesktopInputProvider::GetLeftBlinker() { return Input::WasKeyPressed(Key::Z); }
bool DesktopInputProvider::GetRightBlinker() { return Input::WasKeyPressed(Key::X); }
bool DesktopInputProvider::GetHazardLights() { return Input::WasKeyPressed(Key::C); }
bool DesktopInputProvider::GetCruiseControl() { return Input::WasKeyPressed(Key::B); }

} // namespace vehicle
