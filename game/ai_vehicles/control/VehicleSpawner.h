#pragma once
// VehicleSpawner: the template "Traffic/Vehicle Spawner": a traffic spawn system that puts all kinds of driven vehicles
// on the road, as often as content/World/Vehicles.json says.

namespace ai_vehicles {

void RegisterVehicleSpawner();

} // namespace ai_vehicles
