#pragma once
// BusTriggerSensors: notices how the bus is driven: hard braking, speeding, a kept limit, indicators in turns, crashes.
// It sits on the body of the player's bus and tells BusEvents.

#include "engine/physics/Body.h"
#include "engine/scene/Component.h"
#include "game/vehicle/collisions/LastingHits.h"

namespace engine {
class VehicleLights;
}
namespace vehicle {
class BusController;
}

namespace gameflow {

class BusTriggerSensors : public engine::Component {
    COMPONENT(BusTriggerSensors, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Body>;

    int speedLimit = 80; // km/h; replaced whenever the road has another one
    // Seconds. After each event of a kind, and at the start, a time passes in which no other one is noticed.
    float speedlimitGracePeriod = 10.0f;
    float speedLimitCooldown = 5.0f;
    float speedMaintainedDuration = 10.0f;
    float speedMaintainedCooldown = 15.0f;
    float brakingThreshold = -6.0f;     // m/s², with which passengers lose their hold
    float _brakingMinimalSpeed = 20.0f; // km/h
    float brakingCoolDown = 5.0f;
    float turningThreshold = 0.3f; // of the steering input, 0..1
    float turningGracePeriod = 2.0f;
    float turningCoolDown = 5.0f;
    float crashForceThreshold = 10'000.0f; // N s
    float crashCoolDown = 5.0f;
    bool IsEnabled = true;
    FIELDS(speedLimit, speedlimitGracePeriod, speedLimitCooldown, speedMaintainedDuration, speedMaintainedCooldown,
           brakingThreshold, _brakingMinimalSpeed, brakingCoolDown, turningThreshold, turningGracePeriod,
           turningCoolDown, crashForceThreshold, crashCoolDown, IsEnabled)

private:
    enum class Side {
        None,
        Left,
        Right
    };

    void WhenStarted();
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void EachPhysicsStep();
    void WhenTouched(const engine::Contact& collision);
    void WhileTouching(const engine::Contact& collision);

    void ChangeSpeedLimit(int limit) { speedLimit = limit; }
    void WithholdPraise() { _speedMaintainedTimer = 0.0f; } // from who has hit something, or strays
    Side GetIndicator() const;
    void CancelIndicatorAfterTurn();
    bool FollowsBend(float steering) const;
    void JudgeIndicator(float seconds);
    void NoticeBraking(float seconds);
    void NoticeOverspeed(float seconds);
    void NoticeSpeedMaintained(float seconds);
    int GetSpeed() const; // km/h

    engine::Ref<vehicle::BusController> _busController;
    engine::Ref<engine::VehicleLights> _lights;

    Side _lastIndicator = Side::None;
    engine::Vector3 _startVehicleDir; // when the indicator was set
    Side _turnLatchedIndicator = Side::None;
    bool isTurning = false;
    Side _turn = Side::None; // to which the wheels point
    bool _followsBend = false;

    float _lastForwardSpeed = 0.0f; // m/s
    float _acceleration = 0.0f;     // m/s², smoothed: single steps are rough
    bool _isPushed = false;         // by what it touches, since the last step
    float _turnTimer = 0.0f;
    float _turnCooldownTimer = 0.0f;
    float _speedLimitTimer = 0.0f;
    float _speedLimitCooldownTimer = 0.0f;
    float _speedMaintainedTimer = 0.0f;
    float _speedMaintainedCooldownTimer = 0.0f;
    float _brakingTimer = 0.0f;
    float _crashTimer = 0.0f;
    vehicle::LastingHits _lastingHits;
};

} // namespace gameflow
