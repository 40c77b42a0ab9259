#include "game/gameflow/ride/RideBoot.h"

#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/RideReport.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/TerrainGate.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/vehicle/sounds/AmbientBedPlayer.h"
#include "game/world/dressing/BuildingModifier.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/roads/splines/SplineBuildScheduler.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideBoot)

void RideBoot::Bind() {
    GetRide().assets->OnFirstTerrainReady.Add(this, &RideBoot::StartRideBoot);
    GetRide().OnBootFailed.Add(this, &RideBoot::LeaveFailedRide);
}

void RideBoot::Unbind() {
    GetRide().assets->OnFirstTerrainReady.Remove(this, &RideBoot::StartRideBoot);
    GetRide().OnBootFailed.Remove(this, &RideBoot::LeaveFailedRide);
}

// --- The route ---

Routine RideBoot::WhenStarted() {
    StartRoutine(RunBootServices());
    co_await NextFrame();
    const GameData& ride = *GetRide()._gameData;
    if (!_ownsTerrainBoot) {
        GetRide().route->MarkRouteResolved();
    } else if (ride.gameMode != GameMode::Local) {
        GetRide().Fail(Format("GameMode.{0} has no terrain boot path.", ToText(ride.gameMode)));
    } else if (!GetRide().route->_routeGenTerrainLoader) {
        GetRide().Fail("Terrain events were not bound before boot — the first terrain would load unobserved (C3).");
    } else {
        GetRide().BeginStep("the route", 20);
        world::BuildingModifier::VaryFuelStations = true;
        co_await GetRide().route->ResolveRouteAndStartStreaming(ride.playableRouteData.routeLoadTypeData.useSaveData,
                                                                &*GetRide().gate);
    }
    GetRide().route->MarkRouteResolved();
}

Routine RideBoot::RunBootServices() {
    if (const Ref<BundleSceneLoader> loader = BundleSceneLoader::GetInstance()) {
        loader->ToggleAutoClose(false);
    }
    co_await Until([this] { return GetRide().route->IsRouteResolved(); });
    if (GetRide().GetPhase() != BootPhase::Failed) {
        Guarded("the weather of the ride", [this] { GetRide().weather->BeginWeatherRide(); });
    }
}

// --- The bus ---

void RideBoot::StartRideBoot() {
    if (!std::exchange(_hasBegun, true)) {
        RideLoadTiming::Mark(ridePhase::firstTerrain);
        StartRoutine(RunRideBoot());
    }
}

Routine RideBoot::RunRideBoot() {
    GetRide().SetState(GameState::Initializing);
    RideLoadTiming::Mark(ridePhase::bootStart);
    GetRide().destination->SetNeedToVisitRestStop(false);
    GetRide().destination->ResolveSourceItem();
    GetRide().destination->UpdateDestination();
    const PlayableRouteData& way = GetRide()._gameData->playableRouteData;
    company::HeadQuartersSaveData::SetBranchOfficeAsDiscovered(way.source);
    company::HeadQuartersSaveData::SetBranchOfficeAsDiscovered(way.destination);
    for (int frame = 0; frame < 3; ++frame) {
        co_await NextFrame();
    }
    GetRide().BeginStep("the bus", 20);
    co_await GetRide().bus->SpawnPlayerBusForRun();
    if (!GetRide().bus->TruckTransform) {
        GetRide().Fail("No bus was built.");
        co_return;
    }
    RideLoadTiming::Mark(ridePhase::busSpawned);
    co_await ComposeAndPlacePlayerBus();
    if (GetRide().GetPhase() == BootPhase::Failed) {
        co_return;
    }
    RideLoadTiming::Mark(ridePhase::busReady);
    GetRide().gate->BeginTerrainStreaming();
    co_await NextFrame();
    if (const Ref<world::RoadSetData> tile = GetRide().assets->GetFirstTerrain()) {
        GetRide().OnRideBootSceneReady.Raise(tile->GetObject());
    }
    if (GetRide()._gameData->IsTutorial()) {
        co_await Seconds(2);
    }
    co_await RunRideStart();
}

Routine RideBoot::ComposeAndPlacePlayerBus() {
    PlayerBusSystem& bus = *GetRide().bus;
    bus.InitializeBusForRun();
    GetRide().checkPoints->InitializeCheckPointForRun();
    GetRide().OnPlayerBusReady.Raise();
    GetRide().SetState(GameState::WaitingForPlayerSpawnPosition);
    if (!TryPlacePlayerBus()) {
        GetRide().Fail("The first tile has no place where the bus could begin.");
        co_return;
    }
    GetRide().SetState(GameState::PlayerTruckPositionSet);
    _busPlacedPosition = bus.TruckTransform->GetPosition();
    co_await bus.SettlePlayerBusPhysics();

    GetRide().gps->InitializeGpsInfoUi();
    EquipPlayerBus();
    GetRide().camera->InitializeCameraForRun(bus.TruckTransform);
    co_await NextFrame();
    co_await NextFrame();
    GetRide().OnRideBootServices.Raise();
    GetRide().checkPoints->ResumeLeftRide();
    co_await Seconds(1);
    GetRide().gps->TryDrawRoute();
}

bool RideBoot::TryPlacePlayerBus() {
    Vector3 position;
    Quaternion rotation;
    const bool hasPlace = GetRide().destination->TryGetStart(position, rotation);
    if (hasPlace) {
        GetRide().bus->PlacePlayerBus(position, rotation);
    }
    return hasPlace;
}

