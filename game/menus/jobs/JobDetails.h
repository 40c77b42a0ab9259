#pragma once
// JobDetails: the paper beside the board, with all about the chosen job.

#include "game/ui/ride/RouteLine.h"
#include "game/world/ids/WorldIds.h"

namespace engine {
class Label;
class SceneObject;
} // namespace engine
namespace jobs {
struct JobLevelData;
}

namespace menus {

// Takes the place of what stood there before. For a hired driver it names his bus, and what he brings home.
void ShowJobDetails(engine::SceneObject& column, const jobs::JobLevelData& job, bool isForDriver = false);

// The way as a line, with the names of its ends.
ui::RouteLine& AddJobWay(engine::SceneObject& column, world::TerrainID source, world::TerrainID destination,
                         bool hasRestStop);

// "You get", and the sum. Returns that one's text.
engine::Label& AddPayLine(engine::SceneObject& column);

} // namespace menus
