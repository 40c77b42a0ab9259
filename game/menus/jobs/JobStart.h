#pragma once
// JobStart: what stands between a chosen job and its ride. Each of these tells the player what is in the way.

#include "game/gameflow/GameData.h"

#include <functional>

namespace jobs {
struct JobOrder;
}
namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

// Begins at once where no advertisement is due. Only a job that pays for one needs it to be seen; with `isOverdue` any
// other one shows one, and begins in any case.
void WatchAdFor(const jobs::JobLevelData& job, bool isOverdue, const std::function<void()>& begin);
bool CanDrive(ui::CanvasScreenControllerSO& screens, const jobs::JobLevelData& job);
// Whoever left a ride on the way is told that it ends with the next one; `goOn` when he takes that.
void CheckLeftRide(ui::CanvasScreenControllerSO& screens, const std::function<void()>& goOn);
// Warns of a worn bus, with a way to the garage; `goOn` where it still runs.
void CheckBus(ui::CanvasScreenControllerSO& screens, const std::string& busID, const std::function<void()>& goOn);

// --- Contracts: from the board to the ticket, the confirmation and the ride ---

// A driver has no price to set: with only one bus for him he sets out at once.
void OpenTicket(ui::CanvasScreenControllerSO& screens, const jobs::JobOrder& order);
bool HasOneBus(const jobs::JobLevelData& job);
bool NeedsAd(const jobs::JobLevelData& job);
// The ride begins, or the driver is sent; else the player reads what is in the way, and can mend his bus. Nobody
// watches an advertisement for a ride that can't begin.
void TakeOrder(ui::CanvasScreenControllerSO& screens, const jobs::JobOrder& order,
               const std::function<void()>& onRepaired = {}, gameflow::GameType type = gameflow::GameType::Job);

} // namespace menus
