/*
 * Drains fuel while the engine runs, and holds a set speed for the driver. The tank works in the
 * physics step by itself. The cruise control listens to OnModify, after the providers' answers are
 * merged and before the vehicle obeys, so it can read the pedals and then overwrite them.
 */
#include "engine/vehicle/VehicleModules.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"

#include <algorithm>
#include <utility>

namespace engine {

COMPONENT_CODE(FuelTank)
COMPONENT_CODE(CruiseControl)

void FuelTank::WhenStarted() { _vehicle = GetComponent<VehicleController>(); }

void FuelTank::EachPhysicsStep() {
    if (!_vehicle || !_vehicle->engine.IsRunning()) {
        return;
    }
    constexpr float idleLitresPerHour = 3.0f;
    constexpr float litresPerKilowattHour = 0.25f;
    const VehicleEngine& engine = _vehicle->engine;
    const float power = engine.GetLoad() * engine.GetAvailablePower();
    const float multiplier = GetShare() > reserve ? consumptionMultiplier : 1.0f;
    // At 100 kW this gives 3 + 100 * 0.25 = 28 litres an hour, before the multiplier.
    const float litresPerHour = (idleLitresPerHour + power * litresPerKilowattHour) * multiplier;
    amount = std::max(0.0f, amount - litresPerHour / 3600.0f * Time::physicsStep);
    if (amount <= 0.0f) {
        _vehicle->engine.Stop();
        OnEmpty.Raise();
    }
}

void CruiseControl::WhenStarted() {
    _vehicle = GetComponent<VehicleController>();
    if (_vehicle) {
        _vehicle->input.OnModify.Add(this, &CruiseControl::ModifyInput);
    }
}

void CruiseControl::SetOn(bool on) {
    _isWanted = false;
    if (_isOn != on) {
        _isOn = on;
        _trim = 0.0f;
        OnSwitched.Raise(on);
    }
}

static constexpr float slowest = 5.0f; // m/s that it holds

void CruiseControl::Switch() {
    const float speed = _vehicle->GetForwardSpeed();
    if (_isOn) {
        SetOn(false);
        return;
    }
    if (speed < slowest) {
        _isWanted = false;
        OnRefused.Raise();
        return;
    }
    targetSpeed = speed;
    SetOn(true);
}

// It was stopped, or put somewhere else: from there it doesn't drive off by itself.
bool CruiseControl::IsHeldUp() const {
    constexpr float slack = 0.8f; // on a slope
    // With a target of 20 m/s the limit is 0.8 * 5 = 4 m/s; a target of 3 m/s lowers it to 2.4.
    return _vehicle->GetForwardSpeed() < slack * std::min(slowest, targetSpeed);
}

void CruiseControl::ModifyInput() {
    VehicleInputValues& values = _vehicle->input.values;
    const bool isBraked = values.brake > 0.05f || values.handbrake > 0.05f;
    _isWanted = _isWanted != std::exchange(values.cruiseControl, false); // a second press takes it back
    // A press while braking waits until the brakes are released, but switching off or refusing for
    // low speed happens at once.
    if (_isWanted && (!isBraked || _isOn || _vehicle->GetForwardSpeed() < slowest)) {
        Switch();
    }
    constexpr float fullPedal = 0.8f;
    const bool isPressedNow = values.throttle > fullPedal && !_wasThrottleFull;
    // Kept up to date even while off, so a pedal already held down at switching on doesn't count
    // as a fresh kick, which would switch it off.
    _wasThrottleFull = values.throttle > fullPedal;
    if (!_isOn || !IsActiveAndEnabled()) {
        return;
    }
    if (isBraked || isPressedNow || IsHeldUp()) {
        SetOn(false);
        return;
    }
    constexpr float above = 0.06f; // m/s: whole km/h are shown, and judged
    const float missing = targetSpeed + above - _vehicle->GetForwardSpeed();
    if (missing + _trim < 1.0f) { // else it would still push once it is there
        // The trim shrinks four times as fast above the target as it grows below it, which limits
        // overshoot.
        const float haste = missing < 0.0f ? 0.4f : 0.1f;
        _trim = Clamp(_trim + missing * haste * Time::GetDelta(), -0.3f, 1.0f);
    }
    const float wanted = missing + _trim;
    values.throttle = std::max(values.throttle, Clamp01(wanted)); // the driver may always go faster
    // Between -0.2 and 0 it neither pushes nor brakes, so the two don't alternate; at -0.5 it
    // brakes with 0.3.
    values.brake = Clamp(-wanted - 0.2f, 0.0f, 0.5f);
}

} // namespace engine
