/*
 * Translates between the older camera angles and the director's views. Calls in older words go
 * through ToSim to the director; its OnViewChanged comes back through HandleViewChanged, which
 * passes the angle to the bus's CameraAngles, its detail culling and the listeners. Init has to
 * bind a bus first, or the culling and the release of forgotten stop cameras have nothing to work
 * on. A stop camera keeps the view before it in _returnView, and its Disable call, or
 * ManagedUpdate once the bus drives off, goes back to it.
 */
#include "game/cameras/SimCameraLegacyBridge.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/VehicleCameraLODController.h"

using namespace engine;
using foundation::GameDebug;

namespace cameras {

COMPONENT_CODE(SimCameraLegacyBridge)

static constexpr const char* chosenViewSetting = "driving_view";

// --- Words ---

SimViewId SimCameraLegacyBridge::ToSim(CameraAngleEnum angle) {
    // Several angles share a view, so the way there and back can change the word: GarageCabin
    // becomes Interior, which ToLegacy gives back as Cabin. Follow, like whatever else has no
    // case, lands on Chase.
    switch (angle) {
    case CameraAngleEnum::Cabin:
    case CameraAngleEnum::GarageCabin:
        return SimViewId::Interior;
    case CameraAngleEnum::Orbit:
    case CameraAngleEnum::ScreenShotAngle:
        return SimViewId::Orbit;
    case CameraAngleEnum::TopOfTheTruck:
        return SimViewId::TopDown;
    case CameraAngleEnum::FirstPerson:
        return SimViewId::Bumper;
    case CameraAngleEnum::PassengerView:
        return SimViewId::Passenger;
    case CameraAngleEnum::InteriorCamView:
        return SimViewId::InteriorCam;
    case CameraAngleEnum::PassengerDoorCam:
        return SimViewId::PassengerDoor;
    case CameraAngleEnum::RestStopViewCam:
        return SimViewId::RestStopView;
    case CameraAngleEnum::DriverSeatView:
        return SimViewId::DriverSeat;
    case CameraAngleEnum::IntermediateStopCam:
        return SimViewId::IntermediateStop;
    default:
        return SimViewId::Chase;
    }
}

// Views without a case of their own, Chase and Cinematic among them, are told to the older code as
// Follow.
CameraAngleEnum SimCameraLegacyBridge::ToLegacy(SimViewId view) {
    switch (view) {
    case SimViewId::Orbit:
        return CameraAngleEnum::Orbit;
    case SimViewId::Interior:
        return CameraAngleEnum::Cabin;
    case SimViewId::Bumper:
        return CameraAngleEnum::FirstPerson;
    case SimViewId::TopDown:
        return CameraAngleEnum::TopOfTheTruck;
    case SimViewId::Passenger:
        return CameraAngleEnum::PassengerView;
    case SimViewId::InteriorCam:
        return CameraAngleEnum::InteriorCamView;
    case SimViewId::PassengerDoor:
        return CameraAngleEnum::PassengerDoorCam;
    case SimViewId::RestStopView:
        return CameraAngleEnum::RestStopViewCam;
    case SimViewId::DriverSeat:
        return CameraAngleEnum::DriverSeatView;
    case SimViewId::IntermediateStop:
        return CameraAngleEnum::IntermediateStopCam;
    default:
        return CameraAngleEnum::Follow;
    }
}

// Such a view isn't stored as the player's choice, isn't remembered as the one to return to, and
// is the only kind that RestoreReturnView leaves.
bool SimCameraLegacyBridge::IsGameplayCamera(SimViewId view) {
    return view == SimViewId::PassengerDoor || view == SimViewId::RestStopView || view == SimViewId::DriverSeat ||
           view == SimViewId::IntermediateStop;
}

// --- Life ---

void SimCameraLegacyBridge::WhenCreated() {
    if (!_director) {
        _director = GetComponentInChildren<SimCameraDirector>(true);
    }
    if (!_rig) {
        _rig = GetComponentInChildren<SimCameraRig>(true);
    }
    // Without both parts the bridge switches itself off before it subscribes; the per-frame code
    // relies on that and uses _director unchecked.
    if (!_director || !_rig) {
        GameDebug::LogError("[SimCameraLegacyBridge] No director or rig — the camera will not work.");
        SetEnabled(false);
        return;
    }
    _director->OnViewChanged.Add(this, &SimCameraLegacyBridge::HandleViewChanged);
}

void SimCameraLegacyBridge::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }
void SimCameraLegacyBridge::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void SimCameraLegacyBridge::WhenDestroyed() {
    if (_director) {
        _director->OnViewChanged.Remove(this, &SimCameraLegacyBridge::HandleViewChanged);
    }
}

