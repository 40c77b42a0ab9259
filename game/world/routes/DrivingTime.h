#pragma once
// DrivingTime: how long a bus is on its way over the tiles of a route, from the bay where it begins to the one where it
// ends. Its driver keeps to the limits, slows down for bends, and waits at signals and toll booths. So the card of a
// job knows what the ride will take before any of its tiles is built.

#include "game/world/routes/TerrainGenData.h"

#include <span>

namespace world {

float EstimateDriving(std::span<const TerrainGenData> route); // seconds

} // namespace world
