#include "game/gameflow/ride/RideCameraSystem.h"

#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/vehicle/hud/HUDController.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideCameraSystem)

void RideCameraSystem::InitializeCameraForRun(Ref<SceneObject> bus) {
    if (!bus) {
        GetRide().Degrade("Camera bind skipped — no bus transform.");
        return;
    }
    GetRide().rideCamera->Init(bus);
}

void RideCameraSystem::SetUIStatus(bool isShown) {
    if (const Ref<vehicle::HUDController> hud = GetRide().hudController) {
        hud->SetHUDStatus(isShown);
    }
}

Routine RideCameraSystem::PlayIntroCameraSweep() {
    GetRide().SetState(GameState::EngineStartWait);
    GetRide().NotifyAwaitingIgnition();
    GetRide().BeginStep("the driver to start the engine", GameManager::noLimit);
    if (const Ref<vehicle::HUDController> hud = GetRide().hudController) {
        hud->SetHUDStatus(vehicle::HUDStatus::OnlyEngineStartBtnShow);
    }
    const Ref<VehicleController> vehicle = GetRide().bus->GetVehicleController();
    while (!vehicle->engine.IsRunning()) {
        co_await NextFrame();
    }
    GetRide().stops->OnInitialEngineStart();
}

} // namespace gameflow
