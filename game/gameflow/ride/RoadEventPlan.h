#pragma once
// RoadEventPlan: which events a ride has met or still has before it. It is kept with the ride, so that whoever goes on
// with it finds them where they were.

#include "engine/core/Fields.h"

#include <string>
#include <vector>

namespace gameflow {

struct PlacedRoadEvent {
    std::string tile;
    int point = 0;     // among those of the tile that don't always have one
    std::string event; // its template's path
    RECORD(PlacedRoadEvent, tile, point, event)
};

struct RoadEventPlan {
    std::vector<std::string> plannedTiles; // that are still owed one
    int carried = 0;                       // for which their own tile had no place
    std::vector<PlacedRoadEvent> placed;
    RECORD(RoadEventPlan, plannedTiles, carried, placed)
};

} // namespace gameflow
