#pragma once
// VehicleBuilder: simple vehicles that stand at the kerb. Of the town's material, at y = 0, looking along +z.

#include "engine/core/Enum.h"
#include "game/world/builders/Model.h"

namespace world {

GAME_ENUM(ParkedVehicle, int, Rickshaw, Car, Scooter, Truck)

Model BuildParkedVehicle(ParkedVehicle kind, std::uint32_t seed);

} // namespace world
