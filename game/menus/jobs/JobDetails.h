#pragma once
// JobDetails: the paper beside the board, with all about the chosen job.

namespace engine {
class SceneObject;
}
namespace jobs {
struct JobLevelData;
}

namespace menus {

// Takes the place of what stood there before.
void ShowJobDetails(engine::SceneObject& column, const jobs::JobLevelData& job);

} // namespace menus
