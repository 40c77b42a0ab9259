/*
 * Makes the player's bus known to traffic and passes orders on to the spawners. Publishing the bus
 * creates the signal checker at its nose, which Tick then switches on and off with the driver's
 * attention. What the checker reports goes out as bus events. Holding and releasing work as a pair
 * on the same spawners.
 */
#include "game/gameflow/ride/RideTraffic.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/AsksForRoom.h"
#include "game/gameflow/ride/Attention.h"
#include "game/traffic/control/JunctionObstacle.h"
#include "game/traffic/control/PlayerTrafficParticipant.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/builders/BusAssembly.h"

namespace gameflow {

COMPONENT_CODE(RideTraffic)

using traffic::SignalPhase;
using vehicle::BusEvents;

// Phases other than red and green raise nothing.
static void ReportSignal(SignalPhase phase) {
    if (phase == SignalPhase::Red) {
        BusEvents::SignalRuleBraked.Raise();
    } else if (phase == SignalPhase::Green) {
        BusEvents::SignalRuleFollowed.Raise();
    }
}

// Meant to be called once for a bus: the components on its root are reused, but the bumper and its
// checker are added anew by each call.
void RideTraffic::PublishPlayerToTrafficSystems(const world::Bus& bus) {
    constexpr float queue = 140.0f; // metres from which on a light turns green for him in time
    bus.root->GetOrAddComponent<traffic::PlayerTrafficParticipant>()._signalDemandRange = queue;
    bus.root->GetOrAddComponent<traffic::JunctionObstacle>();
    bus.root->GetOrAddComponent<AsksForRoom>();
    engine::SceneObject& nose = bus.root->AddChild("Front Bumper");
    // The front measure is an offset along the bus's own z axis, so the checker moves and turns
    // with the bus.
    nose.SetLocalPosition({0, 0, bus.model->measures.front});
    _signalChecker = &nose.AddComponent<traffic::TrafficSignalCrossingChecker>();
    _signalChecker->_crossedAtRedDistance = 2.0f; // whoever halts on the line doesn't see his nose from behind
    _signalChecker->OnSignalCrossed.Add(this, [](SignalPhase phase) { ReportSignal(phase); });
    for (const auto& spawner : _spawners) {
        spawner->SetPlayer(bus.root);
    }
    if (_spawners.empty()) {
        GetRide().Degrade("No vehicle TrafficSpawnSystem assigned — ambient traffic will spawn around world origin.");
    }
}

void RideTraffic::Tick() {
    // There is no checker until the bus has been published.
    if (_signalChecker) {
        _signalChecker->SetChecking(GetRide().attention->IsDriving());
    }
}

void RideTraffic::SpawnInitialTraffic() {
    int count = 0;
    for (const auto& spawner : _spawners) {
        count += spawner->SpawnInitialBunch(true);
    }
    foundation::GameDebug::Log(engine::Format("[Traffic] Initial bunch: {0} behind the loading screen.", count));
}

// Each spawner is switched off before it is emptied, so that it doesn't fill the road again before
// ReleaseTraffic.
void RideTraffic::HoldTrafficForIntro() {
    for (const auto& spawner : _spawners) {
        spawner->SetEnabled(false);
        spawner->DespawnAll();
    }
}

void RideTraffic::ReleaseTraffic() {
    for (const auto& spawner : _spawners) {
        spawner->SetEnabled(true);
    }
}

// Unlike the hold for the intro, this leaves the spawners switched on.
void RideTraffic::DespawnTrafficAround(engine::Vector3 place) {
    for (const auto& spawner : _spawners) {
        spawner->MakeRoomForPlayer(place);
    }
}

} // namespace gameflow
