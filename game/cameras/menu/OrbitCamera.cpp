#include "game/cameras/menu/OrbitCamera.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/foundation/Layers.h"

#include <cmath>

using namespace engine;

namespace cameras {

COMPONENT_CODE(OrbitCamera)

void OrbitCamera::WhenEnabled() { _place.rot = {initXRotation, initYRotation}; }

void OrbitCamera::WhenStarted() {
    if (!cameraInput) {
        cameraInput = GetComponent<CameraInput>();
    }
    _initialPosition = GetObject().GetLocalPosition();
    _rigidbody = target ? target->GetComponentInParents<Body>() : Ref<Body>();
}

Ref<Camera> OrbitCamera::GetGameCamera() {
    if (!_gameCamera) {
        _gameCamera = GetComponent<Camera>();
    }
    return _gameCamera;
}

void OrbitCamera::SetDistance(float distance) {
    constexpr float nearClip = 0.4f;
    _place.distance = distance;
    if (const Ref<Camera> camera = GetGameCamera()) {
        camera->nearClip = nearClip;
    }
}

// --- Moves that screens ask for ---

float OrbitCamera::ClampAngle(float angle, float min, float max) { return Clamp(std::fmod(angle, 360.0f), min, max); }

void OrbitCamera::MoveTo(const OrbitPlace& place, float seconds) {
    StopRoutine(_move);
    if (seconds > 0.0f) {
        _move = StartRoutine(MoveFor(place, seconds));
        return;
    }
    _place = place;
    SetDistance(place.distance);
}

Routine OrbitCamera::MoveFor(OrbitPlace to, float seconds) {
    const OrbitPlace from = _place;
    for (float passed = 0.0f; passed < seconds;) {
        co_await NextFrame();
        passed += isPhotoMode ? Time::GetUnscaledDelta() : Time::GetDelta();
        const float share = SmoothStep(0.0f, 1.0f, passed / seconds);
        _place.rot = Lerp(from.rot, to.rot, share);
        _place.aside = Slerp(from.aside, to.aside, share);
        SetDistance(Lerp(from.distance, to.distance, share));
    }
}

static float GetMoveSeconds(float smoothTime, float rotationSmoothing) {
    return smoothTime > 0.0f ? smoothTime : rotationSmoothing * 50.0f;
}

void OrbitCamera::MoveCameraToAngleAndDistance(float pitch, float yaw, float distance, float smoothTime, bool instant) {
    const Vector2 rot{ClampAngle(pitch, verticalMinAngle, verticalMaxAngle), yaw};
    MoveTo({rot, Clamp(distance, minDistance, maxDistance), _place.aside},
           instant ? 0.0f : GetMoveSeconds(smoothTime, rotationSmoothing));
}

void OrbitCamera::MoveCameraToAngle(float pitch, float yaw, bool instant) {
    MoveCameraToAngleAndDistance(pitch, yaw, _place.distance, 0.0f, instant);
}

void OrbitCamera::MoveCameraToAngle(float pitch, float yaw, float smoothTime) {
    MoveCameraToAngleAndDistance(pitch, yaw, _place.distance, smoothTime, false);
}

void OrbitCamera::MoveCameraToDistance(float distance, bool instant) {
    MoveCameraToAngleAndDistance(_place.rot.x, _place.rot.y, distance, 0.0f, instant);
}

void OrbitCamera::MoveCameraToDistance(float distance, float smoothTime) {
    MoveCameraToAngleAndDistance(_place.rot.x, _place.rot.y, distance, smoothTime, false);
}

void OrbitCamera::ResetCameraPosition(bool instant) {
    MoveCameraToAngleAndDistance(initXRotation, initYRotation, _place.distance, 1.0f, instant);
}

// --- Each frame ---

void OrbitCamera::EachLateFrame() {
    if (!target || !cameraInput) {
        return;
    }
    TurnBySelf(Time::GetDelta());
    Turn();
    Pan();
    Zoom();
    KeepInLimits();
    const float seconds = isPhotoMode ? Time::GetUnscaledDelta() : Time::GetDelta();
    Place(seconds);
    Sway(seconds);
    _isFirstFrame = false;
}

void OrbitCamera::TurnBySelf(float seconds) {
    if (cameraInput->ManualCameraRotation) {
        _autoRotateTimer = 0.0f;
        return;
    }
    if (!_autoRotate || _autoRotateTimer < _autoRotateDelay) {
        _autoRotateTimer += seconds;
        return;
    }
    // It comes to its height as slowly as it turns.
    const float pitch = Clamp(_autoRotatePitch, verticalMinAngle, verticalMaxAngle);
    _place.rot.x = MoveTowards(_place.rot.x, pitch, std::abs(_autoRotateSpeed) * 2.0f * seconds);
    _place.rot.y += _autoRotateSpeed * seconds;
    const bool isAtEnd =
        _autoRotateSpeed > 0.0f ? _place.rot.y >= horizontalMaxAngle : _place.rot.y <= horizontalMinAngle;
    _autoRotateSpeed = isAtEnd ? -_autoRotateSpeed : _autoRotateSpeed;
}

void OrbitCamera::Turn() {
    if (cameraInput->ManualCameraRotation && allowRotation) {
        StopRoutine(_move);
        const Vector2 way = cameraInput->ViewDelta * rotationSensitivity;
        _place.rot = _place.rot + Vector2{-way.y, way.x};
    }
}

void OrbitCamera::Pan() {
    constexpr int rightButton = 1;
    if (!allowPanning || !Input::IsMouseHeld(rightButton)) {
        return;
    }
    const Vector2 way = Input::GetMouseDelta() * panningSensitivity;
    const SceneObject& eye = GetObject();
    _pan = _pan - target->InverseTransformVector(eye.GetRight() * way.x + eye.GetUp() * way.y);
}

void OrbitCamera::Zoom() {
    if (povType == POVType::ThirdPerson && std::abs(cameraInput->ZoomDelta) > 0.0001f) {
        SetDistance(_place.distance - cameraInput->ZoomDelta * zoomSensitivity);
    }
}

void OrbitCamera::KeepInLimits() {
    _place.rot.x = ClampAngle(_place.rot.x, verticalMinAngle, verticalMaxAngle);
    _place.rot.y = Clamp(_place.rot.y, horizontalMinAngle, horizontalMaxAngle);
    _place.distance = Clamp(_place.distance, minDistance, maxDistance);
}

// --- Where it stands ---

Quaternion OrbitCamera::GetAxes() const {
    return followTargetPitchAndYaw ? target->GetRotation() : Quaternion::Identity();
}

Vector3 OrbitCamera::GetLookDirection() const {
    return GetAxes() * (Quaternion::Euler(_place.rot.x, _place.rot.y, 0.0f) * Vector3::Forward());
}

void OrbitCamera::Place(float seconds) {
    const Vector3 wanted = GetLookDirection();
    _lookDir = _isFirstFrame ? wanted : SmoothDamp(_lookDir, wanted, _lookDirVel, rotationSmoothing, seconds);
    _lookDir = _lookDir.Normalized();
    _lookAtPosition = target->TransformPoint(targetPositionOffset + _pan);
    const Vector3 up = followTargetRoll ? target->GetUp() : Vector3::Up();
    SceneObject& eye = GetObject();
    eye.SetRotation(Quaternion::LookRotation(_lookDir, up) * _place.aside);
    if (povType == POVType::FirstPerson) {
        eye.SetLocalPosition(_initialPosition + _pan);
        return;
    }
    eye.SetPosition(_lookAtPosition - _lookDir * _place.distance);
    StayAboveGround();
}

Vector3 OrbitCamera::GetWantedPlace() const {
    return target->TransformPoint(targetPositionOffset + _pan) - GetLookDirection() * _place.distance;
}

// A hill has no inside: a photo is taken from before it.
void OrbitCamera::StayAboveGround() {
    constexpr float height = 0.5f;
    Hit hit;
    const Vector3 way = GetObject().GetPosition() - _lookAtPosition;
    if (isPhotoMode && Physics::SphereCast(_lookAtPosition, height, way.Normalized(), way.Length(), hit,
                                           {.layers = foundation::groundLayers})) {
        GetObject().SetPosition(_lookAtPosition + way.Normalized() * hit.distance);
    }
    if (Physics::Raycast({GetObject().GetPosition(), -Vector3::Up()}, height, hit,
                         {.layers = foundation::groundLayers})) {
        GetObject().SetPosition(hit.point + Vector3::Up() * height);
    }
}

// --- It lags behind a vehicle that speeds up ---

void OrbitCamera::EachPhysicsStep() {
    if (!_rigidbody) {
        return;
    }
    const Vector3 before =
        std::exchange(_rbLocalVelocity, GetObject().InverseTransformDirection(_rigidbody->GetVelocity()));
    _rbLocalAcceleration = (_rbLocalVelocity - before) / Time::physicsStep;
}

void OrbitCamera::Sway(float seconds) {
    if (!_rigidbody || seconds <= 0.0f) {
        return;
    }
    const Vector3 before = std::exchange(_acceleration, _rbLocalAcceleration);
    if (_isFirstFrame) {
        return;
    }
    const Vector3 felt = SmoothDamp(before, target->TransformDirection(_acceleration), _accelerationChangeVelocity,
                                    shakeSmoothing, seconds);
    const Vector3 offset = felt * (shakeIntensity / 100.0f) * shakeAxisIntensity;
    _positionOffset = SmoothDamp(_positionOffset, offset, _offsetChangeVelocity, shakeSmoothing, seconds);
    if (const float length = _positionOffset.Length(); length > shakeMaxOffset) {
        _positionOffset = _positionOffset * (shakeMaxOffset / length);
    }
    // None for one that stands.
    const float share = Clamp01(std::abs(_rbLocalVelocity.z) * 0.5f);
    SceneObject& eye = GetObject();
    eye.SetPosition(eye.GetPosition() - target->TransformDirection(_positionOffset) * share);
}

} // namespace cameras
