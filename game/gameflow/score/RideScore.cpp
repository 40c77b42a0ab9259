#include "game/gameflow/score/RideScore.h"

#include "engine/assets/Resources.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/EndScreenInput.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideBoot.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/score/BusTriggerSensors.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/gameflow/score/TripScoreDirector.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

using namespace engine;
using vehicle::BusEvents;

namespace gameflow {

COMPONENT_CODE(RideScore)

void RideScore::Bind() {
    GetRide().boot->OnPlayerBusReady.Add(this, &RideScore::JudgeBus);
    BusEvents::OnAccident.Add(this, &RideScore::CrashOccured);
    BusEvents::OnAreaChanged.Add(this, &RideScore::HandleAreaChanged);
}

void RideScore::Unbind() {
    GetRide().boot->OnPlayerBusReady.Remove(this, &RideScore::JudgeBus);
    BusEvents::OnAccident.Remove(this, &RideScore::CrashOccured);
    BusEvents::OnAreaChanged.Remove(this, &RideScore::HandleAreaChanged);
}

void RideScore::JudgeBus() {
    SceneObject& bus = *GetRide().bus->TruckTransform;
    vehicle::PlayerCollisionCounter& collisions =
        *bus.GetComponent<vehicle::PlayerVehicleManager>()->playerCollisionCounter;
    reputation = &GetObject().AddComponent<JobRideReputationController>();
    reputation->Initialize(collisions);
    director = &GetObject().AddComponent<TripScoreDirector>();
    director->Initialize(GetRide()._gameData->jobType, collisions);
    BusTriggerSensors& sensors = bus.AddComponent<BusTriggerSensors>();
    if (const Ref<RideWay> way = GetRide().gps->way) {
        sensors.speedLimit = way->GetComponent<SpeedLimitController>()->GetLimit();
    }
}

// A tile counts when it is entered for the first time, and not the one where the ride began.
void RideScore::HandleAreaChanged(vehicle::ZELAreaType /*area*/) {
    const int tile = GetRide().checkPoints->GetTerrainIDIndex();
    if (tile > _lastTile && std::exchange(_lastTile, tile) >= 0 && reputation) {
        reputation->OnCheckpointReached();
    }
}

void RideScore::CrashOccured() {
    const auto fine = Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/CrashFine");
    if (GetRide().GetState() == GameState::RideCompleted) {
        return;
    }
    GetRide().end->AddRidePenalty(-fine->currencyAmount);
    ui::GamePlayNotification::OnGamePlayNotification.Raise(fine, false);
}

void RideScore::Complete(EndScreenInput& result) {
    std::vector<std::string> names = {"Arjun", "Lakshmi", "Ravi", "Meena", "Joseph", "Fatima", "Suresh", "Kavitha"};
    foundation::CollectionExtension::Shuffle(names);
    director->Shutdown();
    reputation->RideCompleted(!result.isOnTime);
    const RideReviewReport report = reputation->GenerateReviewReport();
    result.reputation = report.stars;
    for (const RideReviewEntry& entry : report.entries) {
        result.reviews.push_back({names[result.reviews.size()], entry.quote, entry.stars});
    }
}

} // namespace gameflow
