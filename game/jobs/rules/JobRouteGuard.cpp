/*
 * Checks that the route graph joins a job's two cities before the ride goes ahead. It refuses only
 * when a search was made and found nothing; without a map it warns and lets the job pass.
 */
#include "game/jobs/rules/JobRouteGuard.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/map/RouteInfo.h"

using engine::Format;
using engine::ToText;
using foundation::GameDebug;

namespace jobs {

bool JobRouteGuard::CanDrive(engine::Ref<world::RouteInfo> routeInfo, world::TerrainID source,
                             world::TerrainID destination, int noOfTerrains) {
    // This must come before the search, which needs the map.
    if (!routeInfo) {
        GameDebug::LogWarning(Format("[RouteGen] JobRouteGuard: RouteInfo is null — cannot pre-check {0} -> {1}, "
                                     "allowing the job through.",
                                     ToText(source), ToText(destination)));
        return true;
    }
    // The path is needed only for the call and is dropped afterwards; what counts is whether one
    // exists.
    world::NodePath path;
    if (routeInfo->TryGetPathInstant(source, destination, path)) {
        return true;
    }
    // The number of terrains plays no part in the decision and appears only in this message.
    GameDebug::LogError(Format("[RouteGen] JOB REFUSED: no route between {0} and {1} ({2} terrains requested). This "
                               "pair should never have reached a card — check the "
                               "[RegionJobPoolBuilder]/[LayeredCityPoolBuilder] drop warnings and whether both cities "
                               "have a TerrainItem in the route graph.",
                               ToText(source), ToText(destination), noOfTerrains));
    return false;
}

} // namespace jobs
