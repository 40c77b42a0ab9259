#pragma once
// RoadBus: the inside of the road's buses, for those who get in. Doorway, steps and floor are those of a city bus.

#include "game/world/builders/BusDesign.h"

namespace world {

const BusMeasures& GetRoadBusMeasures();

// Where nobody is painted: hips of those who sit there and look forward; row by row from the front.
std::vector<engine::Vector3> GetRoadBusSeats();

} // namespace world
