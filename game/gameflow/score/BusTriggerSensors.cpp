#include "game/gameflow/score/BusTriggerSensors.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"

#include <cmath>

using namespace engine;
using vehicle::BusEvents;

namespace gameflow {

COMPONENT_CODE(BusTriggerSensors)

void BusTriggerSensors::WhenStarted() {
    _busController = GetComponent<vehicle::BusController>();
    _lights = GetComponent<VehicleLights>();
}

void BusTriggerSensors::WhenEnabled() {
    BusEvents::OnSpeedLimitUpdate.Add(this, &BusTriggerSensors::ChangeSpeedLimit);
    BusEvents::OnStray.Add(this, &BusTriggerSensors::WithholdPraise);
}

void BusTriggerSensors::WhenDisabled() {
    BusEvents::OnSpeedLimitUpdate.Remove(this, &BusTriggerSensors::ChangeSpeedLimit);
    BusEvents::OnStray.Remove(this, &BusTriggerSensors::WithholdPraise);
}

int BusTriggerSensors::GetSpeed() const { return static_cast<int>(_busController->GetCurrentSpeed()); }

void BusTriggerSensors::EachFrame() {
    CancelIndicatorAfterTurn();
    if (IsEnabled) {
        const float seconds = Time::GetDelta();
        _crashTimer += seconds;
        _turnCooldownTimer += seconds;
        JudgeIndicator(seconds);
    }
}

void BusTriggerSensors::EachPhysicsStep() {
    const float seconds = Time::physicsStep;
    if (IsEnabled) {
        NoticeBraking(seconds);
        NoticeOverspeed(seconds);
        NoticeSpeedMaintained(seconds);
    }
}

// --- Indicators ---

BusTriggerSensors::Side BusTriggerSensors::GetIndicator() const {
    if (!_lights || _lights->AreHazardLightsOn()) {
        return Side::None;
    }
    return _lights->BlinksLeft() ? Side::Left : _lights->BlinksRight() ? Side::Right : Side::None;
}

void BusTriggerSensors::CancelIndicatorAfterTurn() {
    constexpr float turned = 0.35f; // cosine of the angle
    const Side side = GetIndicator();
    if (side != std::exchange(_lastIndicator, side)) {
        _startVehicleDir = GetObject().GetForward();
    } else if (side != Side::None && Dot(_startVehicleDir, GetObject().GetForward()) <= turned) {
        BusEvents::SetIndicatorToNone.Raise();
        _lastIndicator = Side::None; // a driver who sets it again at once has farther to turn
    }
}

bool BusTriggerSensors::FollowsBend(float steering) const {
    return IsBendAhead(GetObject().GetPosition(), GetObject().GetForward(), std::copysign(1.0f, steering));
}

void BusTriggerSensors::JudgeIndicator(float seconds) {
    constexpr int slowest = 10; // km/h
    const float steering = _busController->GetInputSteering();
    if (GetSpeed() <= slowest || std::abs(steering) <= turningThreshold) {
        isTurning = false;
        _turnTimer = 0.0f;
        return;
    }
    if (_turnCooldownTimer < turningCoolDown) {
        return;
    }
    const Side turn = steering < 0.0f ? Side::Left : Side::Right;
    if (std::exchange(_turn, turn) != turn) { // who corrects a turn doesn't turn off to the other side
        isTurning = false;
        _turnTimer = 0.0f;
    }
    if (!std::exchange(isTurning, true)) {
        _turnLatchedIndicator = Side::None;
        _followsBend = FollowsBend(steering);
    }
    if (const Side side = GetIndicator(); side != Side::None) {
        _turnLatchedIndicator = side;
    }
    _turnTimer += seconds;
    if (_turnTimer <= turningGracePeriod) {
        return;
    }
    _turnCooldownTimer = 0.0f;
    _turnTimer = 0.0f;
    if (_followsBend || FollowsBend(steering)) {
        return;
    }
    if (_turnLatchedIndicator == Side::None) {
        BusEvents::OnIndicatorMissed.Raise();
    } else if (_turnLatchedIndicator == turn) {
        BusEvents::OnIndicatorCorrect.Raise();
    } else {
        BusEvents::OnIndicatorWrong.Raise();
    }
}

// --- Speed ---

void BusTriggerSensors::NoticeBraking(float seconds) {
    constexpr float smoothing = 0.15f; // seconds
    const float speed = Dot(GetComponent<Body>()->GetVelocity(), GetObject().GetForward());
    const float gained = speed - std::exchange(_lastForwardSpeed, speed);
    const float change = std::exchange(_isPushed, false) ? 0.0f : gained / seconds; // a crash isn't braking
    _acceleration += (change - _acceleration) * std::min(seconds / smoothing, 1.0f);
    if (!_busController->IsThereAnyPassenger() || _busController->IsStanding()) { // pushed by others, and held
        return;
    }
    _brakingTimer += seconds;
    if (_brakingTimer >= brakingCoolDown && _acceleration < brakingThreshold && speed * 3.6f > _brakingMinimalSpeed) {
        _brakingTimer = 0.0f;
        BusEvents::OnSuddenBrake.Raise();
    }
}

void BusTriggerSensors::NoticeOverspeed(float seconds) {
    _speedLimitCooldownTimer += seconds;
    if (_speedLimitCooldownTimer < speedLimitCooldown) {
        return;
    }
    _speedLimitTimer = GetSpeed() > speedLimit ? _speedLimitTimer + seconds : 0.0f;
    if (_speedLimitTimer > speedlimitGracePeriod) {
        _speedLimitCooldownTimer = 0.0f;
        _speedLimitTimer = 0.0f;
        BusEvents::OnOverspeed.Raise();
    }
}

void BusTriggerSensors::NoticeSpeedMaintained(float seconds) {
    _speedMaintainedCooldownTimer += seconds;
    if (_speedMaintainedCooldownTimer < speedMaintainedCooldown) {
        return;
    }
    const int speed = GetSpeed();
    const bool isKept = speed <= speedLimit && static_cast<float>(speed) > _brakingMinimalSpeed;
    _speedMaintainedTimer = isKept ? _speedMaintainedTimer + seconds : 0.0f;
    if (_speedMaintainedTimer > speedMaintainedDuration) {
        _speedMaintainedCooldownTimer = 0.0f;
        _speedMaintainedTimer = 0.0f;
        BusEvents::OnSpeedMaintained.Raise();
    }
}

// --- Crashes ---

void BusTriggerSensors::WhileTouching(const Contact& collision) {
    _isPushed = true;
    _lastingHits.Follow(collision);
}

void BusTriggerSensors::WhenTouched(const Contact& collision) {
    _isPushed = true;
    WithholdPraise();
    if (_lastingHits.IsToBlame(collision, GetObject(), GetComponent<Body>(), _busController->IsStanding()) &&
        IsEnabled && _crashTimer >= crashCoolDown && vehicle::GetImpact(collision) > crashForceThreshold) {
        _lastingHits.Add(collision);
        _crashTimer = 0.0f;
        BusEvents::OnAccident.Raise();
    }
}

} // namespace gameflow
