#pragma once
// OrbitCamera: circles a vehicle: as the player drags, as screens ask, and slowly by itself when nobody does.
//
//   OrbitCamera& orbit = camera.AddComponent<OrbitCamera>();
//   orbit.target = &bus;
//   orbit.MoveCameraToAngleAndDistance(6, 152, 16, 1.0f, false); // glides there in a second

#include "engine/maths/Quaternion.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/cameras/menu/CameraInput.h"

namespace engine {
class Body;
class Camera;
} // namespace engine

namespace cameras {

GAME_ENUM(POVType, int, FirstPerson, ThirdPerson)

// Where an OrbitCamera is.
struct OrbitPlace {
    engine::Vector2 rot;   // pitch and yaw, degrees
    float distance = 5.0f; // metres
    // Turns the camera away from what it circles, which then appears beside the middle of the picture.
    engine::Quaternion aside = engine::Quaternion::Identity();
};

class OrbitCamera : public engine::Component {
    COMPONENT(OrbitCamera, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<CameraInput>;

    engine::Ref<engine::SceneObject> target;
    engine::Vector3 targetPositionOffset;   // of what is looked at, in the target's space
    engine::Ref<CameraInput> cameraInput;   // the one on this object, unless another is named
    POVType povType = POVType::ThirdPerson; // only the third person circles and zooms
    bool allowRotation = true;
    bool allowPanning = true;
    bool isPhotoMode = false; // moves on while the game stands still
    // The angles are those of the target, and not of the world.
    bool followTargetPitchAndYaw = true;
    bool followTargetRoll = false;

    float minDistance = 3.0f; // metres
    float maxDistance = 13.0f;
    float zoomSensitivity = 1.0f;    // metres for a pixel
    float rotationSmoothing = 0.02f; // seconds
    float verticalMinAngle = -40.0f; // degrees
    float verticalMaxAngle = 80.0f;
    // Beyond these the surroundings end. A camera that turns by itself goes back there.
    float horizontalMinAngle = -engine::infinity;
    float horizontalMaxAngle = engine::infinity;
    engine::Vector2 rotationSensitivity{3.0f, 3.0f}; // degrees for a pixel
    engine::Vector2 panningSensitivity{0.06f, 0.06f};
    float initXRotation = 0.0f;
    float initYRotation = 0.0f;

    float shakeMaxOffset = 0.2f; // metres by which the camera lags behind a vehicle that speeds up
    float shakeIntensity = 0.125f;
    float shakeSmoothing = 0.3f; // seconds
    engine::Vector3 shakeAxisIntensity{1.0f, 0.5f, 1.0f};

    bool _autoRotate = false;
    float _autoRotateSpeed = 1.0f; // degrees a second
    float _autoRotateDelay = 5.0f; // seconds without a finger
    float _autoRotatePitch = 6.0f; // degrees

    engine::Ref<engine::Camera> GetGameCamera();
    engine::Vector2 GetRot() const { return _place.rot; } // pitch and yaw, degrees
    void SetRot(engine::Vector2 rot) { _place.rot = rot; }
    engine::Vector2 GetCurrentAngles() const { return GetRot(); }
    float GetDistance() const { return _place.distance; }
    float GetCurrentDistance() const { return GetDistance(); }
    void SetDistance(float distance);       // into its limits with the next picture
    engine::Vector3 GetWantedPlace() const; // where it comes to rest, with nothing in its way
    void ToggleRotation(bool isAllowed) { allowRotation = isAllowed; }

    // Smoothly, or at once without a time. It takes the place of a move that is under way, as the others do.
    void MoveTo(const OrbitPlace& place, float seconds);
    // Without a time these take a second.
    void MoveCameraToAngle(float pitch, float yaw, bool instant);
    void MoveCameraToAngle(float pitch, float yaw, float smoothTime);
    void MoveCameraToAngleAndDistance(float pitch, float yaw, float distance, float smoothTime, bool instant);
    void MoveCameraToDistance(float distance, bool instant);
    void MoveCameraToDistance(float distance, float smoothTime);
    void ResetCameraAngles(bool instant) { MoveCameraToAngle(initXRotation, initYRotation, instant); }
    void ResetCameraPosition(bool instant);

    // Brings it into whole turns first.
    static float ClampAngle(float angle, float min, float max);

    FIELDS(target, targetPositionOffset, cameraInput, povType, allowRotation, allowPanning, isPhotoMode,
           followTargetPitchAndYaw, followTargetRoll, minDistance, maxDistance, zoomSensitivity, rotationSmoothing,
           verticalMinAngle, verticalMaxAngle, horizontalMinAngle, horizontalMaxAngle, rotationSensitivity,
           panningSensitivity, initXRotation, initYRotation, shakeMaxOffset, shakeIntensity, shakeSmoothing,
           shakeAxisIntensity, _autoRotate, _autoRotateSpeed, _autoRotateDelay, _autoRotatePitch)

private:
    void WhenEnabled();
    void WhenStarted();
    void EachPhysicsStep();
    void EachLateFrame();

    void TurnBySelf(float seconds);
    void Turn();
    void Pan();
    void Zoom();
    void Place(float seconds);
    void StayAboveGround();
    void Sway(float seconds);
    engine::Vector3 GetLookDirection() const;
    engine::Quaternion GetAxes() const;
    void KeepInLimits();
    engine::Routine MoveFor(OrbitPlace to, float seconds);

    OrbitPlace _place;
    engine::Vector3 _pan; // in the target's space
    engine::Vector3 _lookDir;
    engine::Vector3 _lookDirVel;
    engine::Vector3 _lookAtPosition;
    engine::Vector3 _initialPosition;
    bool _isFirstFrame = true;
    float _autoRotateTimer = 0.0f;
    engine::Ref<engine::Camera> _gameCamera;
    engine::RoutineRef _move;

    engine::Ref<engine::Body> _rigidbody; // of the target
    engine::Vector3 _rbLocalVelocity;     // in the camera's space
    engine::Vector3 _rbLocalAcceleration;
    engine::Vector3 _acceleration;
    engine::Vector3 _accelerationChangeVelocity;
    engine::Vector3 _positionOffset;
    engine::Vector3 _offsetChangeVelocity;
};

} // namespace cameras
