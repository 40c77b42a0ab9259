#pragma once
// RideTraffic: tells all who have to do with traffic which bus is the player's, and lets others come when the ride
// begins. It also reports when he drives through a red light.

#include "game/gameflow/ride/RideSystem.h"
#include "game/traffic/control/TrafficSignalCrossingChecker.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace world {
struct Bus;
}

namespace gameflow {

class RideTraffic : public RideSystem {
    COMPONENT(RideTraffic, RideSystem)

public:
    std::vector<engine::Ref<traffic::TrafficSpawnSystem>> _spawners; // of vehicles and of people
    FIELDS(_spawners)

    void PublishPlayerToTrafficSystems(const world::Bus& bus);
    // Behind the loading screen.
    void SpawnInitialTraffic();
    // Nobody is there until it is released.
    void HoldTrafficForIntro();
    void ReleaseTraffic();
    // Once the bus was put there.
    void DespawnTrafficAround(engine::Vector3 place);

protected:
    void Tick() override;

private:
    engine::Ref<traffic::TrafficSignalCrossingChecker> _signalChecker; // on the player's bus
};

} // namespace gameflow
