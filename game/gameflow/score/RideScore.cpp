/*
 * Sets up the judging of a ride and links it to the ride's other systems. When the bus is ready,
 * JudgeBus makes the reputation, comfort and director components; boarding and new tiles are then
 * passed on to the reputation. Keep and Resume carry the state of all three through a checkpoint
 * record, and Complete turns the final opinion into stars and reviews. These last three use the
 * components unchecked, so JudgeBus must have run before them. A console command raises the
 * driving events for trying things out.
 */
#include "game/gameflow/score/RideScore.h"

#include "engine/core/Console.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/EndScreenInput.h"
#include "game/gameflow/end/RideReport.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/score/BusTriggerSensors.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/PassengerComfortSystem.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/gameflow/score/TripScoreDirector.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"
#include "game/vehicle/hud/HUDController.h"

#include <map>
#include <stdexcept>

using namespace engine;
using vehicle::BusEvents;

namespace gameflow {

COMPONENT_CODE(RideScore)

void RideScore::Bind() {
    GetRide().OnPlayerBusReady.Add(this, &RideScore::JudgeBus);
    GetRide().stops->OnBoarded.Add(this, &RideScore::HandleBoarded);
    BusEvents::OnAreaChanged.Add(this, &RideScore::HandleAreaChanged);
}

void RideScore::Unbind() {
    GetRide().OnPlayerBusReady.Remove(this, &RideScore::JudgeBus);
    GetRide().stops->OnBoarded.Remove(this, &RideScore::HandleBoarded);
    BusEvents::OnAreaChanged.Remove(this, &RideScore::HandleAreaChanged);
}

void RideScore::JudgeBus() {
    SceneObject& bus = *GetRide().bus->TruckTransform;
    vehicle::PlayerCollisionCounter& collisions =
        *bus.GetComponent<vehicle::PlayerVehicleManager>()->playerCollisionCounter;
    reputation = &GetObject().AddComponent<JobRideReputationController>();
    reputation->Initialize(collisions);
    comfort = &GetObject().AddComponent<PassengerComfortSystem>();
    // Has to be added before ResetTrip below, which raises the event and so gives the HUD its
    // first value. The HUD takes a share: 100 points become 1.0.
    comfort->OnComfortChanged.Add(GetRide().hudController.Get(),
                                  [hud = GetRide().hudController](float points) { hud->SetComfort(points / 100.0f); });
    comfort->ResetTrip();
    director = &GetObject().AddComponent<TripScoreDirector>();
    director->Initialize(GetRide()._gameData->jobType, collisions);
    BusTriggerSensors& sensors = bus.AddComponent<BusTriggerSensors>();
    // The controller raises its event only when the limit changes, so sensors made now would miss
    // the one already in force. It is copied here; without a way they keep the limit they were
    // made with.
    if (const Ref<RideWay> way = GetRide().gps->way) {
        sensors.speedLimit = way->GetComponent<SpeedLimitController>()->GetLimit();
    }
}

void RideScore::HandleBoarded() {
    // Bind listens before there is a bus, so the reputation may not have been made yet.
    if (reputation) {
        reputation->PassengersBoarded(static_cast<float>(GetRide().stops->GetSecondsIntoRide()));
    }
}

void RideScore::Keep(CheckPointSaveDataItem& left) const {
    // Resume reads the same four fields; what is added here has to be put back there.
    left.soFar.comfort = comfort->GetLedger().GetSatisfaction();
    left.soFar.comforts = comfort->GetLedger().GetNoticed();
    left.soFar.opinion = reputation->GetOpinion();
    left.soFar.complaints = director->GetComplaints();
}

void RideScore::Resume(const CheckPointSaveDataItem& left) {
    // Replaces the 100 points that JudgeBus began with, and raises OnComfortChanged, so the HUD
    // shows the kept value. Points and counts go in together because a reset overwrites the whole
    // ledger.
    comfort->ResetTrip(left.soFar.comfort, left.soFar.comforts);
    reputation->GoOn(left.soFar.opinion);
    director->GoOn(left.soFar.complaints);
}

// A tile counts when it is entered for the first time, and not the one where the ride began.
void RideScore::HandleAreaChanged(vehicle::ZELAreaType /*area*/) {
    const int tile = GetRide().checkPoints->GetTerrainIDIndex();
    // Changes of area within a tile, and driving back to an earlier one, give no higher index and
    // end here.
    if (tile <= _lastTile) {
        return;
    }
    // Starting from -1, the first tile is only remembered, also when a ride is resumed at tile 4.
    // Going on to tile 5 then gives left = 4: one checkpoint is reached, 5 is reported as started
    // and 4 as complete.
    const int left = std::exchange(_lastTile, tile);
    if (left >= 0 && reputation) {
        reputation->OnCheckpointReached();
        ReportTerrainLoad(GetRide(), analytics::ProgressionStatus::Start, tile);
        ReportTerrainLoad(GetRide(), analytics::ProgressionStatus::Complete, left);
    }
}

void RideScore::Complete(EndScreenInput& result) {
    std::vector<std::string> names = {"Arjun", "Lakshmi", "Ravi",  "Meena", "Joseph", "Fatima",  "Suresh",  "Kavitha",
                                      "Imran", "Divya",   "Mohan", "Padma", "Thomas", "Ayesha",  "Ganesh",  "Revathi",
                                      "Kabir", "Sunita",  "Anand", "Radha", "George", "Nasreen", "Murugan", "Harpreet"};
    // Names are handed out by the number of reviews already in the result, so none comes twice.
    // The index isn't checked: the 24 names must be enough for all reviews.
    foundation::CollectionExtension::Shuffle(names);
    director->Shutdown();
    // The caller must have set isOnTime by now. Lateness is told before the report is made, so
    // that it can still count in it.
    reputation->RideCompleted(!result.isOnTime);
    const RideReviewReport report = reputation->GenerateReviewReport();
    result.reputation = report.stars;
    for (const RideReviewEntry& entry : report.entries) {
        result.reviews.push_back({names[result.reviews.size()], entry.quote, entry.stars});
    }
}

static std::string RaiseDrivingEvent(const std::vector<std::string>& arguments) {
    // These are the game's own events, so all their listeners react: "crash" during a ride also
    // books the fine of PlayerPenaltyController.
    static const std::map<std::string, Event<>*> events = {
        {"crash", &BusEvents::OnAccident},          {"red", &BusEvents::SignalRuleBraked},
        {"green", &BusEvents::SignalRuleFollowed},  {"brake", &BusEvents::OnSuddenBrake},
        {"speed", &BusEvents::OnOverspeed},         {"kept", &BusEvents::OnSpeedMaintained},
        {"missed", &BusEvents::OnIndicatorMissed},  {"wrong", &BusEvents::OnIndicatorWrong},
        {"correct", &BusEvents::OnIndicatorCorrect}};
    // The first argument is read only if there is one; an unknown word ends in an exception that
    // lists the known ones.
    const auto event = events.find(arguments.empty() ? "" : arguments[0]);
    if (event == events.end()) {
        throw std::invalid_argument("crash, red, green, brake, speed, kept, missed, wrong or correct?");
    }
    event->second->Raise();
    return "";
}

void AddScoreCommand() {
    Console::Add("ride.judge", "EVENT: as if the bus were driven like that: crash, red, brake, speed ...",
                 RaiseDrivingEvent);
}

} // namespace gameflow
