#pragma once
// Connects the lamps of a bus with its switches and pedals.

#include "engine/vehicle/VehicleLights.h"
#include "game/world/builders/BusAssembly.h"

namespace vehicle {

engine::VehicleLights& AddBusLamps(const world::Bus& bus);

} // namespace vehicle
