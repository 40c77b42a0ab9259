/*
 * Leads the player through the milestones of the table, one at a time. What he does arrives
 * through OnTaskCompleted and moves his tasks from Active to Completed; ClaimTask pays one and
 * makes it Collected, and when all are, ClaimMilestone pays the milestone and starts the next. The
 * table holds the goals and MilestoneData the progress, joined by their ids, so Refresh has to
 * bring the record in line when the table or the record has changed from outside.
 */
#include "game/career/milestones/MilestoneManager.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/rewards/CreditReward.h"

#include <algorithm>

namespace career {

DATA_ASSET_CODE(MilestoneTable)

// --- The table ---

float TaskSO::GetTaskCompletionPercentage(int current) const {
    // A goal of 0 gives 0 and not a division by zero; 5 of 20 gives 0.25.
    return taskProgressCount > 0 ? engine::Clamp01(static_cast<float>(current) / static_cast<float>(taskProgressCount))
                                 : 0.0f;
}

const TaskSO* MilestoneSO::TryGetTask(const std::string& taskID) const {
    const auto found = std::ranges::find(tasks, taskID, &TaskSO::taskID);
    return found != tasks.end() ? &*found : nullptr;
}

const MilestoneTable& MilestoneTable::Get() { return *engine::Resources::Load<MilestoneTable>("Career/Milestones"); }

const MilestoneSO* MilestoneTable::Find(const std::string& milestoneID) const {
    const auto found = std::ranges::find(milestones, milestoneID, &MilestoneSO::milestoneID);
    return found != milestones.end() ? &*found : nullptr;
}

const MilestoneSO* MilestoneTable::FindNext(const std::string& milestoneID) const {
    const MilestoneSO* current = Find(milestoneID);
    // The milestones lie side by side in a vector, so the next is one pointer further. Null after
    // the last one and for an unknown id.
    return current && current != &milestones.back() ? current + 1 : nullptr;
}

// --- The record ---

void MilestoneData::Check(foundation::RecordCheck& check) {
    for (TaskData& task : taskDataList) {
        check.Range("currentProgress", task.currentProgress, 0);
        check.Member("taskState", task.taskState, TaskState::Active);
    }
}

// The pointer leads into taskDataList, which StartNewTask and FollowTable replace; look the task
// up again after either.
TaskData* MilestoneData::GetTaskData(const std::string& taskID) {
    auto& tasks = Instance()->taskDataList;
    const auto found = std::ranges::find(tasks, taskID, &TaskData::taskID);
    return found != tasks.end() ? &*found : nullptr;
}

// Those that wait to be claimed; collected ones are left out, unlike in GetFinishedTaskCount.
int MilestoneData::GetCompletedTaskCount() {
    return static_cast<int>(std::ranges::count(Instance()->taskDataList, TaskState::Completed, &TaskData::taskState));
}

int MilestoneData::GetFinishedTaskCount() {
    return static_cast<int>(std::ranges::count_if(
        Instance()->taskDataList, [](const TaskData& task) { return task.taskState != TaskState::Active; }));
}

// A task that can be claimed comes first, then the active one nearest to its goal: 3 of 4 goes
// before 5 of 20. Of equal ones the first in the list wins.
const TaskData* MilestoneData::GetHomeScreenTaskId(const MilestoneSO& milestone) {
    const TaskData* nearest = nullptr;
    float farthest = -1.0f;
    for (const TaskData& task : Instance()->taskDataList) {
        if (task.taskState == TaskState::Completed) {
            return &task;
        }
        const TaskSO* goal = milestone.TryGetTask(task.taskID);
        // A task that the table lacks gets -1, which isn't more than the starting value, so it
        // isn't chosen as nearest.
        const float share = goal ? goal->GetTaskCompletionPercentage(task.currentProgress) : -1.0f;
        if (task.taskState == TaskState::Active && share > farthest) {
            farthest = share;
            nearest = &task;
        }
    }
    const auto& all = Instance()->taskDataList;
    // With nothing to claim and nothing active, the last task is shown; null only for an empty
    // list.
    return nearest || all.empty() ? nearest : &all.back();
}

// How many he has claimed, of those that there are; whoever has begun the next one is ahead of a new record.
static auto GetStage(const MilestoneData& data) {
    // Pairs compare by the count first: 3 claimed with none begun is less than 3 with one begun,
    // and that less than 4. Ids that the table no longer has don't count.
    return std::pair(std::ranges::count_if(data.completedMilestoneIDs,
                                           [](const std::string& id) { return MilestoneTable::Get().Find(id); }),
                     !data.currentMilestoneID.empty());
}

void MilestoneData::ValidateOnlineData(const MilestoneData* cloudCopy) {
    if (!cloudCopy || GetStage(*cloudCopy) < GetStage(*Instance())) {
        return;
    }
    MilestoneData& own = *Instance();
    // A copy that is further on replaces the whole record, except isOldUser, which stays as it is
    // on this device.
    if (GetStage(*cloudCopy) > GetStage(own)) {
        const bool wasOldUser = own.isOldUser;
        own = *cloudCopy;
        own.isOldUser = wasOldUser;
    }
    // At the same stage the better value of each task wins. For the state that goes by the numeric
    // order of TaskState, so reordering the enum would change the outcome. Tasks unknown here are
    // passed over.
    for (const TaskData& task : cloudCopy->taskDataList) {
        if (TaskData* known = GetTaskData(task.taskID)) {
            known->currentProgress = std::max(known->currentProgress, task.currentProgress);
            known->taskState = std::max(known->taskState, task.taskState);
        }
    }
    Save();
    // The merge above leaves isMilestoneCompleted as it was; Refresh works it out again from the
    // tasks.
    MilestoneManager::Refresh();
}

// --- Reports ---

static void Log(const MilestoneSO& milestone, std::vector<std::string> more) {
    std::vector<std::string> names{"Milestone", engine::Format("MilestoneSet_{0}", milestone.logId)};
    names.insert(names.end(), more.begin(), more.end());
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(std::move(names)));
}

