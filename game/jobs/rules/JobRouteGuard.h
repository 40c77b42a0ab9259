#pragma once
// JobRouteGuard: the last look at a job before its ride is loaded: a road must join its two cities.

#include "engine/core/Object.h"
#include "game/world/ids/WorldIds.h"

namespace world {
class RouteInfo;
}

namespace jobs {

struct JobRouteGuard {
    // Without a map every job may go.
    static bool CanDrive(engine::Ref<world::RouteInfo> routeInfo, world::TerrainID source, world::TerrainID destination,
                         int noOfTerrains);
};

} // namespace jobs
