/*
 * Drives the career's milestones from outside: a test raises OnTaskCompleted with a type and a
 * count, the progress lands in MilestoneData, and rewards are claimed task by task and then for
 * the milestone, which makes the next one current. Manager and data are reached through static
 * calls, so the steps share one record and their order matters. The fixture calls Refresh first,
 * as it chooses the current milestone and fits the task list to the table.
 */
#include "game/career/milestones/MilestoneManager.h"
#include "game/ui/rewards/RewardData.h"
#include "tests/game/career/CareerTest.h"

#include <gtest/gtest.h>

#include <set>

namespace career {

class MilestoneTest : public CareerTest {
protected:
    MilestoneTest() { MilestoneManager::Refresh(); }
    static TaskState GetState(const std::string& task) { return MilestoneData::GetTaskData(task)->taskState; }
    // Raises each task's full count and leaves the rewards unclaimed. A milestone must be current,
    // as its table entry is dereferenced.
    static void Finish() { // the current one
        const std::string milestone = MilestoneData::Instance()->currentMilestoneID;
        for (const TaskSO& task : MilestoneTable::Get().Find(milestone)->tasks) {
            MilestoneManager::OnTaskCompleted.Raise(task.taskType, task.taskProgressCount);
        }
    }
};

TEST_F(MilestoneTest, ATaskPaysOnceAndTheLastOneOpensTheReward) {
    EXPECT_EQ(MilestoneData::GetFinishedTaskCount(), 0); // nothing is given to a newcomer
    const int cash = PlayerData::Instance()->cash;
    MilestoneManager::OnTaskCompleted.Raise(TaskType::CompleteJob, 1);
    EXPECT_TRUE(MilestoneManager::ClaimTask("1.1").empty()); // too early
    // 1 + 5 would be 6, but 1.1 stops at its target of 2.
    MilestoneManager::OnTaskCompleted.Raise(TaskType::CompleteJob, 5);
    EXPECT_EQ(MilestoneData::GetTaskData("1.1")->currentProgress, 2); // never beyond its target
    EXPECT_EQ(MilestoneManager::ClaimTask("1.1").size(), 1u);
    EXPECT_TRUE(MilestoneManager::ClaimTask("1.1").empty());
    EXPECT_EQ(PlayerData::Instance()->cash, cash + 3'000);
    Restart(); // the game was killed
    EXPECT_EQ(GetState("1.1"), TaskState::Collected);
    EXPECT_EQ(PlayerData::Instance()->cash, cash + 3'000);
    Finish();
    EXPECT_TRUE(MilestoneManager::ClaimMilestone().empty());
    for (const char* task : {"1.2", "1.3", "1.4"}) {
        EXPECT_FALSE(MilestoneManager::ClaimTask(task).empty()) << task;
    }
    // Read after the task rewards, so the 3 gems are the milestone's alone.
    const int gems = PlayerData::Instance()->gems;
    EXPECT_FALSE(MilestoneManager::ClaimMilestone().empty());
    EXPECT_TRUE(MilestoneManager::ClaimMilestone().empty());
    EXPECT_EQ(PlayerData::Instance()->gems, gems + 3);
    EXPECT_EQ(MilestoneData::Instance()->currentMilestoneID, "Milestone2");
}

TEST_F(MilestoneTest, TheCareerCanBeWalkedToItsEnd) {
    for (const MilestoneSO& milestone : MilestoneTable::Get().milestones) {
        ASSERT_EQ(MilestoneData::Instance()->currentMilestoneID, milestone.milestoneID);
        Finish();
        for (const TaskSO& task : milestone.tasks) {
            ASSERT_FALSE(MilestoneManager::ClaimTask(task.taskID).empty()) << task.taskID;
        }
        ASSERT_FALSE(MilestoneManager::ClaimMilestone().empty());
    }
    EXPECT_EQ(MilestoneManager::GetCurrentMilestone(), nullptr);
    MilestoneManager::OnTaskCompleted.Raise(TaskType::CompleteJob, 1);
    // With an empty ID, Refresh looks for the next milestone, as begin uses it below; here all are
    // completed and it must find none.
    MilestoneManager::Refresh();
    EXPECT_TRUE(MilestoneData::Instance()->currentMilestoneID.empty()); // it doesn't begin again
}

TEST_F(MilestoneTest, WhatWasDoneBeforeCountsWhereItCanBeDoneOnlyAFewTimes) {
    // The resolver tells how much was done already; this one reports a driver without hiring any.
    // The table is static, so the old entry is put back at the end.
    const auto before = std::exchange(MilestoneManager::TaskResolvers[TaskType::HireDriver], [] { return 1; });
    PlayerData::Instance()->noOfJobFinished = 4; // the tutorial, two quick jobs and a contract
    PlayerData::Instance()->noOfQuickJobsFinished = 2;
    // Puts the record between two milestones: the last one done, none current. Refresh then picks
    // the next and credits earlier deeds, so the job counts have to be set before.
    const auto begin = [](const char* last) {
        MilestoneData::Instance()->completedMilestoneIDs.emplace_back(last);
        MilestoneData::Instance()->currentMilestoneID.clear();
        MilestoneManager::Refresh();
    };
    begin("Milestone1");
    EXPECT_EQ(MilestoneData::GetTaskData("2.1")->currentProgress, 1) << "his first contract";
    begin("Milestone2");
    EXPECT_EQ(GetState("3.4"), TaskState::Completed);
    EXPECT_EQ(MilestoneData::GetTaskData("3.1")->currentProgress, 0) << "it has counted already";
    MilestoneManager::TaskResolvers[TaskType::HireDriver] = before;
}

TEST_F(MilestoneTest, ARecordFollowsTheTable) {
    // Refresh drops "gone", adds 1.1, 1.3 and 1.4, and finishes 1.2, whose 500 reaches the target
    // although it was saved as Active.
    MilestoneData::Instance()->taskDataList = {{"gone", 3, TaskState::Completed}, {"1.2", 500, TaskState::Active}};
    MilestoneManager::Refresh();
    EXPECT_EQ(MilestoneData::Instance()->taskDataList.size(), 4u);
    EXPECT_EQ(GetState("1.1"), TaskState::Active);
    EXPECT_EQ(GetState("1.2"), TaskState::Completed);

    for (TaskData& task : MilestoneData::Instance()->taskDataList) {
        task.taskState = TaskState::Collected;
    }
    MilestoneData::Instance()->taskDataList.push_back({"gone"}); // the only one that he still had to do
    MilestoneManager::Refresh();
    EXPECT_FALSE(MilestoneManager::ClaimMilestone().empty());
}

// Else the career would stand still for good.
TEST_F(MilestoneTest, EveryTaskIsReportedBySomebodyAndHasItsOwnName) {
    // Kept by hand: a type that nobody raises any more has to be added here, or the test can't
    // notice.
    const std::set<TaskType> unreported{TaskType::PlayAllTypesOfJobs};
    std::set<std::string> ids;
    for (const MilestoneSO& milestone : MilestoneTable::Get().milestones) {
        for (const TaskSO& task : milestone.tasks) {
            EXPECT_FALSE(unreported.contains(task.taskType)) << task.taskID;
            EXPECT_TRUE(ids.insert(task.taskID).second) << task.taskID;
        }
    }
}

} // namespace career
