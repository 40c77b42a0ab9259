#pragma once
// MilestoneManager: the goals of the player's career. Whoever lets him do something that counts says so, whether
// anybody listens or not:
//
//   MilestoneManager::OnTaskCompleted.Raise(TaskType::BuyCity, 1);
//
// MilestoneData: how far he has come. One milestone is worked on at a time. A task that has reached its target can be
// claimed; once all are, so can the milestone, and the next one begins.

#include "engine/core/Event.h"
#include "game/career/milestones/MilestoneSO.h"
#include "game/foundation/saving/SaveRecord.h"

#include <functional>
#include <string>
#include <vector>

namespace ui {
struct RewardData;
}

namespace career {

GAME_ENUM(TaskState, int, Active, Completed, Collected)

struct TaskData {
    std::string taskID;
    std::int32_t currentProgress = 0;
    TaskState taskState = TaskState::Active;
    RECORD(TaskData, taskID, currentProgress, taskState)
};

struct MilestoneData : foundation::SaveRecord<MilestoneData> {
    static constexpr RecordFile file{Slot::MilestoneSaveData, 2025, "the first milestone"};

    std::vector<std::string> completedMilestoneIDs; // in the order in which they were claimed
    std::string currentMilestoneID;                 // none after the last
    std::vector<TaskData> taskDataList;             // of the current one
    bool isOldUser = false;
    bool isMilestoneCompleted = false; // all tasks were claimed, and its own reward waits
    RECORD(MilestoneData, completedMilestoneIDs, currentMilestoneID, taskDataList, isOldUser, isMilestoneCompleted)

    void Check(foundation::RecordCheck& check);

    static TaskData* GetTaskData(const std::string& taskID);
    static int GetCompletedTaskCount(); // those that can be claimed now
    static int GetFinishedTaskCount();  // and those that were
    static bool IsAnyTaskCompleted() { return GetCompletedTaskCount() > 0; }
    // What the home screen tells of: one that can be claimed, else the one that is nearest to it.
    static const TaskData* GetHomeScreenTaskId(const MilestoneSO& milestone);

    // Takes over what another device of the same player has reached, task by task while both are at the same milestone:
    // what was claimed there can't be claimed again. Null changes nothing.
    static void ValidateOnlineData(const MilestoneData* cloudCopy);
};

class MilestoneManager {
public:
    static inline engine::Event<TaskType, int /*amount*/> OnTaskCompleted;

    static inline engine::Event<const std::string& /*milestone*/> OnMilestoneStarted;
    static inline engine::Event<const TaskSO&> OnTaskFinished; // it can be claimed
    static inline engine::Event<const std::string& /*milestone*/> OnMilestoneClaimed;

    // How much of a kind of task the player has done so far, for those that count it. Each folder answers for what its
    // records know.
    static inline std::map<TaskType, std::function<int()>> TaskResolvers;

    // Listens from now on.
    static void Start();
    // Begins the first milestone, and follows tables that have changed since the last start. The menu calls it.
    static void Refresh();

    static const MilestoneSO* GetCurrentMilestone(); // null when all are done

    // Both pay once, in one write, and return the cards; nothing for what can't be claimed.
    static std::vector<ui::RewardData> ClaimTask(const std::string& taskID);
    static std::vector<ui::RewardData> ClaimMilestone();

private:
    static void HandleTaskCompleted(TaskType type, int amount);
    static void StartNewTask(const MilestoneSO* milestone);
    static void ResolveTasks(const MilestoneSO& milestone);
};

} // namespace career
