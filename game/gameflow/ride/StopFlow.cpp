/*
 * Takes the ride from the start of the engine through boarding, and a rest stop if one is needed,
 * to the destination. Events from the stands, the HUD and the bus come in through Bind, and what
 * they do depends largely on _currentLeg, which changes in AdvanceToLeg alone. SetOut picks the
 * first leg once the passengers are in; OnPassengersDroppedAtLastStop closes the last one and
 * starts EndRide, which raises OnArrived. On the way LogRideCheckpoint collects what was reached,
 * and Keep and Resume carry that list and the seconds over to a ride that is taken up again.
 */
#include "game/gameflow/ride/StopFlow.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/analytics/events/RideEvents.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/depots/FactoryGateController.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/stops/BusStandController.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(StopFlow)

void StopFlow::Bind() {
    facilities::BusStandController& stands = *GetRide().destination->_busStandController;
    stands.OnBusParkedOrExitStop.Add(this, &StopFlow::OnBusParkedOrExit);
    stands.OnAllPassengersBoarded.Add(this, &StopFlow::OnAllPassengersBoardedFromBusStop);
    stands.OnPassengersDroppedAtLastStop.Add(this, &StopFlow::OnPassengersDroppedAtLastStop);
    vehicle::BusEvents::OnBusNotificationsTriggerComplete.Add(this, &StopFlow::HandlePraised);
    if (GetRide().hudController) {
        GetRide().hudController->OnInitialEngineStart.Add(this, &StopFlow::OnInitialEngineStart);
    }
}

void StopFlow::Unbind() {
    facilities::BusStandController& stands = *GetRide().destination->_busStandController;
    stands.OnBusParkedOrExitStop.Remove(this, &StopFlow::OnBusParkedOrExit);
    stands.OnAllPassengersBoarded.Remove(this, &StopFlow::OnAllPassengersBoardedFromBusStop);
    stands.OnPassengersDroppedAtLastStop.Remove(this, &StopFlow::OnPassengersDroppedAtLastStop);
    vehicle::BusEvents::OnBusNotificationsTriggerComplete.Remove(this, &StopFlow::HandlePraised);
    if (GetRide().hudController) {
        GetRide().hudController->OnInitialEngineStart.Remove(this, &StopFlow::OnInitialEngineStart);
    }
}

// --- The legs of the ride ---

void StopFlow::AdvanceToLeg(RouteLeg leg) {
    if (leg == _currentLeg) {
        return;
    }
    // Noted before _currentLeg changes. The ride is first kept when it leaves None, and
    // destination->SetOut comes after the new leg is set, so whoever asks GetCurrentLeg from there
    // sees the new one.
    const bool isSettingOut = _currentLeg == RouteLeg::None;
    if (isSettingOut) {
        KeepFromNowOn();
    }
    _currentLeg = leg;
    foundation::GameDebug::Log(Format("[GameManager.BusStopSystem] Route leg → {0}", ToText(leg)));
    if (isSettingOut) {
        GetRide().destination->SetOut();
    }
}

// From now on, a player who leaves the game finds this ride again; before, he found the contract on its board. When he
// goes on with it, another one has taken its place there already.
void StopFlow::KeepFromNowOn() {
    const GameData& ride = *GetRide()._gameData;
    GetRide().checkPoints->GetSerializer()->BeginKeeping();
    if (ride.IsContract() && jobs::JobSaveData::IsOnBoard(ride.job->id)) {
        jobs::JobSaveData::AskToReplace(*ride.job);
    }
}

Ref<vehicle::TimerController> StopFlow::GetTimer() const {
    return GetRide().hudController ? GetRide().hudController->GetComponent<vehicle::TimerController>()
                                   : Ref<vehicle::TimerController>();
}

int StopFlow::GetSecondsIntoRide() const {
    const auto timer = GetTimer();
    return timer ? static_cast<int>(timer->GetElapsedSinceStart()) : 0;
}

void StopFlow::Keep(CheckPointSaveDataItem& left) const {
    // The seconds go in without their fraction: a ride left at 95.7 s is kept with 95, and after
    // Resume StartTimer hands 95 to the timer.
    left.soFar.seconds = static_cast<float>(GetSecondsIntoRide());
    left.soFar.report.checkpoints = _checkpoints;
}

