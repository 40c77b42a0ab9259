#pragma once
// Two ways to look that older cameras have: from a seat, whose view drifts back to straight ahead, and from above,
// ahead of where the bus goes.

#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/vehicle/VehicleController.h"
#include "game/cameras/menu/CameraInput.h"

namespace older {

// On the camera. Does nothing until it is told its seat.
class FirstPersonCamera : public engine::Component {
    COMPONENT(FirstPersonCamera, Component)

public:
    engine::Ref<cameras::CameraInput> cameraInput;
    bool useAcceleration = true;   // the head leans while the bus speeds up
    float gearChangingTime = 1.5f; // seconds
    float transitionTime = 1.0f;
    float verticalMaxAngle = 80.0f; // degrees
    float verticalMinAngle = -40.0f;
    float horizontalMaxAngle = 60.0f;
    float horizontalMinAngle = -60.0f;
    engine::Vector2 rotationSensitivity{3.0f, 3.0f}; // degrees for a pixel
    float rotationSmoothing = 0.02f;                 // seconds
    bool followTargetPitchAndYaw = true;             // the axes are those of the seat
    float resetTime = 2.0f;                          // seconds until the view drifts back, and that it takes
    engine::Vector3 accelerationPos{0, 0, 0.04f};    // where the head goes, from the seat
    bool useCabinRoll = false;                       // it rolls with the bus
    float rollInfluence = 0.6f;
    float rollSmoothing = 0.15f; // seconds
    FIELDS(cameraInput, useAcceleration, gearChangingTime, transitionTime, verticalMaxAngle, verticalMinAngle,
           horizontalMaxAngle, horizontalMinAngle, rotationSensitivity, rotationSmoothing, followTargetPitchAndYaw,
           resetTime, accelerationPos, useCabinRoll, rollInfluence, rollSmoothing)

    // What the bus does now; made at run time.
    bool Accelerating = false;
    bool GearChanging = false;
    float VehicleZRotation = 0.0f; // degrees

    void Initialize(engine::Ref<engine::SceneObject> seat);
    engine::Vector2 GetRot() const { return _rot; } // pitch and yaw, degrees

private:
    void WhenEnabled() { _target = nullptr; }
    void EachLateFrame();
    void Look();
    void Lean();
    engine::Routine DriftBack();

    engine::Ref<engine::SceneObject> _target;
    engine::Vector2 _rot;
    engine::Vector3 _lookDir, _lookDirVel;
    engine::Vector3 _velocity;
    float _lerpTime = 0.0f; // 0..1
    float _currentRoll = 0.0f;
    bool _isFirstFrame = true;
    engine::RoutineRef _reset;
};

class TopViewAngle : public engine::Component {
    COMPONENT(TopViewAngle, Component)

public:
    float height = 25.0f;   // metres
    float smoothing = 5.0f; // a second
    float increaseValue = 4.0f;
    engine::Ref<engine::SceneObject> target;
    engine::Ref<engine::VehicleController> vehicleController;
    engine::Ref<cameras::CameraInput> cameraInput;
    float minFov = 40.0f; // degrees, at the least distance
    float maxFov = 75.0f;
    float minDistance = 5.0f;
    float maxDistance = 20.0f;
    float zoomSensitivity = 0.05f;
    float distanceToMoveMin = -4.0f; // metres that it is ahead of the bus in reverse
    float distanceToMoveMax = 4.0f;
    FIELDS(height, smoothing, increaseValue, target, vehicleController, cameraInput, minFov, maxFov, minDistance,
           maxDistance, zoomSensitivity, distanceToMoveMin, distanceToMoveMax)

    void SetCurrentDistance(float distance);

private:
    void EachLateFrame();

    float _currentDistance = 12.0f; // steers only the lens
    float _distanceToMove = 0.0f;
};

} // namespace older
