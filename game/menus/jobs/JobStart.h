#pragma once
// JobStart: what stands between a chosen job and its ride. Each of these tells the player what is in the way.

#include "game/gameflow/GameData.h"

#include <functional>

namespace facilities {
struct BusConditionStatus;
}
namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

// Begins at once where no advertisement is due. Only a job that pays for one needs it to be seen; with `isOverdue` any
// other one shows one, and begins in any case.
void WatchAdFor(const jobs::JobLevelData& job, bool isOverdue, const std::function<void()>& begin);
bool CanDrive(ui::CanvasScreenControllerSO& screens, const jobs::JobLevelData& job);
// With a way to the garage, and, where the bus still runs, one on.
void WarnOfCondition(ui::CanvasScreenControllerSO& screens, const facilities::BusConditionStatus& bus,
                     const std::function<void()>& driveOn);
// In the player's own bus. Loads the ride's scene. Nobody watches an advertisement for a ride that can't begin.
void DriveContract(ui::CanvasScreenControllerSO& screens, const jobs::JobLevelData& job, gameflow::GameType type,
                   bool isAdOverdue = false);

} // namespace menus
