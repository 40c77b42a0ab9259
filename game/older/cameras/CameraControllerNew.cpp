/*
 * Moves one camera by a list of presets, each of which leads to one of three ways: fixed to a
 * seat, trailing behind the vehicle by itself, or placed round it and turned by the player.
 * Initialize must come first, as it measures the vehicle and picks the first preset. Physics steps
 * record how the speed changes, and the late frame uses that with the look angles, the shake and a
 * check for walls to set the final pose.
 */
#include "game/older/cameras/CameraControllerNew.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using cameras::CameraInput;

namespace older {

COMPONENT_CODE(CameraControllerNew)

Vector3 CameraPreset::GetPlace(float vehicleLength) const {
    // The length chooses a point between the two places: with sizes from 5 to 15, a vehicle of 10
    // gets the one halfway.
    return Lerp(MinCameraLocalPosition, MaxCameraLocalPosition,
                InverseLerp(MinTargetVehicleSize, MaxTargetVehicleSize, vehicleLength));
}

void CameraControllerNew::WhenEnabled() {
    GetComponent<CameraInput>()->OnChangeViewAction.Add(this, &CameraControllerNew::SetNextCamera);
}

void CameraControllerNew::WhenDisabled() {
    GetComponent<CameraInput>()->OnChangeViewAction.Remove(this, &CameraControllerNew::SetNextCamera);
}

void CameraControllerNew::Initialize(Ref<VehicleController> vehicle) {
    _vehicleController = vehicle;
    _cameraAngle = vehicle->GetObject().GetComponentInChildren<vehicle::CameraAngles>(true);
    // The box starts inside out, so the first collider replaces both corners. With no collider it
    // stays so, which hasHull tests below.
    Vector3 least{infinity, infinity, infinity}, most = -least;
    for (const Ref<BoxCollider>& box : vehicle->GetObject().GetComponents<BoxCollider>()) {
        least = Min(least, box->GetCenter() - box->GetSize() * 0.5f);
        most = Max(most, box->GetCenter() + box->GetSize() * 0.5f);
    }
    const bool hasHull = least.x <= most.x;
    _middle = hasHull ? (least + most) * 0.5f : Vector3{0, 1.5f, 0};
    _vehicleLength = hasHull ? most.z - least.z : 10.0f;
    _heading = vehicle->GetObject().GetRotation();
    targetForward = vehicle->GetObject().GetForward();
    // Starts on the last preset, so that SetNextCamera wraps round to the first: with three, (2 +
    // 1) % 3 is 0.
    ActivePresetIndex = CameraPresets.size() - 1;
    SetNextCamera();
    // Set at once, after the preset is known; otherwise the camera would drift in from an old
    // place.
    LocalCameraPos = GetActivePreset().GetPlace(_vehicleLength);
}

// Those from a seat that the vehicle hasn't got are left out.
void CameraControllerNew::SetNextCamera() {
    // One round at most, so the search ends even if no preset fits.
    for (std::size_t tries = 0; tries < CameraPresets.size(); ++tries) {
        ActivePresetIndex = (ActivePresetIndex + 1) % CameraPresets.size();
        const CameraPreset& preset = GetActivePreset();
        // Emptied for each try, because EachLateFrame takes a filled point as the sign of a seat
        // view; the lookup below fills it again.
        firstPersonPoint = nullptr;
        if (!preset.IsFirstPerson ||
            (_cameraAngle && _cameraAngle->TryGetCameraTarget(preset.cameraAngle, firstPersonPoint))) {
            break;
        }
    }
    _look = _targetLook = {};
    OnCameraChanged.Raise(GetActivePreset().cameraAngle);
}

void CameraControllerNew::EachPhysicsStep() {
    if (_vehicleController) {
        const float speed = _vehicleController->GetSpeed();
        // The change is per physics step and not per second; it is positive while speed is gained
        // and negative while braking.
        CarSpeedDelta = Lerp(CarSpeedDelta, speed - PrevCarSpeed, GetActivePreset().GForceLerp);
        PrevCarSpeed = speed;
    }
}

// In reverse, but not from a seat on the right.
bool CameraControllerNew::LooksBack() const {
    const bool isOnRight = firstPersonPoint &&
                           _vehicleController->GetObject().InverseTransformPoint(firstPersonPoint->GetPosition()).x > 0;
    return _vehicleController->transmission.GetGear() < 0 && !isOnRight;
}

void CameraControllerNew::LookRound() {
    const CameraPreset& preset = GetActivePreset();
    const CameraInput& input = *GetComponent<CameraInput>();
    const bool isMoving = _vehicleController->GetSpeed() > 1.0f;
    if (input.ManualCameraRotation) {
        _targetLook.y += input.ViewDelta.x;
        _targetLook.x = Clamp(_targetLook.x - input.ViewDelta.y, preset.MinVerticalAngle, preset.MaxVerticalAngle);
        // Each manual turn restarts the wait before the view goes back.
        TimerAfterMouseMove = DellayAfterMouseMove;
    } else if (TimerAfterMouseMove > 0.0f) {
        // The wait runs only above a speed of 1, so at a standstill the player's view stays where
        // it was put.
        TimerAfterMouseMove -= isMoving ? Time::GetDelta() : 0.0f;
    } else {
        _targetLook = {0.0f, LooksBack() ? 180.0f : 0.0f};
    }
    if (preset.IsFirstPerson) {
        // A seat can't turn all the way: with a limit of 120, the 180 wanted in reverse becomes
        // 120. Outside views keep the full yaw.
        _targetLook.y = Clamp(_targetLook.y, -preset.LookingBackLimitAngle, preset.LookingBackLimitAngle);
    }
    _look = Lerp(_look, _targetLook, preset.SetRotationSpeed * Time::GetDelta());
}

// By itself, and round to the vehicle's nose while that backs.
void CameraControllerNew::Trail() {
    const CameraPreset& preset = GetActivePreset();
    const SceneObject& vehicle = _vehicleController->GetObject();
    const float seconds = Time::GetDelta();
    _look = Lerp(_look, {0.0f, LooksBack() ? 180.0f : 0.0f}, preset.SetRotationSpeed * seconds);
    targetForward =
        SmoothDamp(targetForward, vehicle.GetForward(), targetForwardVelocity, preset.smoothing, seconds).Normalized();
    // The turn itself is the blend: at a yaw of 90 the distance and height are halfway between the
    // forward and reverse values.
    const float reverse = _look.y / 180.0f;
    const float distance = Lerp(preset.forwardDistance, preset.reverseDistance, reverse);
    const float height = Lerp(preset.forwardHeight, preset.reverseHeight, reverse);
    // At 180 this points to the tail, so going back along it puts the camera before the nose,
    // looking at the vehicle.
    const Vector3 ahead = Quaternion::Euler(0, _look.y, 0) * targetForward;
    SceneObject& eye = GetObject();
    eye.SetPosition(vehicle.GetPosition() - ahead * distance + Vector3{0, height, 0});
    // Before LookAt, since it may move the camera and the aim depends on where that ends up.
    FindPlace();
    eye.LookAt(vehicle.GetPosition() + Vector3{0, preset.targetUpOffset, 0} + ahead * preset.targetForwardOffset);
    // While the vehicle turns, the smoothed direction lags behind, and the camera rolls in
    // proportion: a lag of 10 degrees with a strength of 0.2 rolls it by -2.
    const float lag = SignedAngle(vehicle.GetForward(), targetForward, Vector3::Up());
    eye.SetRotation(eye.GetRotation() * Quaternion::Euler(0, 0, -lag * preset.angleFollowStrength));
}

// Before a wall, if there is one. False when it had to come nearer.
bool CameraControllerNew::FindPlace() {
    SceneObject& eye = GetObject();
    const SceneObject& vehicle = _vehicleController->GetObject();
    const Vector3 middle = vehicle.TransformPoint(_middle);
    const Vector3 way = eye.GetPosition() - middle;
    const float reach = way.Length();
    Hit hit;
    // The ray starts inside the vehicle, so the vehicle's own body must be left out.
    const QueryFilter filter{.layers = ObstacleMask, .ignored = vehicle.GetComponent<Body>()};
    // Hits that have a body don't count as walls, so the camera isn't pulled in by them. Below
    // half a metre there is no room worth checking, and no sound direction for the ray.
    if (!GetActivePreset().CheckObstacles || reach < 0.5f ||
        !Physics::Raycast({middle, way.Normalized()}, reach, hit, filter) || hit.body) {
        return true;
    }
    // A wall 6 metres off with a gap of 0.5 puts the camera at 5.5. The zero keeps it from passing
    // to the far side of the middle.
    eye.SetPosition(middle + way.Normalized() * std::max(hit.distance - DistanceToObstacle, 0.0f));
    return false;
}

Vector3 CameraControllerNew::Shake() {
    const CameraPreset& preset = GetActivePreset();
    const float strength = preset.EnableShake ? InverseLerp(preset.MinSpeedForStartShake, preset.MaxSpeedForMaxShake,
                                                            _vehicleController->GetSpeed())
                                              : 0.0f;
    if (strength == 0.0f) {
        // Without shake the goal is the centre. Otherwise a new random goal is drawn only once the
        // last has been reached, which MoveTowards hits exactly, so the comparison holds.
        TargetShakeCameraPos = {};
    } else if (CurrentShakeCameraPos == TargetShakeCameraPos) {
        Random& random = Random::Shared();
        TargetShakeCameraPos = Vector3{random.Range(-1.0f, 1.0f) * preset.ShakeCameraRadius.x,
                                       random.Range(-1.0f, 1.0f) * preset.ShakeCameraRadius.y, 0} *
                               strength;
    }
    // The step scales with strength, which at zero would leave the camera stuck off centre; a step
    // of 1 brings it home instead.
    const float step = strength == 0.0f ? 1.0f : strength * preset.ShakeSpeed * Time::GetDelta();
    CurrentShakeCameraPos = MoveTowards(CurrentShakeCameraPos, TargetShakeCameraPos, step);
    return CurrentShakeCameraPos;
}

void CameraControllerNew::EachLateFrame() {
    if (!_vehicleController) {
        return;
    }
    const CameraPreset& preset = GetActivePreset();
    const SceneObject& vehicle = _vehicleController->GetObject();
    const float seconds = Time::GetDelta();
    if (preset.EnableRotation) {
        LookRound();
    }
    SceneObject& eye = GetObject();
    if (firstPersonPoint) {
        // The head moves aside in proportion to the turn: the full offset at the limit, half of it
        // at half the limit, and the other way for a negative yaw.
        const float aside = preset.LookingBackXOffset * _look.y / preset.LookingBackLimitAngle;
        eye.SetPose(firstPersonPoint->TransformPoint({aside, 0, 0}),
                    firstPersonPoint->GetRotation() * Quaternion::Euler(_look.x, _look.y, 0));
        return;
    }
    if (!preset.EnableRotation) {
        Trail();
        return;
    }
    // With OnlyYRotation the camera ignores the vehicle's pitch and roll.
    const Quaternion heading =
        preset.OnlyYRotation ? Quaternion::Euler(0, vehicle.GetEulerAngles().y, 0) : vehicle.GetRotation();
    _heading = Slerp(_heading, heading, Clamp01(preset.SetRotationSpeed * seconds));
    LocalCameraPos = Lerp(LocalCameraPos, preset.GetPlace(_vehicleLength), ChangeCameraSpeed * seconds);
    Vector3 place = LocalCameraPos + Shake();
    if (preset.EnableGForceOffset) {
        // With positive multipliers, gaining speed moves the place back and braking, where the
        // change is negative, moves it forward.
        place.z -=
            CarSpeedDelta * (CarSpeedDelta > 0.0f ? preset.AccelerationGForceMultiplier : preset.BrakeGForceMultiplier);
    }
    // The point looked at runs ahead with speed: by half the multiplier at 50, and by no more than
    // all of it from 100 on.
    const float lead = preset.VelocityMultiplier * std::min(_vehicleController->GetSpeed() / 100.0f, 1.0f);
    const Vector3 middle = vehicle.TransformPoint(_middle) + vehicle.GetForward() * lead;
    // The look is applied within the heading, so the player's turn carries the camera round the
    // middle, and the smoothed heading then carries both along with the vehicle.
    eye.SetPosition(middle + _heading * (Quaternion::Euler(_look.x, _look.y, 0) * place));
    FindPlace();
    eye.LookAt(middle);
}

} // namespace older