void SimCameraLegacyBridge::Init(Ref<SceneObject> bus) {
    if (!bus) {
        GameDebug::LogError("[SimCameraLegacyBridge] Init called with no bus.");
        return;
    }
    const Ref<SimCameraTarget> target = bus->GetComponent<SimCameraTarget>();
    if (!target) {
        GameDebug::LogError("[SimCameraLegacyBridge] The bus '" + bus->GetName() +
                            "' has no SimCameraTarget. Add one to its template.");
        return;
    }
    // Written after the checks, so a failed Init leaves the bus bound before in place.
    _target = target;
    if (const Ref<vehicle::PlayerVehicleManager> manager = bus->GetComponent<vehicle::PlayerVehicleManager>()) {
        _lod = manager->cameraLODController;
        _angles = manager->cameraAngles;
    }
    if (_director) {
        _director->Bind(_target);
    }
}

void SimCameraLegacyBridge::SetPlayerTransform(Ref<SceneObject> bus) {
    if (bus) {
        Init(bus);
    }
}

Ref<Camera> SimCameraLegacyBridge::GetCamera() const { return _rig ? _rig->GetCamera() : Ref<Camera>(); }
Ref<CameraBrain> SimCameraLegacyBridge::GetBrain() const { return _rig ? _rig->GetBrain() : Ref<CameraBrain>(); }

// --- Angles ---

CameraAngleEnum SimCameraLegacyBridge::GetCurrentCameraAngle() const {
    return _director ? ToLegacy(_director->GetCurrentView()) : CameraAngleEnum::Follow;
}

void SimCameraLegacyBridge::SetCurrentCameraAngle(CameraAngleEnum angle) {
    if (_director) {
        _director->SetView(ToSim(angle));
    }
}

void SimCameraLegacyBridge::SwitchCam(CameraAngleEnum angle) {
    // Compares views, not angles, so asking for GarageCabin while Cabin shows does nothing.
    // SetCurrentCameraAngle has no such test and sets the view again.
    if (_director && ToSim(angle) != _director->GetCurrentView()) {
        _director->SetView(ToSim(angle));
    }
}

void SimCameraLegacyBridge::SetNextCameraAngle() {
    if (!_director) {
        return;
    }
    // Read before the step below: afterwards the view is no longer Cinematic, and the one that
    // follows it would be stored as if the player had chosen it.
    const bool isFilmed = _director->GetCurrentView() == SimViewId::Cinematic; // the button only ends that
    if (_intermediateLocked) {
        _director->SetView(SimViewId::IntermediateStop); // the button can't leave it
    } else {
        _director->NextView();
    }
    const SimViewId view = _director->GetCurrentView();
    // Stop views stay out of the setting, so GetChosenAngle can't bring one back on the open road.
    // With the lock on, the view is IntermediateStop and nothing is stored.
    if (!isFilmed && !IsGameplayCamera(view)) {
        StoredSettings::SetText(chosenViewSetting, ToText(view));
    }
    OnNextAsked.Raise();
}

CameraAngleEnum SimCameraLegacyBridge::GetChosenAngle() {
    // Text that names no view gives no value and falls back to Chase. This needs no bridge or
    // director, as it reads the setting alone.
    const auto chosen = FromText<SimViewId>(StoredSettings::GetText(chosenViewSetting));
    return ToLegacy(TurnToRoad(chosen.value_or(SimViewId::Chase)));
}

void SimCameraLegacyBridge::ResetToCurrentCameraAngle() {
    if (_director) {
        _director->Rebind();
        ApplyDetailCulling(ToLegacy(_director->GetCurrentVisibilityView()));
    }
}

void SimCameraLegacyBridge::ToggleCameraFollow(bool status) {
    if (_director) {
        _director->Suspend(!status);
    }
}

