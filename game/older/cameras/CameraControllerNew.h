#pragma once
// CameraControllerNew: the camera of test vehicles. Each of its presets is a view: how far behind the vehicle it
// stands, by that one's length, and how it looks round, gives way to walls and shakes.

#include "engine/render/Camera.h"
#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/menu/CameraInput.h"

#include <vector>

namespace older {

struct CameraPreset {
    cameras::CameraAngleEnum cameraAngle = cameras::CameraAngleEnum::Follow;
    bool IsFirstPerson = false;
    bool CheckObstacles = true;
    float LookingBackLimitAngle = 170.0f;             // degrees to each side, from a seat
    float LookingBackXOffset = 0.15f;                 // metres that the head goes aside by then
    engine::Vector3 MinCameraLocalPosition{0, 2, -8}; // behind the shortest vehicle
    engine::Vector3 MaxCameraLocalPosition{0, 6, -34};
    float MinTargetVehicleSize = 5.0f; // metres
    float MaxTargetVehicleSize = 40.0f;
    float VelocityMultiplier = 0.0f; // metres ahead at 100 m/s
    bool EnableGForceOffset = false;
    float AccelerationGForceMultiplier = 20.0f;
    float BrakeGForceMultiplier = 10.0f;
    float GForceLerp = 0.01f;
    bool EnableRotation = true; // the player may look round
    bool OnlyYRotation = false; // it stays level
    float MinVerticalAngle = -15.0f;
    float MaxVerticalAngle = 40.0f;
    float SetRotationSpeed = 5.0f; // a second
    // Where it stands when the player may not look round: behind the vehicle's middle, and before it in reverse.
    float forwardDistance = 6.0f; // metres, as all of these
    float reverseDistance = 6.0f;
    float forwardHeight = 2.5f;
    float reverseHeight = 2.5f;
    float targetUpOffset = 1.25f; // of what it looks at
    float targetForwardOffset = 0.0f;
    float smoothing = 0.2f;           // seconds
    float angleFollowStrength = 0.0f; // degrees that it leans for each one that the vehicle is ahead in a turn
    bool EnableShake = true;
    engine::Vector2 ShakeCameraRadius{0.08f, 0.08f}; // metres
    float ShakeSpeed = 1.0f;
    float MinSpeedForStartShake = 15.0f; // m/s
    float MaxSpeedForMaxShake = 60.0f;
    RECORD(CameraPreset, cameraAngle, IsFirstPerson, CheckObstacles, LookingBackLimitAngle, LookingBackXOffset,
           MinCameraLocalPosition, MaxCameraLocalPosition, MinTargetVehicleSize, MaxTargetVehicleSize,
           VelocityMultiplier, EnableGForceOffset, AccelerationGForceMultiplier, BrakeGForceMultiplier, GForceLerp,
           EnableRotation, OnlyYRotation, MinVerticalAngle, MaxVerticalAngle, SetRotationSpeed, forwardDistance,
           reverseDistance, forwardHeight, reverseHeight, targetUpOffset, targetForwardOffset, smoothing,
           angleFollowStrength, EnableShake, ShakeCameraRadius, ShakeSpeed, MinSpeedForStartShake, MaxSpeedForMaxShake)

    engine::Vector3 GetPlace(float vehicleLength) const;
};

class CameraControllerNew : public engine::Component {
    COMPONENT(CameraControllerNew, Component)

public:
    using RequiredComponents = engine::ComponentList<cameras::CameraInput>;

    std::vector<CameraPreset> CameraPresets; // at least one
    float ChangeCameraSpeed = 5.0f;          // a second
    float DellayAfterMouseMove = 5.0f;       // seconds until the view goes back
    engine::LayerMask ObstacleMask = engine::allLayers;
    float DistanceToObstacle = 0.1f; // metres
    FIELDS(CameraPresets, ChangeCameraSpeed, DellayAfterMouseMove, ObstacleMask, DistanceToObstacle)

    void Initialize(engine::Ref<engine::VehicleController> vehicle);
    void SetNextCamera();
    const CameraPreset& GetActivePreset() const { return CameraPresets.at(ActivePresetIndex); }
    engine::Event<cameras::CameraAngleEnum> OnCameraChanged;

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachPhysicsStep();
    void EachLateFrame();
    bool LooksBack() const;
    void LookRound();
    void Trail();
    bool FindPlace();
    engine::Vector3 Shake();

    // All made at run time.
    engine::Ref<engine::VehicleController> _vehicleController;
    engine::Ref<vehicle::CameraAngles> _cameraAngle;
    engine::Ref<engine::SceneObject> firstPersonPoint;
    std::size_t ActivePresetIndex = 0;
    float _vehicleLength = 0.0f;
    engine::Vector3 _middle;        // of the vehicle, in its own space
    engine::Vector3 LocalCameraPos; // from there
    engine::Quaternion _heading;
    engine::Vector3 targetForward, targetForwardVelocity;
    engine::Vector2 _look, _targetLook; // pitch and yaw, degrees
    float TimerAfterMouseMove = 0.0f;
    float CarSpeedDelta = 0.0f, PrevCarSpeed = 0.0f;
    engine::Vector3 CurrentShakeCameraPos, TargetShakeCameraPos;
};

} // namespace older
