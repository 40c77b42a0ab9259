#pragma once
// JobDetails: the paper beside the board, with all about the chosen job.

#include "game/ui/ride/RouteLine.h"
#include "game/world/ids/WorldIds.h"

namespace engine {
class SceneObject;
}
namespace jobs {
struct JobLevelData;
}

namespace menus {

// Takes the place of what stood there before. For a hired driver it names his bus, and what he brings home.
void ShowJobDetails(engine::SceneObject& column, const jobs::JobLevelData& job, bool isForDriver = false);

// The way as a line, with the names of its ends.
ui::RouteLine& AddJobWay(engine::SceneObject& column, world::TerrainID source, world::TerrainID destination,
                         bool hasRestStop);

} // namespace menus
