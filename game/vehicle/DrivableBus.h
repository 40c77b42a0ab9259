#pragma once
// Gives a model of a bus what it needs to be driven: a body, wheels on its hubs, engine, gearbox,
// input and sounds.

#include "engine/vehicle/VehicleController.h"
#include "game/world/builders/BusAssembly.h"

namespace vehicle {

// The engine stays off until the driver starts it.
engine::VehicleController& MakeDrivable(const world::Bus& bus);

} // namespace vehicle