void RideBoot::EquipPlayerBus() {
    PlayerBusSystem& bus = *GetRide().bus;
    GetRide().destination->LetPassengersWait(
        bus.TruckTransform->GetComponent<vehicle::BusController>()->busPassengerBridge);
    bus.InitializeBusEquipmentForRun(GetRide().end->GetAllowedTime(),
                                     GetRide().weather->GetGameWeatherData().temperature);
    GetRide().care->WatchBus();
    vehicle::AmbientBedPlayer::Install(!GetRide().checkPoints->GetSerializer()->IsOnHighway());
}

// --- The start ---

Routine RideBoot::RunRideStart() {
    co_await PrepareRideStart();
    co_await GetRide().camera->ShowWaitingBus();
    co_await LeaveLoadingScreen();
    co_await GetRide().camera->PlayIntroCameraSweep();
    co_await CompleteRideStart();
    GetRide().OnRideBootComplete.Raise();
}

Routine RideBoot::PrepareRideStart() {
    GetRide().BeginStep("the weather", 3);
    while (!GetRide().weather->HasWeatherRideStarted() && !GetRide().IsStepOverdue()) {
        co_await NextFrame();
    }
    RideLoadTiming::Mark(ridePhase::weather);
    if (GetRide()._gameData->IsTutorial()) {
        GetRide().traffic->HoldTrafficForIntro();
    } else {
        GetRide().traffic->SpawnInitialTraffic();
    }
    co_await WaitForBusOnRoad();
    RideLoadTiming::Mark(ridePhase::busOnRoad);
}

// How far above and below a point its road may lie, and how far a bus may sink before it counts as fallen.
static constexpr float busGroundReach = 4.0f; // metres

Routine RideBoot::WaitForBusOnRoad() {
    constexpr float longestWait = 30.0f; // seconds
    GetRide().BeginStep("a road under the bus", longestWait);
    while (!IsRoadUnder(_busPlacedPosition)) {
        if (GetRide().IsStepOverdue()) {
            GetRide().Degrade(
                Format("No road under the bus spawn at {0} after {1:0}s of loading.", _busPlacedPosition, longestWait));
            co_return;
        }
        co_await NextFrame();
    }
    PlayerBusSystem& bus = *GetRide().bus;
    const float drop = _busPlacedPosition.y - bus.TruckTransform->GetPosition().y;
    if (drop > busGroundReach) {
        foundation::GameDebug::LogWarning(
            Format("[GameManager] Bus fell {0:0} m before its road loaded; placing it again.", drop));
        TryPlacePlayerBus();
        co_await bus.SettlePlayerBusPhysics();
    }
}

bool RideBoot::IsRoadUnder(Vector3 point) const {
    Hit hit;
    const Ray down{point + Vector3::Up() * busGroundReach, -Vector3::Up()};
    return Physics::Raycast(
        down, 2.0f * busGroundReach, hit,
        {.layers = foundation::groundLayers, .ignored = GetRide().bus->TruckTransform->GetComponent<Body>()});
}

// The first pictures are drawn behind it, as they take longest.
Routine RideBoot::LeaveLoadingScreen() {
    GetRide().BeginStep("the rails along the roads", 30);
    while (world::SplineBuildScheduler::GetPending() > 0 && !GetRide().IsStepOverdue()) {
        co_await NextFrame();
    }
    RideLoadTiming::Mark(ridePhase::splines);
    const Ref<BundleSceneLoader> loader = BundleSceneLoader::GetInstance();
    if (loader && loader->IsLoadingScreenOpen()) {
        GetRide().BeginStep("the loading screen", BundleSceneLoader::StuckCloseSeconds);
        co_await Until([loader] { return loader->IsMinimumTimeOver(); });
        RideLoadTiming::Mark(ridePhase::screenMinTime);
        loader->RevealCamerasBehindScreen();
        do {
            co_await NextFrame();
        } while (!Renderer::IsWhole() && !GetRide().IsStepOverdue());
        loader->ToggleAutoClose(true);
        loader->Close();
    }
    RideLoadGuard::End();
    RideLoadTiming::Report(GetRide()._gameData->IsTutorial(), career::PlayerData::Instance()->noOfTripFinishCount + 1);
    if (!GetRide().IsResumed()) {
        ReportRideStart(GetRide());
    }
    GetRide().stops->LeaveDepot();
}

Routine RideBoot::CompleteRideStart() {
    co_await Seconds(1);
    GetRide().MarkRideStarted();
    GetRide().stops->OpenStops();
    GetRide().detours->WatchBus();
    if (GetRide().destination->SourceNodeItem && !GetRide()._gameData->IsTutorial()) { // a newcomer has his guide
        GetRide().gps->Lead("PickUpPassengers");
    }
}

// Nobody is left in an empty world.
void RideBoot::LeaveFailedRide(BootPhase /*phase*/, const std::string& /*reason*/) {
    if (const Ref<ui::CommonPopup> popup = ui::CommonPopup::GetInstance()) {
        popup->GetConfirmationScreen()->InitializeOkay("Alert", "This ride can't begin. Please choose another one.",
                                                       "Okay", [this] { GetRide().pause->Exit(); });
    }
}

} // namespace gameflow
