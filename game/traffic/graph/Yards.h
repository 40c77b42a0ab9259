#pragma once
// Lanes of yards beside the road: slip roads, and the bays of stands, fuel stations and workshops.

#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

namespace traffic {

inline int GetYardTag() { return WaypointSystemRegistry::Get("Vehicle")->TagBit("ServiceLane"); }

inline bool IsInYard(const IPathSystem& roads, int waypoint) {
    const RuntimeWaypoint* lane = roads.TryGetWaypoint(waypoint);
    return lane && (lane->tags & GetYardTag()) != 0;
}

} // namespace traffic
