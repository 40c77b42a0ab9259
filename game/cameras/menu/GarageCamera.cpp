#include "game/cameras/menu/GarageCamera.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"

using namespace engine;
using garage::CustomizablePartType;

namespace cameras {

COMPONENT_CODE(GarageCameraPointData)
COMPONENT_CODE(GarageInteriorCamera)
COMPONENT_CODE(GarageCamera)

// --- Inside ---

Ref<CameraInput> GarageInteriorCamera::GetCameraInput() {
    if (!_cameraInput) {
        _cameraInput = GetComponent<CameraInput>();
    }
    return _cameraInput;
}

void GarageInteriorCamera::WhenStarted() { _targetHorizontalRotation = _targetVerticalRotation = 0.0f; }

void GarageInteriorCamera::Iniialize(Ref<SceneObject> bus) {
    _garageCameraPointDatas = bus->GetComponentsInChildren<GarageCameraPointData>(true);
}

void GarageInteriorCamera::SwitchTarget(CustomizablePartType part) {
    Ref<SceneObject> found;
    for (const Ref<GarageCameraPointData>& point : _garageCameraPointDatas) {
        if (point && point->camPoint && point->customizablePartType == part) {
            found = point->camPoint;
        }
    }
    found ? SetTarget(found) : ReturnToDefaultPosition();
}

void GarageInteriorCamera::SetTarget(Ref<SceneObject> point) {
    StopMoveCamRoutine();
    target = point;
    _glide = StartRoutine(Glide());
}

void GarageInteriorCamera::ReturnToDefaultPosition() {
    SetTarget(startingTransform ? startingTransform : Ref<SceneObject>(&GetObject()));
    _noUpdate = false; // he may look round on the way
    _targetHorizontalRotation = _targetVerticalRotation = 0.0f;
    OnCameraFocused.Raise();
}

void GarageInteriorCamera::StopMoveCamRoutine() {
    StopRoutine(_glide);
    _glide = {};
    _noUpdate = false;
}

Routine GarageInteriorCamera::Glide() {
    _noUpdate = true;
    co_await NextFrame();
    if (!target) {
        _noUpdate = false;
        co_return;
    }
    constexpr float nearEnough = 0.01f; // metres
    constexpr float sameWay = 0.01f;    // degrees
    SceneObject& eye = GetObject();
    const Vector3 place = target->GetPosition();
    const Quaternion rotation = target->GetRotation();
    // On the way back the player may look round himself: then only the camera's place is moved.
    while (Distance(eye.GetPosition(), place) > nearEnough ||
           (_noUpdate && Angle(eye.GetRotation(), rotation) > sameWay)) {
        const float share = Clamp01(Time::GetUnscaledDelta() * moveSpeed);
        eye.SetPosition(Lerp(eye.GetPosition(), place, share));
        if (_noUpdate) {
            eye.SetRotation(Slerp(eye.GetRotation(), rotation, share));
        }
        co_await NextFrame();
    }
    OnCameraFocused.Raise();
}

void GarageInteriorCamera::EachFrame() {
    if (_noUpdate) {
        return;
    }
    const Vector2 way = GetCameraInput()->ViewDelta * rotationSensitivity;
    _targetHorizontalRotation += way.x;
    _targetVerticalRotation = Clamp(_targetVerticalRotation - way.y, minVerticalAngle, maxVerticalAngle);
    const float share = Clamp01(Time::GetUnscaledDelta() * rotationSpeed);
    _limitedHorizontalRotation =
        Lerp(_limitedHorizontalRotation,
             Clamp(_targetHorizontalRotation, -LookingBackLimitAngle, LookingBackLimitAngle), share);
    const Quaternion seat = startingTransform ? startingTransform->GetRotation() : Quaternion::Identity();
    const Quaternion looked = Quaternion::Euler(_targetVerticalRotation, _limitedHorizontalRotation, 0.0f);
    GetObject().SetRotation(Slerp(GetObject().GetRotation(), seat * looked, share));
}

// --- Both ---

void GarageCamera::WhenCreated() {
    garageCamera = garageCamera ? garageCamera : GetComponent<Camera>();
    orbitCamera = orbitCamera ? orbitCamera : GetComponent<OrbitCamera>();
    garageInteriorCamera = garageInteriorCamera ? garageInteriorCamera : GetComponent<GarageInteriorCamera>();
    garageInteriorCamera->OnCameraFocused.Add(this, [this] { OnCameraFocused.Raise(); });
    garageInteriorCamera->SetEnabled(false);
}

void GarageCamera::SetCameraTarget(Ref<SceneObject> target) {
    orbitCamera->target = target ? target : exteriorTarget;
    garageInteriorCamera->SetEnabled(false); // else both would move the camera
    orbitCamera->SetEnabled(true);
}

void GarageCamera::SetOrbitTarget(Ref<SceneObject> cabin) {
    cabinTarget = cabin;
    ChangeCameraToOrbit();
}

void GarageCamera::ChangeCameraToOrbit() {
    garageInteriorCamera->StopMoveCamRoutine(); // or it would go on to what was shown before
    orbitCamera->SetEnabled(false);
    GetObject().SetPose(cabinTarget->GetPosition(), cabinTarget->GetRotation());
    garageInteriorCamera->startingTransform = cabinTarget;
    garageInteriorCamera->SetEnabled(true);
}

void GarageCamera::SwitchCamera(const garage::GarageCustomizationsParameter& part) {
    if (part.customizationAreaType == garage::CustomizationAreaType::Interior ||
        part.customizationAreaType == garage::CustomizationAreaType::Exterior) {
        garageInteriorCamera->SwitchTarget(part.customizablePartType);
    }
}

} // namespace cameras
