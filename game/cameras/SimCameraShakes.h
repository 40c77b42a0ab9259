#pragma once
// What lets the driver feel his bus in the picture. SimImpulseDriver, on the bus, kicks the camera when gears change
// and shakes it when it hits something. SimSpeedFeedback, on a view, trembles and widens with the speed.

#include "engine/physics/Body.h"
#include "game/cameras/SimCameraView.h"

namespace engine {
class CameraNoise;
}

namespace cameras {

class SimImpulseDriver : public engine::Component {
    COMPONENT(SimImpulseDriver, Component)

public:
    static constexpr bool isOnePerObject = true;

    bool _shiftImpulse = true;
    float _shiftForce = 0.12f;
    bool _collisionImpulse = true;
    float _minImpactSpeed = 2.5f; // m/s: a bus that leans against a kerb isn't shaken
    float _maxImpactSpeed = 14.0f;
    float _maxImpactForce = 1.0f;
    float _impactCooldown = 0.25f; // seconds, as a scrape hits in each frame

    FIELDS(_shiftImpulse, _shiftForce, _collisionImpulse, _minImpactSpeed, _maxImpactSpeed, _maxImpactForce,
           _impactCooldown)

    void Fire(float force);

private:
    void WhenStarted();
    void EachFrame();
    void WhenTouched(const engine::Contact& contact);

    engine::Ref<SimCameraTarget> _target;
    bool _wasShifting = false;
    double _lastImpactTime = -1e9;
};

class SimSpeedFeedback : public engine::Component {
    COMPONENT(SimSpeedFeedback, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera>;

    float _topSpeed = 25.0f;    // m/s, at which it is strongest
    float _responseTime = 0.6f; // seconds
    bool _driveFieldOfView = true;
    float _fieldOfViewGain = 9.0f; // degrees at top speed
    bool _driveNoise = true;
    float _idleAmplitude = 0.08f;
    float _topSpeedAmplitude = 0.45f;
    float _idleFrequency = 0.35f;
    float _topSpeedFrequency = 1.1f;

    FIELDS(_topSpeed, _responseTime, _driveFieldOfView, _fieldOfViewGain, _driveNoise, _idleAmplitude,
           _topSpeedAmplitude, _idleFrequency, _topSpeedFrequency)

private:
    void WhenCreated();
    void WhenDisabled();
    void EachFrame();

    engine::Ref<SimCameraView> _view;
    engine::Ref<engine::CameraNoise> _perlin;
    float _speedFactor = 0.0f; // 0..1
    float _speedVelocity = 0.0f;
};

} // namespace cameras
