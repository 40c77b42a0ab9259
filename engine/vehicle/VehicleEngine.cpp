/*
 * Turns throttle and engine speed into torque, step by step. Start only switches the ignition on;
 * the steps after it run the starter until the engine runs by itself. From then on each step moves
 * the speed towards what wheels and throttle ask for, lets the charge follow the load, and derives
 * the torque from the power at that speed. Stop ends ignition and running at once, while the speed
 * sinks over later steps.
 */
#include "engine/vehicle/VehicleEngine.h"

#include <algorithm>

namespace engine {

Curve VehicleEngine::GetDieselCurve() {
    return Curve::Smooth(
        {{0.0f, 0.0f, 0, 0}, {0.25f, 0.32f, 0, 0}, {0.5f, 0.72f, 0, 0}, {0.8f, 1.0f, 0, 0}, {1.0f, 0.92f, 0, 0}});
}

Token VehicleEngine::AddPowerModifier(const Object* owner, std::function<float()> modifier) {
    _modifiers.push_back({++_lastToken, owner, owner != nullptr, std::move(modifier)});
    return _lastToken;
}

void VehicleEngine::RemovePowerModifier(Token token) {
    std::erase_if(_modifiers, [token](const Modifier& modifier) { return modifier.token == token; });
}

void VehicleEngine::Start() {
    if (!_isIgnitionOn) {
        _isIgnitionOn = true;
        _starterTime = 0.0f;
    }
}

void VehicleEngine::Stop() {
    const bool wasRunning = _isRunning;
    _isIgnitionOn = false;
    _isRunning = false;
    if (wasRunning) {
        OnStopped.Raise();
    }
}

float VehicleEngine::GetAvailablePower(float rpmShare) const {
    float power = maxPower * std::max(0.0f, powerCurve.Evaluate(rpmShare)) * (1.0f - powerLoss);
    if (hasForcedInduction) {
        power *= LerpUnclamped(1.0f, powerGainMultiplier, _charge);
    }
    for (const Modifier& modifier : _modifiers) {
        // A modifier that was added without an owner always counts. One whose owner is gone is
        // skipped, and its function isn't called.
        if (!modifier.hasOwner || modifier.owner) {
            power *= modifier.factor();
        }
    }
    return power;
}

float VehicleEngine::GetBrakingTorque() const {
    // At 1,550 rpm, halfway between 600 and 2,500, the share is 0.5 and the torque 300 * 0.25 = 75
    // N m.
    const float share = Clamp01((_rpm - idleRpm) / std::max(revLimiterRpm - idleRpm, 1.0f));
    return brakingTorque * share * share;
}

float VehicleEngine::Step(float throttle, float wheelRpm, bool isCoupled, float seconds) {
    if (IsStarterActive()) {
        _starterTime += seconds;
        _rpm = MoveTowards(_rpm, idleRpm * 0.4f, idleRpm * 2.0f * seconds);
        if (_starterTime >= startDuration) {
            _isRunning = true;
            OnStarted.Raise();
        }
    }
    if (!_isRunning) {
        _load = 0.0f;
        _charge = 0.0f;
        if (!_isIgnitionOn) {
            _rpm = MoveTowards(_rpm, 0.0f, revLimiterRpm * 0.35f * seconds);
        }
        return 0.0f;
    }

    // The slipping clutch lets the engine turn faster than the wheels do when pulling away.
    const float pullingAway = LerpUnclamped(idleRpm, revLimiterRpm * 0.45f, throttle);
    const float freeRpm = std::max(wheelRpm, LerpUnclamped(idleRpm, revLimiterRpm, throttle));
    // At full throttle a coupled engine goes to at least 2,500 * 0.45 = 1,125 rpm, even if the
    // wheels would turn it at 400.
    const float wanted = isCoupled ? std::max(wheelRpm, pullingAway) : freeRpm;
    const float swing = revLimiterRpm * (isCoupled ? 4.0f : 1.2f) * seconds; // a heavy flywheel takes its time
    _rpm = MoveTowards(_rpm, std::min(wanted, revLimiterRpm * 1.05f), swing);

    const bool isLimited = _rpm >= revLimiterRpm;
    _load = isLimited ? 0.0f : throttle;
    _charge = MoveTowards(_charge, _load, seconds / std::max(spoolUpTime, 0.01f));
    if (isLimited || !isCoupled) {
        return 0.0f;
    }
    // Torque is power over angular speed; idle as the lower bound keeps the divisor away from
    // zero.
    const float radiansPerSecond = std::max(_rpm, idleRpm) / rpmPerRadian;
    return throttle * GetAvailablePower() * 1000.0f / radiansPerSecond;
}

} // namespace engine
