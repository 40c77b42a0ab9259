#pragma once
// Templates of AI vehicles: all kinds of RoadVehicles.h with body, wheels, lamps, sounds and senses, but without a
// driver.
//
//   SceneObject& car = Instantiate(*LoadVehicleTemplate(VehicleKind::Saloon), place, rotation);
//   car.AddComponent<PathFollowingDriver>();
//
// Each copy has its own paint and top speed.

#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/physics/VehicleConfig.h"
#include "game/world/vehicles/RoadVehicles.h"

namespace ai_vehicles {

engine::Ref<engine::SceneObject> LoadVehicleTemplate(world::VehicleKind kind);
engine::Ref<engine::SceneObject> LoadTruckWithTrailerTemplate();
void RegisterVehicleTemplates();

// The same for a template that gets more than that.
void BuildVehicle(engine::SceneObject& root, world::VehicleKind kind);

// How vehicles of a kind drive, by content/World/Vehicles.json and their shape.
VehiclePerformanceProfile MakePerformance(world::VehicleKind kind);

} // namespace ai_vehicles
