#pragma once
// LanesBeside: what lies beside a waypoint on level ground: the next lane, or the other half of the road. Each place is
// looked at once for all drivers, and again when the road graph has changed.

#include "game/traffic/graph/IPathQueryService.h"

namespace ai_vehicles {

// The waypoint beside this one in the next lane, whether the graph links both or not.
int FindLevelLane(const traffic::IPathQueryService& roads, int waypoint, traffic::LaneSide side);

// Metres of asphalt that belong to those who come the other way; 0 behind a median.
float FindOncomingWidth(const traffic::IPathQueryService& roads, int waypoint);

} // namespace ai_vehicles
