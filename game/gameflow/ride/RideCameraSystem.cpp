#include "game/gameflow/ride/RideCameraSystem.h"

#include "engine/vehicle/VehicleController.h"
#include "game/cameras/InGameWarehouseCutscene.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacySweep.h"
#include "game/cameras/VehicleGlassController.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/DepotOpening.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/CameraUIController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/MirrorController.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"
#include "game/vehicle/sounds/AudioListenerAnchor.h"
#include "game/vehicle/sounds/AudioManager.h"
#include "game/world/roads/SpawnNodeItem.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideCameraSystem)

void RideCameraSystem::InitializeCameraForRun(Ref<SceneObject> bus) {
    if (!bus) {
        GetRide().Degrade("Camera bind skipped — no bus transform.");
        return;
    }
    GetRide().rideCamera->Init(bus);
    _chase = GetRide().rideCamera->GetComponentInChildren<cameras::SimChaseView>(true);
    _peephole.Prepare(*bus);
    if (const Ref<RideWay> way = GetRide().gps->way) {
        way->GetGuide().gps->RegisterGPSUpdateReciver(_chase);
    }
    vehicle::AudioListenerAnchor::Install(&GetRide().rideCamera->GetCamera()->GetObject(), bus);
    GetRide().rideCamera->GetDirector()->OnViewChanged.Add(this, &RideCameraSystem::FollowView);
    GetObject().GetOrAddComponent<cameras::VehicleGlassController>().Initialize(
        bus->GetComponent<vehicle::PlayerVehicleManager>()->glassReference, *GetRide().rideCamera);
}

// Who follows his bus sees through it who is right before it. A photograph shows it whole.
void RideCameraSystem::Tick() {
    const bool isDriving =
        GetRide().hudController && GetRide().hudController->GetHUDStatus() == vehicle::HUDStatus::ShowHUD;
    if (isDriving && _chase && _chase->IsActive()) {
        _peephole.Show(*_chase->GetTarget(), _chase->FindHidden());
    } else {
        _peephole.Close();
    }
}

void RideCameraSystem::FollowView(cameras::SimViewId view) {
    GetObject().GetOrAddComponent<vehicle::AudioManager>().SetCabinView(cameras::IsInside(view));
    UpdateMirrors();
    if (GetRide().hudController) {
        GetRide().hudController->GetComponent<vehicle::CameraUIController>()->OnCameraChanged(
            cameras::SimCameraLegacyBridge::ToLegacy(view));
    }
}

// The driver looks into those of the bus.
void RideCameraSystem::UpdateMirrors() {
    if (!GetRide().hudController || !GetRide().bus->TruckTransform) {
        return;
    }
    const bool isCab = GetRide().rideCamera->GetCurrentCameraAngle() == vehicle::CameraAngleEnum::Cabin;
    vehicle::MirrorController& hud = *GetRide().hudController->GetComponent<vehicle::MirrorController>();
    hud.SetIsRightMirrorNeeded(!isCab);
    GetRide().bus->TruckTransform->GetComponent<vehicle::PlayerVehicleManager>()->mirrorReference->SetCamStatus(
        isCab || hud.GetMirrorTurnedOn());
}

void RideCameraSystem::Bind() {
    if (GetRide().hudController) {
        GetRide().hudController->GetComponent<vehicle::MirrorController>()->OnToggleClicked.Add(
            this, &RideCameraSystem::UpdateMirrors);
    }
}

Ref<SceneObject> RideCameraSystem::GetFramingPoint() const {
    const Ref<vehicle::PlayerVehicleManager> bus =
        GetRide().bus->TruckTransform->GetComponent<vehicle::PlayerVehicleManager>();
    return bus && bus->cameraAngles ? bus->cameraAngles->lookAtTranform : Ref<SceneObject>();
}

Ref<cameras::InGameWarehouseCutscene> RideCameraSystem::FindDepotOpening() const {
    const Ref<world::SpawnNodeItem> start = GetRide().destination->StartSpawnNodeItem;
    return start ? start->GetComponentInChildren<cameras::InGameWarehouseCutscene>(true) : nullptr;
}

Routine RideCameraSystem::ShowWaitingBus() {
    if (const auto opening = FindDepotOpening()) {
        opening->PlayCutScene(); // it begins anew when the loading screen has gone
        co_return;
    }
    co_await HoldShot();
    GetRide().rideCamera->GetComponent<cameras::SimCameraLegacySweep>()->StandBack(); // not through the gate of a depot
}

// A bus whose ride was left is only seen from behind: the road back isn't there any more, and it may stand in a wash.
Routine RideCameraSystem::HoldShot() {
    if (!GetRide().IsResumed()) {
        co_await GetRide().rideCamera->GetComponent<cameras::SimCameraLegacySweep>()->StartFade(GetFramingPoint());
    }
}

Routine RideCameraSystem::PlayWarehouseCutscene() {
    const Ref<cameras::InGameWarehouseCutscene> opening = FindDepotOpening();
    if (!opening) {
        co_return;
    }
    GetRide().SetState(GameState::CutScene);
    const Token skip = _cutSceneCanvas->OnSkipBtnClicked.Add([opening] { opening->StopCutScene(); });
    _cutSceneCanvas->Show(true);
    opening->PlayCutScene();
    co_await Until([opening] { return !opening || !opening->WaitForCutSceneToEnd(); });
    _cutSceneCanvas->Show(false);
    _cutSceneCanvas->OnSkipBtnClicked.Remove(skip);
    co_await HoldShot();
    opening->EndCutScene();
}

Routine RideCameraSystem::PlayIntroCameraSweep() {
    co_await PlayWarehouseCutscene();
    GetRide().traffic->ReleaseTraffic();
    GetRide().SetState(GameState::EngineStartWait);
    GetRide().NotifyAwaitingIgnition();
    GetRide().BeginStep("the driver to start the engine", GameManager::noLimit);
    GetRide().gps->TryDrawRoute();
    GetRide().bus->GetVehicleController()->input.isAutomatic = true;
    GetRide().hudController->SetHUDStatus(vehicle::HUDStatus::OnlyEngineStartBtnShow);
    GetRide().attention->Release(Distraction::CameraShot);
    auto& sweep = *GetRide().rideCamera->GetComponent<cameras::SimCameraLegacySweep>();
    sweep.StartRoutine(sweep.Approach());
    co_await Until([this] { return GetRide().GetState() != GameState::EngineStartWait; });
    GetRide().attention->Take(Distraction::CameraShot); // the HUD comes with the road
    co_await sweep.ContinueStartFade(true);
    GetRide().attention->Release(Distraction::CameraShot);
}

Routine RideCameraSystem::PlayEndOfRideCameraSweep() {
    GetRide().attention->Take(Distraction::CameraShot);
    co_await GetRide().rideCamera->GetComponent<cameras::SimCameraLegacySweep>()->EndFade(GetFramingPoint());
    GetObject().GetOrAddComponent<vehicle::AudioManager>().EnterEndScreen();
}

} // namespace gameflow
