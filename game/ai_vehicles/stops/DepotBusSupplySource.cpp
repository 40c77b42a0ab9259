/*
 * Counts the registered vehicles of the bus kind on each poll and asks the spawn system for that
 * kind while they are fewer than _targetDepotBuses. With the default of 4, three buses lead to a
 * request and four don't.
 */
#include "game/ai_vehicles/stops/DepotBusSupplySource.h"

#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <algorithm>

namespace ai_vehicles {

COMPONENT_CODE(DepotBusSupplySource)

void DepotBusSupplySource::Poll(IVehicleDispatcher& /*dispatcher*/) {
    const engine::Ref<traffic::TrafficSpawnSystem> spawner = GetComponent<traffic::TrafficSpawnSystem>();
    const int kind = GetAgentMask(world::VehicleKind::Bus);
    const auto isBus = [kind](const VehicleRegistry::Brain& brain) { return brain->GetAgentType() == kind; };
    if (spawner && std::ranges::count_if(VehicleRegistry::GetAll(), isBus) < _targetDepotBuses) {
        spawner->AskFor(kind);
    }
}

} // namespace ai_vehicles