// What the reward is called and how much it is.
static std::pair<double, std::string> ResolveReward(const MilestoneReward& reward) {
    // A part is named only if there is neither cash nor gems. With both, one number is reported:
    // 500 cash and 5 gems give 505 as "cash_gem".
    if (reward.gemValue < 1) {
        return {reward.cashValue, reward.cashValue > 0                ? "cash"
                                  : !reward.customizationPart.empty() ? "customization_part"
                                                                      : "none"};
    }
    return reward.cashValue < 1 ? std::pair<double, std::string>{reward.gemValue, "gems"}
                                : std::pair<double, std::string>{reward.cashValue + reward.gemValue, "cash_gem"};
}

// --- What he does ---

void MilestoneManager::Start() {
    // A local static is set up once, so calling Start again adds no second listener, which would
    // count everything twice.
    [[maybe_unused]] static const engine::Token listener = OnTaskCompleted.Add(&MilestoneManager::HandleTaskCompleted);
}

const MilestoneSO* MilestoneManager::GetCurrentMilestone() {
    // Null when no milestone is under way, and also when the table no longer has the one in the
    // record.
    return MilestoneTable::Get().Find(MilestoneData::Instance()->currentMilestoneID);
}

static void Advance(const MilestoneSO& milestone, const TaskSO& goal, int amount) {
    TaskData* task = MilestoneData::GetTaskData(goal.taskID);
    // A task that is completed or collected takes no more progress, so it isn't reported as
    // finished again by later amounts.
    if (!task || task->taskState != TaskState::Active) {
        return;
    }
    // 18 of 20 and 5 more give 20. Nothing is saved in this function; its callers do that after
    // the last task.
    task->currentProgress = std::min(task->currentProgress + amount, goal.taskProgressCount); // never beyond it
    if (task->currentProgress >= goal.taskProgressCount) {
        task->taskState = TaskState::Completed;
        MilestoneManager::OnTaskFinished.Raise(goal);
        Log(milestone, {"Task", goal.taskName, "Completed"});
    }
}

