#pragma once
// SpecialJobSaveData: the record of special jobs, which open in ways of their own.

#include "game/foundation/saving/SaveRecord.h"

#include <vector>

namespace jobs {

// How the present special job opens.
GAME_ENUM(SpecialJobLevelType, int, Free, WatchAnAd, PlayThreeJobs, Timer)

struct SpecialJobSaveItem {
    SpecialJobLevelType specialJobLevelType = SpecialJobLevelType::Free;
    bool isCompleted = false;
    RECORD(SpecialJobSaveItem, specialJobLevelType, isCompleted)
};

struct SpecialJobSaveData : foundation::SaveRecord<SpecialJobSaveData> {
    static constexpr RecordFile file{Slot::SpecialJobSaveData, 2022, "no special jobs"};

    SpecialJobLevelType specialJobLevelType = SpecialJobLevelType::Free;
    std::vector<SpecialJobSaveItem> specialJobItems;
    std::int32_t noOfJobsCompleted = 0; // towards the present one
    RECORD(SpecialJobSaveData, specialJobLevelType, specialJobItems, noOfJobsCompleted)

    void Check(foundation::RecordCheck& check) {
        check.Member("specialJobLevelType", specialJobLevelType, SpecialJobLevelType::Free);
        check.Range("noOfJobsCompleted", noOfJobsCompleted, 0);
    }

    static void OnSpecialJobCompleted(); // the present one
    static void AddJobsCount();
};

} // namespace jobs
