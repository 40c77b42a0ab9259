#pragma once
// BusInterior: puts onto a bus what its passengers need: the crowd's place before the door, its steps, the rows of
// seats or berths, the ways between them and the luggage hold.

#include "game/world/builders/BusBuilder.h"

namespace engine {
class SceneObject;
}

namespace people {

void AddBusInterior(engine::SceneObject& bus, const world::BusModel& model);
// For a bus of another build. Seats are the places of hips, looking forward.
void AddBusInterior(engine::SceneObject& bus, const world::BusMeasures& measures,
                    const std::vector<engine::Vector3>& seats);

// Every bus of the player gets one from now on.
void FitPlayerBuses();

} // namespace people