void StopFlow::Resume(const CheckPointSaveDataItem& left) {
    // The leg isn't among what comes back: it stays None until SetOut chooses it anew. The list
    // has to come back, or checkpoints reached before would be reported twice.
    _secondsBefore = left.soFar.seconds;
    _checkpoints = left.soFar.report.checkpoints;
}

void StopFlow::LogRideCheckpoint(const std::string& type, int stopIndex) {
    // The type alone tells whether a checkpoint is new; stopIndex is only passed on, so two stops
    // under one type count as one. The type enters the list before OnCheckpoint is raised, so a
    // listener that reads GetCheckpoints finds it there.
    if (std::ranges::find(_checkpoints, type) != _checkpoints.end()) {
        return; // a second visit to a stop isn't reported
    }
    _checkpoints.push_back(type);
    OnCheckpoint.Raise(type);
    analytics::RideBreadcrumbs::Push(type);
    const GameData& ride = *GetRide()._gameData;
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RideCheckpointEventArgs{.checkpointType = type,
                                           .levelId = career::PlayerData::Instance()->gameLevel,
                                           .cityId = std::string(ToText(ride.playableRouteData.source)),
                                           .rideNum = career::PlayerData::Instance()->noOfTripFinishCount + 1,
                                           .gameMode = ToLower(ToText(ride.jobType)),
                                           .loopType = ToLower(ToText(ride.gameType)),
                                           .timeIntoRideSec = GetSecondsIntoRide(),
                                           .stopIndex = stopIndex,
                                           .routeDistanceType = ToLower(ToText(ride.playableRouteData.distanceType))});
}

// --- From stop to stop ---

// The gates of depots open for the player's bus. Those of the first tile have stood before it.
void StopFlow::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& /*info*/) {
    // Without a bus there is nothing the gates could watch for. OnInitialEngineStart sees to those
    // of the first terrain later.
    if (GetRide().bus->TruckTransform) {
        WatchGates(roads);
    }
}

void StopFlow::WatchGates(const world::RoadSetData& roads) const {
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    if (const auto gates = roads.GetComponent<facilities::OpenCloseGateController>()) {
        gates->Init(bus);
        for (const auto& yard : gates->_container->GetComponentsInChildren<facilities::FactoryGateController>(true)) {
            yard->Initialize(bus);
        }
    }
}

void StopFlow::LeaveDepot() {
    StartTimer();
    LogRideCheckpoint("depo_exit");
}

void StopFlow::StartTimer() {
    if (const auto timer = GetTimer()) {
        // Leaving the depot and starting the engine both come here, and both begin from
        // _secondsBefore: 0 in a new ride, the kept seconds in a resumed one.
        timer->ResetStartTime(_secondsBefore);
    }
}

void StopFlow::OnInitialEngineStart() {
    if (const Ref<world::RoadSetData> first = GetRide().assets->GetFirstTerrain()) {
        WatchGates(*first); // the bus stands right behind that of its depot
    }
    StartTimer();
    // With a source node there are passengers to fetch, and SetOut waits for
    // OnAllPassengersBoardedFromBusStop. Without one the ride sets out at once.
    if (GetRide().destination->SourceNodeItem) {
        GetRide().SetState(GameState::WaitingForPassengersBoarding);
        return;
    }
    SetOut();
}

// All are in, or were when the ride was left.
void StopFlow::SetOut() {
    GetRide().SetState(GameState::Playing);
    const bool hasRestStop = GetRide().destination->ResolveRestStopRequirement();
    AdvanceToLeg(hasRestStop ? RouteLeg::ToRestStop : RouteLeg::ToDestination);
    GetRide().gps->RefreshDestinationAndExtendRoute();
    GetRide().gps->Lead(hasRestStop ? "GotoRestStop" : "DropPassengers");
}

void StopFlow::OpenStops() {
    GetRide().destination->_busStopPointMarker->Initialize(GetRide().bus->GetVehicleController());
}

