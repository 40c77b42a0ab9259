#pragma once

#include "game/traffic/graph/RuntimeWaypoint.h"

namespace ai_vehicles {

// Console commands that put AI vehicles on the road and show what their drivers think.
void AddTrafficCommands();

// For commands that are told a place: the nearest waypoint of a lane. Throws std::invalid_argument when there is none.
traffic::RuntimeWaypoint FindLane(engine::Vector3 place);

} // namespace ai_vehicles
