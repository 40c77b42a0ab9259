#include "game/gameflow/ride/RideTraffic.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameManager.h"
#include "game/traffic/control/PlayerTrafficParticipant.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/builders/BusAssembly.h"

namespace gameflow {

COMPONENT_CODE(RideTraffic)

using traffic::SignalPhase;
using vehicle::BusEvents;

static void ReportSignal(SignalPhase phase) {
    if (phase == SignalPhase::Red) {
        BusEvents::SignalRuleBraked.Raise();
    } else if (phase == SignalPhase::Green) {
        BusEvents::SignalRuleFollowed.Raise();
    }
}

void RideTraffic::PublishPlayerToTrafficSystems(const world::Bus& bus) {
    bus.root->GetOrAddComponent<traffic::PlayerTrafficParticipant>();
    engine::SceneObject& nose = bus.root->AddChild("Front Bumper");
    nose.SetLocalPosition({0, 0, bus.model->measures.front});
    _signalChecker = &nose.AddComponent<traffic::TrafficSignalCrossingChecker>();
    _signalChecker->OnSignalCrossed.Add(this, [](SignalPhase phase) { ReportSignal(phase); });
    if (_vehicleSpawner) {
        _vehicleSpawner->SetPlayer(bus.root);
    } else {
        GetRide().Degrade("No vehicle TrafficSpawnSystem assigned — ambient traffic will spawn around world origin.");
    }
}

void RideTraffic::Tick() {
    if (_signalChecker) {
        _signalChecker->SetChecking(GetRide().IsPlaying());
    }
}

void RideTraffic::SpawnInitialTraffic() {
    if (_vehicleSpawner) {
        foundation::GameDebug::Log(
            engine::Format("[Traffic] Initial bunch: {0} AI vehicle(s) behind the loading screen.",
                           _vehicleSpawner->SpawnInitialBunch(true)));
    }
}

void RideTraffic::HoldTrafficForIntro() {
    if (_vehicleSpawner) {
        _vehicleSpawner->SetEnabled(false);
        _vehicleSpawner->DespawnAll();
    }
}

void RideTraffic::ReleaseTraffic() {
    if (_vehicleSpawner) {
        _vehicleSpawner->SetEnabled(true);
    }
}

void RideTraffic::DespawnTrafficAround(engine::Vector3 place) {
    constexpr float room = 25.0f; // metres
    if (_vehicleSpawner) {
        _vehicleSpawner->DespawnAround(place, room);
    }
}

} // namespace gameflow