void SimCameraLegacyBridge::HandleViewChanged(SimViewId view) {
    const CameraAngleEnum angle = ToLegacy(view);
    // Set before the listeners are told, so one that asks CameraAngles in its handler reads the
    // new angle.
    if (_angles) {
        _angles->SetAngle(angle);
    }
    ApplyDetailCulling(angle);
    _onCameraChanged.Raise(angle);
}

void SimCameraLegacyBridge::ApplyDetailCulling(CameraAngleEnum angle) {
    if (_lod) {
        _lod->OnCameraChanged(angle);
    }
}

// --- Stop cameras ---

void SimCameraLegacyBridge::RememberReturnView() {
    // The first view wins: from Interior, EnableSpecialCam and then EnableIntermediateCam still
    // leave Interior here. It has to run before the switch, as a stop view is refused.
    if (_director && !_returnView && !IsGameplayCamera(_director->GetCurrentView())) {
        _returnView = _director->GetCurrentView();
    }
}

void SimCameraLegacyBridge::RestoreReturnView() {
    // Nothing remembered means Chase. The memory is cleared even when the player has moved on, or
    // the next stop would return to an old view.
    const SimViewId view = _returnView.value_or(SimViewId::Chase);
    _returnView.reset();
    if (_director && IsGameplayCamera(_director->GetCurrentView())) { // else the player has chosen another one
        // Goes through the older words, so a remembered Cinematic comes back as Chase.
        SwitchCam(ToLegacy(view));
    }
}

void SimCameraLegacyBridge::SetSpecialCamState(SimCycleSet set) {
    if (_director) {
        _director->SetCycleSet(set);
    }
}

void SimCameraLegacyBridge::EnableSpecialCam() {
    RememberReturnView();
    SetSpecialCamState(SimCycleSet::Special);
    SwitchCam(CameraAngleEnum::PassengerDoorCam);
}

void SimCameraLegacyBridge::DisableSpecialCam() {
    SetSpecialCamState(SimCycleSet::Normal);
    RestoreReturnView();
}

void SimCameraLegacyBridge::EnableIntermediateCam() {
    RememberReturnView();
    _intermediateLocked = true;
    SwitchCam(CameraAngleEnum::IntermediateStopCam);
}

void SimCameraLegacyBridge::DisableIntermediateCam() {
    _intermediateLocked = false;
    RestoreReturnView();
}

// --- Each frame ---

void SimCameraLegacyBridge::ManagedUpdate(float) {
    KeepBrainAlive();
    ReleaseStaleStopCamera();
}

void SimCameraLegacyBridge::KeepBrainAlive() {
    const Ref<CameraBrain> brain = GetBrain();
    if (!brain || brain->IsEnabled()) {
        return;
    }
    brain->SetEnabled(true);
    // The brain is switched on in each frame that finds it off, but the warning comes with the
    // first revival alone, to keep the log short. An empty askRideState would throw when called,
    // hence the test.
    if (++_brainRevivals == 1) {
        Log::Warning(
            Format("[SimCameraLegacyBridge] The camera brain was disabled by something and has been switched back "
                   "on. State: {0}, view: {1}. Nothing in the project should be doing this.",
                   askRideState ? askRideState() : "unknown", _director->GetCurrentView()));
    }
}

void SimCameraLegacyBridge::ReleaseStaleStopCamera() {
    const bool isStopCamera = _intermediateLocked || _director->GetCycleSet() == SimCycleSet::Special;
    // The clock starts over whenever the speed dips, so a short roll at the stop doesn't count.
    // With the defaults, a bus that reaches 2 m/s at 10.0 s and stays above it loses the stop
    // camera in the first frame from 10.75 s; a dip at 10.5 s sets _movingSince back to -1, which
    // means not moving.
    if (!isStopCamera || !_target || _target->GetSignals().GetSpeed() < _releaseSpeed) {
        _movingSince = -1.0;
        return;
    }
    if (_movingSince < 0.0) {
        _movingSince = Time::GetNow();
    }
    if (Time::GetNow() - _movingSince < _releaseAfterSeconds) {
        return;
    }
    _movingSince = -1.0;
    Log::Warning(
        "[SimCameraLegacyBridge] A stop camera was still held while the bus was driving; releasing it. Something "
        "did not call Disable.");
    // Clears what both Disable calls would clear, as either stop camera may be the one still held.
    _intermediateLocked = false;
    SetSpecialCamState(SimCycleSet::Normal);
    RestoreReturnView();
}

} // namespace cameras