void MilestoneManager::HandleTaskCompleted(TaskType type, int amount) {
    const MilestoneSO* milestone = GetCurrentMilestone();
    // Most of all this spares a write of the record when no task of the milestone asks for what
    // was done.
    if (!milestone || amount < 1 || std::ranges::count(milestone->tasks, type, &TaskSO::taskType) == 0) {
        return;
    }
    for (const TaskSO& task : milestone->tasks) {
        // Several tasks may be of one type; each gets the full amount, it isn't shared out.
        if (task.taskType == type) {
            Advance(*milestone, task, amount);
        }
    }
    MilestoneData::Save();
}

// Credits what was done before the milestone began: for tasks marked isEarlierCounted, and for an
// old user for each task whose type has a resolver. It works through Advance, so a task can be
// completed the moment it starts.
void MilestoneManager::ResolveTasks(const MilestoneSO& milestone) {
    for (const TaskSO& task : milestone.tasks) {
        const auto resolver = TaskResolvers.find(task.taskType);
        if ((task.isEarlierCounted || MilestoneData::Instance()->isOldUser) && resolver != TaskResolvers.end()) {
            if (const int amount = resolver->second(); amount > 0) {
                Advance(milestone, task, amount);
            }
        }
    }
}

// --- From one milestone to the next ---

void MilestoneManager::StartNewTask(const MilestoneSO* milestone) {
    // Null ends the row: the record then names no milestone and has no tasks.
    const auto record = MilestoneData::Instance();
    record->currentMilestoneID = milestone ? milestone->milestoneID : "";
    record->isMilestoneCompleted = false;
    record->taskDataList.clear();
    if (milestone) {
        for (const TaskSO& task : milestone->tasks) {
            record->taskDataList.push_back({task.taskID});
        }
        // Needs the entries made above, since Advance ignores a task that isn't in the record.
        ResolveTasks(*milestone);
        Log(*milestone, {"Impression"});
        OnMilestoneStarted.Raise(milestone->milestoneID);
    }
    MilestoneData::Save();
}

static bool AreAllCollected() {
    // Also true for an empty list.
    return std::ranges::all_of(MilestoneData::Instance()->taskDataList,
                               [](const TaskData& each) { return each.taskState == TaskState::Collected; });
}

// Those that he works on, as the table has them now. The one that he still had to do may have gone.
static void FollowTable(const MilestoneSO& milestone) {
    // Built apart and put in place at the end, because GetTaskData still searches the old list
    // meanwhile. Tasks that the table dropped fall away, and new ones begin at 0.
    std::vector<TaskData> tasks;
    for (const TaskSO& goal : milestone.tasks) {
        const TaskData* known = MilestoneData::GetTaskData(goal.taskID);
        TaskData task = known ? *known : TaskData{goal.taskID};
        task.currentProgress = std::min(task.currentProgress, goal.taskProgressCount);
        if (task.taskState != TaskState::Collected) {
            // Decided anew in both directions: 8 of 10 is completed when the goal falls to 5, and
            // 10 of 10 is active again when it rises to 15. Collected tasks are left out, or they
            // could be paid twice.
            task.taskState = task.currentProgress >= goal.taskProgressCount ? TaskState::Completed : TaskState::Active;
        }
        tasks.push_back(task);
    }
    MilestoneData::Instance()->taskDataList = std::move(tasks);
    MilestoneData::Instance()->isMilestoneCompleted = AreAllCollected();
    MilestoneData::Save();
}

// Safe to repeat: a milestone under way is only matched with the table. Otherwise the first one in
// table order that isn't claimed begins, which also serves a new player and one who had finished
// all before the table grew.
void MilestoneManager::Refresh() {
    if (const MilestoneSO* current = GetCurrentMilestone()) {
        return FollowTable(*current);
    }
    const auto& done = MilestoneData::Instance()->completedMilestoneIDs;
    const auto& all = MilestoneTable::Get().milestones;
    const auto next = std::ranges::find_if(
        all, [&done](const MilestoneSO& milestone) { return std::ranges::count(done, milestone.milestoneID) == 0; });
    if (next != all.end()) {
        StartNewTask(&*next);
    }
}

