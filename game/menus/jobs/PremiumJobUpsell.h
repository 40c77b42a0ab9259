#pragma once
// PremiumJobUpsell: a player who takes a plain quick job is told when the board has a better paid one, to be had for an
// advertisement.

#include <functional>

namespace jobs {
struct JobLevelData;
}
namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

// False when there is none; else it asks, and gives the job that he chooses.
bool TryShowPremiumJobUpsell(ui::CanvasScreenControllerSO& screens, const jobs::JobLevelData& regular,
                             const std::function<void(const jobs::JobLevelData&)>& take);

} // namespace menus
