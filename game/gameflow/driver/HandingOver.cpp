#include "game/gameflow/driver/HandingOver.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleModules.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace gameflow {

static constexpr float leastPedal = 0.1f; // of its way: less is no wish
static constexpr float leastSteering = 0.1f;
static constexpr double glance = 3.0; // seconds

void HandingOver::Begin() {
    _bus.SetHandingOver(true);
    _driver.GetComponent<CruiseControl>()->SetOn(false); // nothing drives on by itself, unless he wants it from now on
    _isFootStillDown = AskPlayer().throttle > leastPedal;
    _isHandStillOn = _isBrakeStillDown = true;
    _speedThen = _bus.GetSpeed();
    _driver.topSpeed = std::min(_driver.topSpeed, _speedThen);
    _until = Time::GetNow() + glance;
    _steersSince = Time::GetNow();
}

VehicleInputValues HandingOver::AskPlayer() const {
    VehicleInputValues his;
    for (const Ref<VehicleInputProvider>& provider : VehicleInputProvider::GetAll()) {
        if (provider && provider.Get() != &_driver) {
            his.steering += provider->GetSteering();
            his.throttle = std::max(his.throttle, provider->GetThrottle());
            his.brake = std::max({his.brake, provider->GetBrake(), provider->GetHandbrake()});
        }
    }
    return his;
}

bool HandingOver::HasPlayerTakenOver() {
    const VehicleInputValues his = AskPlayer();
    const bool isCalm = IsCalm();
    NoticeWhatHeLetGo(his);
    if (IsHis(his, isCalm)) {
        return true;
    }
    const bool brakesAnew = !_isBrakeStillDown && his.brake > leastPedal;
    if (brakesAnew) { // he no longer wants it, even if this driver still holds it back
        _driver.GetComponent<CruiseControl>()->SetOn(false);
    }
    return false;
}

// In a bend, before a red light and between two lanes he has to do something himself first.
bool HandingOver::IsHis(const VehicleInputValues& his, bool isCalm) const {
    constexpr float atRest = 0.2f; // m/s; faster ones would roll on downhill
    constexpr double firmly = 1.0; // seconds
    constexpr double anew = 0.25;  // of whoever has let go since he took the wheel
    if (_isBrakeStillDown && _bus.GetForwardSpeed() < atRest) {
        return false;
    }
    if (Time::GetNow() - _steersSince > (_isHandStillOn ? firmly : anew)) {
        return true;
    }
    const bool drivesOn = his.throttle > leastPedal || _driver.GetComponent<CruiseControl>()->IsOn();
    return _bus.GetSpeed() < atRest || (isCalm && (drivesOn || Time::GetNow() > _until));
}

bool HandingOver::IsCalm() const {
    constexpr float straight = 1.5f; // degrees of the wheels
    constexpr float beside = 0.4f;   // metres
    return std::abs(_bus.GetDistanceOffCourse() - _place.GetWanted()) < beside &&
           std::abs(_bus.GetVehicle().steering.GetAngle()) < straight && _driver.GetBrake() < leastPedal;
}

void HandingOver::NoticeWhatHeLetGo(const VehicleInputValues& his) {
    constexpr double turning = 0.3; // seconds since he took the wheel: keys turn it bit by bit,
    constexpr double braking = 0.2; // and press the brake so
    const double begun = _until - glance;
    _isFootStillDown &= his.throttle > leastPedal;
    _steersSince = TurnsWheel(his.steering) ? _steersSince : Time::GetNow();
    _isHandStillOn &= std::abs(his.steering) > leastSteering || Time::GetNow() < begun + turning;
    _isBrakeStillDown &= his.throttle < leastPedal && (his.brake > leastPedal || Time::GetNow() < begun + braking);
}

float HandingOver::GetTopSpeed() const { return _bus.IsHandingOver() ? _speedThen : infinity; }

float HandingOver::GetMostThrottle() const {
    constexpr float gentle = 0.7f; // whoever presses it harder takes over from the cruise control
    if (!_bus.IsHandingOver()) {
        return 1.0f;
    }
    const bool isLeftToHim = Time::GetNow() > _until || AskPlayer().brake > 0.0f;
    return isLeftToHim ? 0.0f : gentle;
}

// He has stepped on the throttle since he has the wheel, or has stood on it all the time since.
bool HandingOver::DrivesOn() const {
    const bool isMeant = !_isFootStillDown || Time::GetNow() > _until;
    return _bus.IsHandingOver() && isMeant && AskPlayer().throttle > leastPedal;
}

// At least as far as it is turned already: a player who only leans on it in a hairpin would let it spin back.
bool HandingOver::TurnsWheel(float hisSteering) const {
    constexpr float slack = 2.0f; // degrees: a bus that gets faster lets him turn it less
    const VehicleController& bus = _bus.GetVehicle();
    const float his = hisSteering * bus.steering.maxAngle * bus.steering.shareBySpeed.Evaluate(bus.GetSpeed() * 3.6f);
    const float angle = bus.steering.GetAngle();
    return std::abs(hisSteering) > leastSteering && (his * angle < 0.0f || std::abs(his) + slack > std::abs(angle));
}

// While this driver has the wheel, the player's pedals add nothing: he may still stand on one. Whoever brakes to take
// the wheel of a standing bus holds it: only when he presses the pedal again does he want to back up.
void HandingOver::HoldPedals(VehicleInputValues& wanted) const {
    if (_bus.HasWheel()) {
        wanted.throttle = std::min(wanted.throttle, _driver.GetThrottle());
    }
    if (_bus.HasWheel() && AskPlayer().brake > leastPedal) {
        wanted.brake = std::min(wanted.brake, _driver.GetBrake());
        wanted.handbrake = std::min(wanted.handbrake, _driver.GetHandbrake());
    }
    const bool isBrakeMeant = !_bus.HasWheel() && !_isBrakeStillDown;
    if (!isBrakeMeant && !_driver.IsBackingUp() && _bus.GetForwardSpeed() < OwnBus::standstill) {
        wanted.handbrake = std::max(wanted.handbrake, std::exchange(wanted.brake, 0.0f));
    }
}

} // namespace gameflow