// --- Claims ---

std::vector<ui::RewardData> MilestoneManager::ClaimTask(const std::string& taskID) {
    const MilestoneSO* milestone = GetCurrentMilestone();
    const TaskSO* goal = milestone ? milestone->TryGetTask(taskID) : nullptr;
    const TaskData* task = MilestoneData::GetTaskData(taskID);
    // A second claim finds the task Collected and returns no cards.
    if (!goal || !task || task->taskState != TaskState::Completed) {
        return {};
    }
    // Given to CreditReward, so that the mark goes with the payment. The flag has to be worked out
    // after the state is set, or the last task would leave it false.
    const auto collect = [&taskID](PlayerData&) {
        MilestoneData::InOneWrite([&taskID] {
            MilestoneData::GetTaskData(taskID)->taskState = TaskState::Collected;
            MilestoneData::Instance()->isMilestoneCompleted = AreAllCollected();
        });
    };
    const Credited credited = CreditReward(
        {.amounts = {goal->reward},
         .arg = ResourceArg::ItemTypeAndID("MilestoneTask", std::string(engine::ToText(goal->reward.itemBuyValue))),
         .alongside = collect});
    Log(*milestone, {"Task", goal->taskName, "Claimed"});
    // Set by the collect function above, so this must come after CreditReward; it reports the
    // milestone with its last claimed task.
    if (MilestoneData::Instance()->isMilestoneCompleted) {
        const auto [amount, type] = ResolveReward(milestone->milestoneReward);
        Log(*milestone, {"Task", "MilestoneReward", "Completed"});
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::MilestoneReachedEventArgs{milestone->milestoneID, "completed", amount, type});
    }
    return credited.cards;
}

std::vector<ui::RewardData> MilestoneManager::ClaimMilestone() {
    const MilestoneSO* milestone = GetCurrentMilestone();
    // StartNewTask clears this flag during the claim, so a second call pays nothing.
    if (!milestone || !MilestoneData::Instance()->isMilestoneCompleted) {
        return {};
    }
    ICurrencyResolver::Items amounts;
    // Only amounts above 0 go in, so a reward may be a part alone.
    if (milestone->milestoneReward.cashValue > 0) {
        amounts.push_back(ItemBuyValueData::Cash(milestone->milestoneReward.cashValue));
    }
    if (milestone->milestoneReward.gemValue > 0) {
        amounts.push_back(ItemBuyValueData::Gems(milestone->milestoneReward.gemValue));
    }
    const auto goOn = [milestone](PlayerData&) {
        MilestoneData::InOneWrite([milestone] {
            // Listed as claimed before the next one starts, so that listeners of
            // OnMilestoneStarted find it there. After the last milestone FindNext gives null, and
            // none is under way.
            MilestoneData::Instance()->completedMilestoneIDs.push_back(milestone->milestoneID);
            StartNewTask(MilestoneTable::Get().FindNext(milestone->milestoneID));
        });
    };
    std::vector<Gift> things;
    if (const std::string& part = milestone->milestoneReward.customizationPart; !part.empty()) {
        things.push_back({GiftKind::BusPart, part});
    }
    const Credited credited = CreditReward({.amounts = amounts,
                                            .things = things,
                                            .arg = ResourceArg::ItemTypeAndID(milestone->milestoneID, "Milestone"),
                                            .alongside = goOn});
    // By now the record may name the next milestone. The pointer leads into the table and still
    // means the claimed one, so don't call GetCurrentMilestone again for these reports.
    const auto [amount, type] = ResolveReward(milestone->milestoneReward);
    Log(*milestone, {"Task", "MilestoneReward", "Claimed"});
    auto& reports = analytics::AnalyticsManagerWrapper::GetInstance();
    reports.LogEvent(analytics::MilestoneClaimedEventArgs{milestone->milestoneID, "claimed", amount, type});
    reports.LogEvent(analytics::RewardGrantedEventArgs{"milestone", type, amount, "claimed"});
    OnMilestoneClaimed.Raise(milestone->milestoneID);
    return credited.cards;
}

} // namespace career
