/*
 * Marks the first item of the present kind as completed, or counts one more job, and saves the
 * shared record each time, even without a matching item.
 */
#include "game/jobs/records/SpecialJobSaveData.h"

#include <algorithm>

namespace jobs {

void SpecialJobSaveData::OnSpecialJobCompleted() {
    SpecialJobSaveData& record = *Instance();
    const auto item =
        std::ranges::find(record.specialJobItems, record.specialJobLevelType, &SpecialJobSaveItem::specialJobLevelType);
    if (item != record.specialJobItems.end()) {
        item->isCompleted = true;
    }
    Save();
}

void SpecialJobSaveData::AddJobsCount() {
    ++Instance()->noOfJobsCompleted;
    Save();
}

} // namespace jobs
