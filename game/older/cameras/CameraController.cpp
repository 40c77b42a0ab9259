/*
 * Drives one camera round a bus by handing it to one behaviour at a time. Init finds the parts and
 * sorts the bus's angles into a usual and a special cycle; it must run before an angle can be
 * chosen. Each choice then goes through SetCurrentCameraAngle, which tells listeners, lets go of
 * whatever moved the camera, and either cuts to the new angle or glides there first. Prepare
 * finally sets the lens and switches on the orbit, top or seat camera, or the following that is
 * done here each late frame.
 */
#include "game/older/cameras/CameraController.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/VehicleCameraLODController.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using cameras::CameraAngleEnum;
using cameras::CameraInput;
using cameras::OrbitCamera;

namespace older {

COMPONENT_CODE(CameraShake)
COMPONENT_CODE(CameraController)

using enum CameraAngleEnum;

// --- Shake ---

void CameraShake::TriggerShake(float duration, float magnitude) {
    // An older shake would go on writing the same offset and turn, so it is stopped first.
    StopRoutine(_shake);
    _shake = StartRoutine(Shake(duration, magnitude));
}

Routine CameraShake::Shake(float duration, float magnitude) {
    // Strength grows with the magnitude up to a cap. With the defaults a magnitude of 2 gives 0.1
    // aside, cut to 0.08, then 0.24 ahead and 5 degrees, so harder hits shake no more than that.
    const float aside = Clamp(_strength * magnitude, 0.0f, _maxOffset);
    const float ahead = Clamp(_forwardStrength * magnitude, 0.0f, 3.0f * _maxOffset);
    const float turn = Clamp(_rotationStrength * magnitude, 0.0f, _maxRotation);
    // The products below can pass the cap even though turn is within it: 16 * 0.08 * 5 is 6.4
    // degrees, where 5 are allowed.
    const auto limit = [this](float degrees) { return Clamp(degrees, -_maxRotation, _maxRotation); };
    const float direction = Random::Shared().Range(0.0f, 2.0f * pi);
    const float wave = 2.0f * pi * _frequency;
    for (float time = 0.0f; time < duration; time += Time::GetDelta()) {
        // Time counts as a share of the duration, so short and long shakes fade alike, with the
        // default speed to exp(-5), under one percent.
        const float decay = std::exp(-_decaySpeed * time / duration);
        // The three axes swing at different rates, so the camera doesn't just go to and fro along
        // one line.
        _offset = Vector3{aside * std::cos(direction) * std::sin(wave * time),
                          aside * std::sin(direction) * std::sin(1.15f * wave * time),
                          ahead * std::sin(0.75f * wave * time)} *
                  decay;
        _turn = Quaternion::Euler(limit(-8.0f * _offset.z * turn), limit(12.0f * _offset.x * turn),
                                  limit(-16.0f * _offset.x * turn));
        co_await NextFrame();
    }
    // The fade never quite reaches zero, and whoever adds these values would keep the remainder.
    _offset = {};
    _turn = {};
}

// --- The bus ---

void CameraController::Init(Ref<SceneObject> bus) {
    if (!bus) {
        Log::Error("[CameraController/Init]:Cannot set player transform to null!");
        return;
    }
    _camera = GetObject().GetComponentInChildren<Camera>(true);
    SceneObject& eye = _camera->GetObject();
    // Parts that are already on the camera are used again, so another Init doesn't stack up a
    // second set.
    _orbitCamera = &eye.GetOrAddComponent<OrbitCamera>();
    _orbitCamera->minDistance = 10.0f; // a bus is longer than what it circles elsewhere
    _orbitCamera->maxDistance = 25.0f;
    _orbitCamera->SetDistance(16.0f);
    _firstPersonCamera = &eye.GetOrAddComponent<FirstPersonCamera>();
    _topViewAngle = &eye.GetOrAddComponent<TopViewAngle>();
    _cameraShake = &eye.GetOrAddComponent<CameraShake>();
    _firstPersonCamera->cameraInput = _topViewAngle->cameraInput = eye.GetComponent<CameraInput>();
    _playerTransform = bus;
    _vehicleController = bus->GetComponent<VehicleController>();
    const auto manager = bus->GetComponent<vehicle::PlayerVehicleManager>();
    _cameraAngles = bus->GetComponentInChildren<vehicle::CameraAngles>(true);
    _vehicleCameraLODController = manager ? manager->cameraLODController : nullptr;
    if (const auto collisions = bus->GetComponent<vehicle::VehicleCollisionHandler>()) {
        collisions->OnCollisionEnterHandler.Add(this, &CameraController::OnCollision);
    }
    _cameraAngleEnums.clear();
    _specialCamAngles.clear();
    // IntermediateStopCam goes into neither cycle: it is held by a flag of its own and not reached
    // by stepping.
    for (const auto& reference : _cameraAngles->GetCameraAngleReferences()) {
        if (!reference->isSpecialCamAngle) {
            _cameraAngleEnums.push_back(reference->cameraAngleEnum);
        } else if (reference->cameraAngleEnum != IntermediateStopCam) {
            _specialCamAngles.push_back(reference->cameraAngleEnum);
        }
    }
    if (_cameraAngleEnums.empty()) {
        _cameraAngleEnums = {Orbit}; // that needs no anchor
    }
    // Comes last, because it needs the bus, the anchors, the behaviours and the filled cycles.
    SetCurrentCameraAngle(_cameraAngleEnums.front());
}

void CameraController::WhenEnabled() {
    // WhenDisabled has switched everything off, so the angle is chosen anew to start its behaviour
    // again. Before Init there is no bus and nothing to restore.
    if (_playerTransform) { // back from a shot of somebody else
        SetCurrentCameraAngle(_currentCameraAngle);
    }
}

void CameraController::WhenDisabled() { LetGo(); }

// Nothing moves the camera any more.
void CameraController::LetGo() {
    _isFollowing = false;
    StopRoutine(_glide);
    for (const Ref<Component>& behaviour :
         {Ref<Component>(_orbitCamera), Ref<Component>(_firstPersonCamera), Ref<Component>(_topViewAngle)}) {
        // These are still empty if the component is disabled before Init.
        if (behaviour) {
            behaviour->SetEnabled(false);
        }
    }
}

void CameraController::OnCollision(const Contact& contact) {
    const bool isVehicle = contact.otherObject->GetLayer() == static_cast<int>(foundation::Layer::AIVehicle);
    // Follow is the one angle that adds the shake to the camera's pose, so a hit isn't passed on
    // in the others.
    if (isVehicle && _currentCameraAngle == CameraAngleEnum::Follow) {
        const float speed = contact.relativeVelocity.Length();
        _cameraShake->TriggerShake(contact.impulse.Length() >= speed ? 0.45f : 0.2f, speed);
    }
}

// --- Angles ---

Ref<SceneObject> CameraController::TryGetCameraTarget(CameraAngleEnum angle) const {
    Ref<SceneObject> anchor;
    const bool doesWithBus = angle == Orbit || angle == CameraAngleEnum::Follow || angle == TopOfTheTruck;
    // An anchor of the bus wins. Without one, three angles make do with the bus itself and the
    // others give null, which SetCurrentCameraAngle takes as an angle that can't be shown.
    return _cameraAngles && _cameraAngles->TryGetCameraTarget(angle, anchor) ? anchor
           : doesWithBus                                                     ? _playerTransform
                                                                             : nullptr;
}

void CameraController::SetNextCameraAngle() {
    // While the stop camera is held, a step to the next angle only chooses it again.
    if (_isIntermediateCam) {
        SetCurrentCameraAngle(IntermediateStopCam);
        return;
    }
    const std::vector<CameraAngleEnum>& cycle = GetCycle();
    if (!cycle.empty()) {
        // Wraps round: in a cycle of three, 2 leads to 0. An index of -1, for an angle outside the
        // cycle, leads to 0 as well.
        _index = (_index + 1) % static_cast<int>(cycle.size());
        SetCurrentCameraAngle(cycle[static_cast<std::size_t>(_index)]);
    }
}

void CameraController::SwitchTo(CameraAngleEnum angle) {
    // Choosing the shown angle again would raise the event and restart its behaviour for nothing.
    if (_currentCameraAngle != angle) {
        SetCurrentCameraAngle(angle);
    }
}

void CameraController::EnableSpecialCam() {
    // Set before switching, because GetCycle picks the list by this flag and the index must be
    // looked up in the special one.
    _canTriggerSpecialCam = true;
    SwitchTo(PassengerDoorCam);
}

void CameraController::DisableSpecialCam() {
    _canTriggerSpecialCam = false;
    SwitchTo(CameraAngleEnum::Follow);
}

void CameraController::EnableIntermediateCam() {
    _isIntermediateCam = true;
    SwitchTo(IntermediateStopCam);
}

void CameraController::DisableIntermediateCam() {
    _isIntermediateCam = false;
    SwitchTo(CameraAngleEnum::Follow);
}

void CameraController::SetCurrentCameraAngle(CameraAngleEnum angle) {
    if (!_playerTransform) {
        Log::Warning("[CameraController/CurrentCameraAngle]:Player Transform is null");
        return;
    }
    // Stored before the event, so a listener that asks for the current angle gets the new one.
    _currentCameraAngle = angle;
    _onCameraChanged.Raise(angle);
    const std::vector<CameraAngleEnum>& cycle = GetCycle();
    const auto place = std::ranges::find(cycle, angle);
    _index = angle == IntermediateStopCam ? 0 : place == cycle.end() ? -1 : static_cast<int>(place - cycle.begin());
    // Must come before the new angle starts, or the old behaviour or a running glide would move
    // the camera as well.
    LetGo();
    if (!TryGetCameraTarget(angle)) {
        Log::Error(Format("[CameraController/CurrentCameraAngle_set]:{0} error", angle));
        return;
    }
    const bool isCut = angle == Cabin || angle == DriverSeatView || angle == IntermediateStopCam || angle == Orbit ||
                       angle == CameraAngleEnum::Follow;
    if (isCut) {
        Prepare(angle);
    } else {
        // Kept in _glide so that LetGo can stop it on the way; Prepare then isn't reached for an
        // angle that was given up.
        _glide = StartRoutine(Change(angle));
    }
}

// A place on the bus moves with it, and is caught up with.
Routine CameraController::GlideTo(Ref<SceneObject> place, float duration) {
    SceneObject& eye = _camera->GetObject();
    const Vector3 from = eye.GetPosition();
    const Quaternion look = eye.GetRotation();
    // Start and look are fixed while the place is read anew each frame, so the glide ends at where
    // it is by then. It also ends early if the place is gone.
    for (float time = 0.0f; time < duration && place; time += Time::GetDelta()) {
        eye.SetPose(Lerp(from, place->GetPosition(), time / duration),
                    Slerp(look, place->GetRotation(), time / duration));
        co_await NextFrame();
    }
}

Routine CameraController::Change(CameraAngleEnum angle) {
    // Prepare has to wait for the glide, since a behaviour switched on earlier would take the
    // camera over midway.
    co_await GlideTo(TryGetCameraTarget(angle), 1.0f);
    Prepare(angle);
}

void CameraController::RestStopCameraSweep(Ref<SceneObject> place) {
    if (!place) {
        Log::Error("Assign Rest Stop Camera Transform");
        return;
    }
    // The current angle stays stored and no event is raised, so enabling the component again goes
    // back to the angle from before the sweep.
    LetGo();
    _glide = StartRoutine(GlideTo(place, 2.0f));
}

void CameraController::Prepare(CameraAngleEnum angle) {
    constexpr float outside = 40.0f; // degrees
    const bool isOutside = angle == Orbit || angle == CameraAngleEnum::Follow;
    // For Follow this is just a start, as Follow sets the lens again each late frame.
    _camera->fieldOfView = isOutside ? outside : _fov;
    // Seats need a nearer clip plane, or parts of the cabin close to the eye would be cut away.
    _camera->nearClip = isOutside ? 0.3f : 0.1f;
    if (angle == Orbit) {
        _orbitCamera->target = TryGetCameraTarget(angle);
        _orbitCamera->SetEnabled(true);
    } else if (angle == TopOfTheTruck) {
        _topViewAngle->target = _playerTransform;
        _topViewAngle->vehicleController = _vehicleController;
        _topViewAngle->SetEnabled(true);
    } else if (angle == CameraAngleEnum::Follow) {
        _isFollowing = true;
    } else {
        SitDown(angle);
    }
    // Told once the view is in place; for an angle that is glided to, that is about a second after
    // the listeners heard of it.
    if (_vehicleCameraLODController) {
        _vehicleCameraLODController->OnCameraChanged(angle);
    }
}

void CameraController::SitDown(CameraAngleEnum angle) {
    const bool isDriving = angle == Cabin;
    const bool isNarrow = angle == InteriorCamView || angle == DriverSeatView;
    FirstPersonCamera& seat = *_firstPersonCamera;
    seat.useAcceleration = isDriving;
    seat.useCabinRoll = isDriving || angle == PassengerView;
    seat.verticalMaxAngle = isNarrow ? 20.0f : 80.0f;
    seat.verticalMinAngle = isNarrow ? -5.0f : -40.0f;
    seat.horizontalMaxAngle = isNarrow ? 25.0f : 60.0f;
    seat.horizontalMinAngle = -seat.horizontalMaxAngle;
    // Enabling must come first: it clears the seat in the camera's WhenEnabled, so after the other
    // order the camera would have none and stand still.
    seat.SetEnabled(true);
    seat.Initialize(TryGetCameraTarget(angle));
}

// --- Each frame ---

void CameraController::EachFrame() {
    if (_vehicleController && _firstPersonCamera) {
        // Written in the frame's ordinary pass, so the seat camera finds fresh values in its late
        // one.
        _firstPersonCamera->Accelerating = _vehicleController->input.GetThrottle() > 0.1f;
        _firstPersonCamera->GearChanging = _vehicleController->transmission.IsShifting();
        _firstPersonCamera->VehicleZRotation = _playerTransform->GetEulerAngles().z;
    }
}

void CameraController::EachLateFrame() {
    if (_isFollowing) {
        Follow();
    }
}

// Wider when the bus is fast.
void CameraController::Follow() {
    SceneObject& eye = _camera->GetObject();
    // Only the yaw is taken, so slopes and the sway of the bus don't swing the camera.
    const Quaternion heading = Quaternion::Euler(0, _playerTransform->GetEulerAngles().y, 0);
    const Vector3 middle = _playerTransform->GetPosition() + Vector3{0, 2.4f, 0};
    // That is 2.4 + 3.6 = 6 metres above the bus's origin and 15 behind it.
    const Vector3 goal = middle + heading * Vector3{0, 3.6f, -15.0f};
    const Vector3 next = SmoothDamp(eye.GetPosition(), goal, _followVelocity, 0.12f, Time::GetDelta());
    // If it is still 12 metres or more away after smoothing, as it may be after a far-off angle,
    // it jumps instead of flying there.
    eye.SetPosition(Distance(next, goal) < 12.0f ? next : goal);
    eye.LookAt(middle);
    // Added after LookAt, which would otherwise wipe out the turn.
    eye.SetPose(eye.TransformPoint(_cameraShake->GetOffset()), eye.GetRotation() * _cameraShake->GetTurn());
    const float speed = _vehicleController ? _vehicleController->GetSpeed() * 3.6f : 0.0f;
    // The factor 3.6 makes km/h of m/s. At 70 km/h the share is (70 - 20) / 100, so the lens is at
    // 46.5 degrees.
    _camera->fieldOfView = Lerp(43.0f, 50.0f, InverseLerp(20.0f, 120.0f, speed));
}

} // namespace older