void StopFlow::OnBusParkedOrExit(bool isParked) {
    cameras::SimCameraLegacyBridge& camera = *GetRide().rideCamera;
    isParked ? camera.EnableSpecialCam() : camera.DisableSpecialCam();
    isParked ? vehicle::BusEvents::OnAreaChanged.Raise(vehicle::ZELAreaType::BusStand)
             : GetRide().checkPoints->GetSerializer()->AnnounceArea();
    // exchange gives the state of the last call and stores the new one. Parking on leg None logs
    // boarding_enter. Once all are in, the leg is no longer None, so driving off turns the flag
    // false while wasBoarding is true, which logs boarding_exit. Parking at the destination finds
    // both false and reaches the last branch.
    const bool wasBoarding = std::exchange(_isParkedForBoarding, isParked && _currentLeg == RouteLeg::None);
    if (_isParkedForBoarding) {
        LogRideCheckpoint("boarding_enter");
    } else if (wasBoarding) {
        LogRideCheckpoint("boarding_exit");
    } else if (isParked && GetRide().destination->DestinationStatus == world::DestinationStatus::RealDestination) {
        LogRideCheckpoint("destination_enter");
    }
}

void StopFlow::OnAllPassengersBoardedFromBusStop() {
    if (_currentLeg != RouteLeg::None) {
        return; // they have only been counted again
    }
    LogRideCheckpoint("boarding_complete");
    // Has to come before SetOut, which starts the next lead; afterwards it would stop that one.
    // Listeners of OnBoarded still find the leg at None.
    GetRide().gps->StopLeading();
    OnBoarded.Raise();
    SetOut();
}

void StopFlow::LeaveRestStop() {
    GetRide().destination->SetNeedToVisitRestStop(false);
    // On another leg only the need is cleared: a ride that is already bound for the destination,
    // or is over, keeps its leg.
    if (_currentLeg == RouteLeg::ToRestStop) {
        AdvanceToLeg(RouteLeg::ToDestination);
        GetRide().gps->Lead("DropPassengers");
    }
}

void StopFlow::ReturnToRestStop() {
    // Can take the ride back from ToDestination. Until LeaveRestStop is called, Tick then doesn't
    // look for a halt at the marker.
    AdvanceToLeg(RouteLeg::ToRestStop);
    GetRide().gps->Lead("GotoRestStop");
}

// --- The end ---

void StopFlow::OnPassengersDroppedAtLastStop() {
    // The stand's event and HaltAtMarker both lead here. As the leg is Completed before the
    // routine starts, a second call ends at this test and EndRide runs once.
    if (_currentLeg == RouteLeg::Completed) {
        return;
    }
    AdvanceToLeg(RouteLeg::Completed);
    LogRideCheckpoint("destination_drop");
    StartRoutine(EndRide());
}

// The driver hears first what he has done well; that takes none of his time.
Routine StopFlow::EndRide() {
    constexpr double shortest = 1.0, longest = 5.0; // seconds
    if (const auto timer = GetTimer()) {
        timer->SetTimerRunningStatus(false);
    }
    vehicle::BusEvents::OnTripProgressUpdated.Raise(1.0f);
    GetRide().gps->StopLeading();
    // Praise from earlier in the ride must not end the wait below.
    _isPraised = false;
    const double begin = Time::GetNow();
    co_await Until([=, this] {
        const double passed = Time::GetNow() - begin;
        // Praise at 0.4 s ends the wait just after 1 s, praise at 3 s ends it then, and without
        // any it ends after 5 s, so OnArrived doesn't depend on the praise being raised.
        return passed > longest || (passed > shortest && _isPraised);
    });
    OnArrived.Raise();
}

// A destination without a stand.
void StopFlow::Tick() {
    if (GetRide().attention->IsDriving() && _currentLeg == RouteLeg::ToDestination) {
        HaltAtMarker();
    }
}

void StopFlow::HaltAtMarker() {
    constexpr float reach = 5.0f;   // metres
    constexpr float slowest = 1.0f; // m/s
    const DestinationSystem& destination = *GetRide().destination;
    // A destination with a stand is left to the stand's own event, which reports that the
    // passengers were dropped.
    if (!destination.DestinationSpawnNode ||
        destination.DestinationSpawnNode->GetComponent<facilities::BusStandMapItem>()) {
        return;
    }
    const VehicleController& vehicle = *GetRide().bus->GetVehicleController();
    const float distance = Distance(vehicle.GetObject().GetPosition(), destination.DestinationPosition);
    // Both must hold: 4 m away at 0.5 m/s ends the ride, 4 m away at 3 m/s is still driving past.
    if (distance < reach && vehicle.GetSpeed() < slowest) {
        OnPassengersDroppedAtLastStop();
    }
}

} // namespace gameflow
