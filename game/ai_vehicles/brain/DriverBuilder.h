#pragma once
// Templates of traffic: all kinds of vehicles with somebody at the wheel, calm or hurried.
//
//   SceneObject& car = Instantiate(*LoadTrafficTemplate(VehicleKind::Saloon), place, rotation);
//   car.GetComponent<BehaviourTreeVehicleBrain>()->OnSpawned(waypoint, player);

#include "engine/scene/SceneObject.h"
#include "game/world/vehicles/RoadVehicles.h"

namespace ai_vehicles {

engine::Ref<engine::SceneObject> LoadTrafficTemplate(world::VehicleKind kind);
void RegisterTrafficTemplates();

// What kind of agent a vehicle is for the road graph.
int GetAgentMask(world::VehicleKind kind);

} // namespace ai_vehicles
