#include "game/vehicle/input/DesktopInputProvider.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideKeys.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/input/BrakeFoot.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using ui::RideKey;

namespace vehicle {

COMPONENT_CODE(DesktopInputProvider)

// The bus rests while the world is held, as behind the pause menu.
static bool IsHeard() { return !Input::isTyping && Time::GetScale() > 0.0f; }
// A tap shorter than a frame counts, too.
static bool IsHeld(Key key) { return IsHeard() && (Input::IsKeyHeld(key) || Input::WasKeyPressed(key)); }
static bool IsKeyHeld(RideKey id) { return IsHeld(ui::GetPlan(id).key); }
static bool WasPressed(Key key) { return IsHeard() && Input::WasKeyPressed(key); }
static bool IsPressed(RideKey id) { return IsHeard() && ui::WasPressed(id); }
// Open menus have the pad's cross and its south button, and the arrows that are pressed meanwhile: a driver who brakes
// with one as a menu opens goes on braking.
float DesktopInputProvider::DrivingKey::Read() {
    const Key arrow = *ui::GetPlan(id).arrow;
    if (Input::WasKeyPressed(arrow)) {
        isArrowForMenu = ui::FocusArea::TakesKeys();
    }
    return IsKeyHeld(id) || (IsHeld(arrow) && !isArrowForMenu) ? 1.0f : 0.0f;
}
// A press for the menu doesn't pull it once the menu is gone, which may be before the button comes up.
bool DesktopInputProvider::PullsHandbrake() const {
    const GamepadButton button = *ui::GetPlan(RideKey::Handbrake).button;
    const bool isPulled = Input::WasPressed(button) && !ui::FocusArea::TakesKeys();
    return IsHeard() && (isPulled || (_pullsHandbrake && Input::IsHeld(button)));
}
// Of the pad's cross, which open menus have.
static bool WasSwitched(RideKey id) {
    const bool isKeyPressed = WasPressed(ui::GetPlan(id).key);
    return isKeyPressed || (IsPressed(id) && !ui::FocusArea::TakesKeys());
}

// Away from 0 by one speed, back by the other, a second.
static float Follow(float value, float wanted, float away, float back) {
    const bool isOnOtherSide = value * wanted < 0.0f;
    const bool isLeaving = !isOnOtherSide && std::abs(wanted) > std::abs(value);
    return MoveTowards(value, isOnOtherSide ? 0.0f : wanted, (isLeaving ? away : back) * Time::GetDelta());
}

void DesktopInputProvider::EachFrame() {
    static const Curve brakeFoot = MakeBrakeFoot();
    const float seconds = Time::GetDelta();
    constexpr float lift = 6.0f; // of the foot, a second
    _throttle = Follow(_throttle, _throttleKey.Read(), 3.0f, lift);
    const bool isBraking = _brakeKey.Read() > 0.0f;
    _pullsHandbrake = PullsHandbrake();
    _brakesFor = isBraking ? _brakesFor + seconds : 0.0f;
    _brake = std::max(MoveTowards(_brake, 0.0f, lift * seconds), isBraking ? brakeFoot.Evaluate(_brakesFor) : 0.0f);
    LiftFootAtStandstill();

    // The first bit comes at once and the rest evenly: a tap is felt, and a longer one turns the bus a little farther.
    constexpr float firstBit = 0.35f;
    const float wanted = _rightKey.Read() - _leftKey.Read();
    const bool isFirst = std::abs(_steering) < firstBit;
    _steering = Follow(_steering, isFirst ? wanted * firstBit : wanted, isFirst ? 3.5f : 0.6f, 6.0f);
}

// Whoever presses the brake again there wants to back up, which takes a pedal that has come up, however fast he is.
void DesktopInputProvider::LiftFootAtStandstill() {
    constexpr float standstill = 0.3f; // m/s
    constexpr float shortest = 0.05f;  // seconds, for the gearbox to notice
    const Ref<VehicleController> vehicle = GetComponent<VehicleController>();
    const bool isArrowPressed = WasPressed(*ui::GetPlan(RideKey::Brake).arrow) && !_brakeKey.isArrowForMenu;
    const bool isPressed = IsPressed(RideKey::Brake) || isArrowPressed;
    _liftedFor = isPressed && vehicle && vehicle->GetSpeed() < standstill ? shortest : _liftedFor - Time::GetDelta();
    if (_liftedFor > 0.0f) {
        _brake = _brakesFor = 0.0f;
    }
}

float DesktopInputProvider::GetThrottle() { return std::max(_throttle, Input::GetAxis(GamepadAxis::RightTrigger)); }

float DesktopInputProvider::GetBrake() { return std::max(_brake, Input::GetAxis(GamepadAxis::LeftTrigger)); }

float DesktopInputProvider::GetSteering() {
    const float stick = Input::GetAxis(GamepadAxis::LeftX);
    const float gentle = std::abs(stick) < 0.08f ? 0.0f : stick * std::sqrt(std::abs(stick)); // fine around the middle
    return _steering != 0.0f ? _steering : gentle;
}

float DesktopInputProvider::GetHandbrake() { return IsKeyHeld(RideKey::Handbrake) || _pullsHandbrake ? 1.0f : 0.0f; }

// While the door is open, the gamepad's button only starts it: he sells tickets with it, too, and may press it before
// their page is there.
bool DesktopInputProvider::GetEngineStartStop() {
    const Ref<BusController> bus = GetComponent<BusController>();
    const bool isForTickets = bus && bus->IsDoorOpen() && GetComponent<VehicleController>()->engine.IsIgnitionOn();
    return WasPressed(ui::GetPlan(RideKey::Engine).key) || (!isForTickets && IsPressed(RideKey::Engine));
}

bool DesktopInputProvider::GetHorn() {
    return IsKeyHeld(RideKey::Horn) || (IsHeard() && Input::IsHeld(*ui::GetPlan(RideKey::Horn).button));
}

bool DesktopInputProvider::GetShiftUp() { return IsPressed(RideKey::GearUp); }

bool DesktopInputProvider::GetShiftDown() { return IsPressed(RideKey::GearDown); }

bool DesktopInputProvider::GetLowBeamLights() { return WasSwitched(RideKey::Lights); }
bool DesktopInputProvider::GetHighBeamLights() { return IsPressed(RideKey::HighBeams); }
bool DesktopInputProvider::GetLeftBlinker() { return WasSwitched(RideKey::LeftIndicator); }
bool DesktopInputProvider::GetRightBlinker() { return WasSwitched(RideKey::RightIndicator); }
bool DesktopInputProvider::GetHazardLights() { return IsPressed(RideKey::Hazards); }
bool DesktopInputProvider::GetCruiseControl() { return IsPressed(RideKey::Cruise); }

} // namespace vehicle
