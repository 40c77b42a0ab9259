/*
 * Lists the steps that register the traffic code and its commands.
 */
#include "game/foundation/Registration.h"
#include "game/traffic/gps/TileMap.h"
#include "game/traffic/graph/RuntimePathMergeGizmos.h"
#include "game/traffic/graph/WaypointBlocker.h"
#include "game/traffic/movers/ObstacleAvoidanceDebugger.h"
#include "game/traffic/tiles/TileControls.h"
#include "game/traffic/tiles/TilePaths.h"

namespace traffic {

// Without `extern` a constant at namespace scope is visible in its own source file only, and
// nothing else could link to it.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(TilePaths::Register), STEP(TileControls::Register), STEP(WaypointBlocker::FitRoadBlocks),
                       STEP(TileMap::Register), STEP(RuntimePathMergeGizmos::AddCommand),
                       STEP(ObstacleAvoidanceDebugger::AddCommand)},
};

} // namespace traffic
