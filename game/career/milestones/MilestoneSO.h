#pragma once
// MilestoneSO, TaskSO: the goals of the career, as content/Career/Milestones.json lists them in their order: a handful
// of tasks, each with its pay, and a reward for all of them. tools/make-career-tables writes the list.

#include "engine/assets/DataAsset.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/career/milestones/TaskType.h"

#include <string>
#include <vector>

namespace career {

struct TaskSO {
    std::string taskID; // in the player's record, for good
    std::string taskName;
    std::string taskDescription;
    std::string taskIcon; // of ui::Icon
    TaskType taskType = TaskType::CompleteJob;
    int taskProgressCount = 1;
    ItemBuyValueData reward;
    std::string redirect;          // the screen where he can do it; none for what is done on the road
    int redirectTab = -1;          // of that screen
    bool isEarlierCounted = false; // what he has done before the milestone began
    RECORD(TaskSO, taskID, taskName, taskDescription, taskIcon, taskType, taskProgressCount, reward, redirect,
           redirectTab, isEarlierCounted)

    float GetTaskCompletionPercentage(int current) const; // 0..1
};

struct MilestoneReward {
    int cashValue = 0;
    int gemValue = 0;
    std::string customizationPart; // for the first of his buses that can wear it, as GiftKind::BusPart names it
    RECORD(MilestoneReward, cashValue, gemValue, customizationPart)
};

struct MilestoneSO {
    std::string milestoneID;
    std::string displayName;
    MilestoneReward milestoneReward;
    std::vector<TaskSO> tasks;
    int logId = 0; // in reports
    RECORD(MilestoneSO, milestoneID, displayName, milestoneReward, tasks, logId)

    const TaskSO* TryGetTask(const std::string& taskID) const;
};

class MilestoneTable : public engine::DataAsset {
    DATA_ASSET(MilestoneTable, DataAsset)

public:
    std::vector<MilestoneSO> milestones;
    FIELDS(milestones)

    static const MilestoneTable& Get();
    const MilestoneSO* Find(const std::string& milestoneID) const;
    // The one after it; none after the last.
    const MilestoneSO* FindNext(const std::string& milestoneID) const;
};

} // namespace career
