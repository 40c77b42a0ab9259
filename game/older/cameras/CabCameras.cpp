/*
 * Runs two cameras that place themselves late in each frame. The seat view keeps its pitch and yaw
 * relative to straight ahead, turns them with the player's input, and then places the head and the
 * gaze in two separate smoothed steps. Initialize has to come after enabling, since enabling
 * clears the seat. The view from above chases a point over its target and turns zoom into a wider
 * or narrower lens.
 */
#include "game/older/cameras/CabCameras.h"

#include "engine/core/Time.h"
#include "game/cameras/menu/OrbitCamera.h"

#include <cmath>

using namespace engine;
using cameras::OrbitCamera;

namespace older {

COMPONENT_CODE(FirstPersonCamera)
COMPONENT_CODE(TopViewAngle)

// --- From a seat ---

void FirstPersonCamera::Initialize(Ref<SceneObject> seat) {
    _target = seat;
    _rot = {};
    _isFirstFrame = true;
    GetObject().SetPose(seat->GetPosition(), seat->GetRotation());
}

void FirstPersonCamera::EachLateFrame() {
    if (!_target || !cameraInput) {
        return;
    }
    _rot.x = OrbitCamera::ClampAngle(_rot.x, verticalMinAngle, verticalMaxAngle);
    _rot.y = OrbitCamera::ClampAngle(_rot.y, horizontalMinAngle, horizontalMaxAngle);
    if (cameraInput->ManualCameraRotation) {
        _rot.x -= cameraInput->ViewDelta.y * rotationSensitivity.y;
        _rot.y += cameraInput->ViewDelta.x * rotationSensitivity.x;
        StopRoutine(_reset);
        _reset = StartRoutine(DriftBack());
    }
    Lean();
    Look();
    _isFirstFrame = false;
}

// Each frame with manual input starts this afresh, so the wait counts from the last one. With
// resetTime 2, the factor is 1 - 1/2 a second into the return, and a yaw of 40 has become 20.
Routine FirstPersonCamera::DriftBack() {
    co_await Seconds(resetTime);
    const Vector2 from = _rot;
    for (float time = 0.0f; time < resetTime; time += Time::GetDelta()) {
        _rot = from * (1.0f - time / resetTime);
        co_await NextFrame();
    }
    // The loop ends before its factor is exactly zero, so the rest is removed here.
    _rot = {};
}

void FirstPersonCamera::Lean() {
    Vector3 goal = _target->GetPosition();
    if (useAcceleration && GearChanging) {
        Accelerating = false;
        _lerpTime += Time::GetDelta() / gearChangingTime;
    } else if (useAcceleration && Accelerating) {
        goal = _target->TransformPoint(accelerationPos);
        _lerpTime += Time::GetDelta() / transitionTime;
    }
    _lerpTime = Clamp01(_lerpTime);
    // Counted from the seat, or it would stay behind a fast bus.
    const Vector3 seat = _target->GetPosition();
    const Vector3 lean = _target->InverseTransformPoint(GetObject().GetPosition());
    const Vector3 next = _isFirstFrame ? Vector3::Zero()
                                       : SmoothDamp(lean, _target->InverseTransformVector(goal - seat), _velocity,
                                                    std::max(_lerpTime, 0.01f), Time::GetDelta());
    // A lean of a metre or more counts as lost, and the head goes straight back to the seat.
    GetObject().SetPosition(_target->TransformPoint(next.Length() < 1.0f ? next : Vector3::Zero()));
}

void FirstPersonCamera::Look() {
    const Quaternion axes = followTargetPitchAndYaw ? _target->GetRotation() : Quaternion::Identity();
    const Vector3 wanted = Quaternion::Euler(_rot.x, _rot.y, 0) * Vector3::Forward(); // seen from the seat
    // Smoothed before the seat's axes are applied, so a turning bus carries the gaze along without
    // lag.
    _lookDir = _isFirstFrame ? wanted : SmoothDamp(_lookDir, wanted, _lookDirVel, rotationSmoothing, Time::GetDelta());
    const Vector3 up = useCabinRoll ? _target->GetUp() : Vector3::Up();
    Quaternion rotation = Quaternion::LookRotation(axes * _lookDir.Normalized(), up);
    if (useCabinRoll) {
        // Euler angles may come as 350 for a small tilt the other way; the remainder makes that
        // -10, and an influence of 0.6 gives -6.
        const float roll = rollInfluence * std::remainder(VehicleZRotation, 360.0f);
        _currentRoll = Lerp(_currentRoll, roll, Time::GetDelta() / rollSmoothing);
        rotation = rotation * Quaternion::Euler(0, 0, _currentRoll);
    }
    GetObject().SetRotation(rotation);
}

// --- From above ---

void TopViewAngle::SetCurrentDistance(float distance) {
    _currentDistance = Clamp(distance, minDistance, maxDistance);
    // With the default limits a distance of 12 is 7/15 of the way from 5 to 20, which gives about
    // 56 degrees.
    GetComponent<Camera>()->fieldOfView = Lerp(minFov, maxFov, InverseLerp(minDistance, maxDistance, _currentDistance));
}

void TopViewAngle::EachLateFrame() {
    if (!target || !vehicleController || !cameraInput) {
        return;
    }
    const float seconds = Time::GetDelta();
    const int gear = vehicleController->transmission.GetGear();
    const float lead = gear > 0 ? distanceToMoveMax : gear < 0 ? distanceToMoveMin : 0.0f;
    _distanceToMove = Lerp(_distanceToMove, lead, increaseValue * seconds);
    SceneObject& camera = GetObject();
    const Vector3 goal = target->GetPosition() + Vector3{0, height, 0} + target->GetForward() * _distanceToMove;
    camera.SetPosition(Lerp(camera.GetPosition(), goal, smoothing * seconds));
    // World up is parallel to this gaze and can't fix the roll, so the target's forward serves as
    // up and its nose points up the screen.
    const Quaternion down = Quaternion::LookRotation(-Vector3::Up(), target->GetForward());
    camera.SetRotation(Slerp(camera.GetRotation(), down, Clamp01(smoothing * seconds)));
    if (std::abs(cameraInput->ZoomDelta) > 0.0001f) {
        SetCurrentDistance(_currentDistance - cameraInput->ZoomDelta * zoomSensitivity);
    }
}

} // namespace older
