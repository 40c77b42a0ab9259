// The event of the month: its week, its ladder, its tasks.

#include "engine/core/DateTime.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/ui/rewards/RewardData.h"
#include "tests/game/career/CareerTest.h"

#include <tuple>

using engine::DateTime;
using engine::WallClock;

namespace career {
namespace {

class LiveEventTest : public CareerTest {
protected:
    // The event member is bound before this body runs, although it is declared last, so SetClock
    // can use it here.
    LiveEventTest() { SetClock(5, 3); }
    // The clock is set through a static call and outlives the fixture; without this the next test
    // would go on in 2031.
    ~LiveEventTest() override { WallClock::UseSystemClock(); }

    // Nine o'clock local time keeps the calendar day as given in whatever zone the test runs.
    // Refresh then brings the event over to the new date.
    void SetClock(int month, int day, int year = 2031) {
        WallClock::Set(DateTime::FromDate(year, month, day, 9, 0, 0, engine::ClockKind::Local).ToUtc());
        event.Refresh();
    }

    LiveEventSystemSO& event = LiveEventSystemSO::Get();
};

} // namespace

TEST_F(LiveEventTest, PointsClimbTheLadderAndEachRewardIsHadOnce) {
    EXPECT_TRUE(event.IsRunning());
    event.AddEventPoints(39);
    EXPECT_FALSE(event.HasRewardToCollect());
    EXPECT_EQ(event.GetLevelUpGemValue(), 1); // nearly there
    // 39 + 1 fill level 1 at 40, the next 80 fill level 2, and 7 stay in level 3. With 113 still
    // needed, level 3 takes 120.
    event.AddEventPoints(1 + 80 + 7);         // two levels, and a rest
    EXPECT_EQ(event.GetCurrentLevel().levelId, 3);
    EXPECT_EQ(event.GetPointsNeeded(), 113);
    EXPECT_EQ(event.GetLevelUpGemValue(), 20);
    const int cash = PlayerData::Instance()->cash;
    EXPECT_EQ(event.Collect(1).size(), 1u);
    EXPECT_TRUE(event.Collect(1).empty());
    EXPECT_TRUE(event.Collect(3).empty()) << "not reached";
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, cash + 5'000);
    EXPECT_EQ(event.GetLevelState(1), ProgressState::Collected);
    EXPECT_TRUE(event.HasRewardToCollect());

    event.AddEventPoints(100'000);
    EXPECT_TRUE(event.IsCompleted());
    for (int level = 2; level <= 10; ++level) {
        EXPECT_EQ(event.Collect(level).size(), 1u) << level;
    }
    EXPECT_TRUE(LiveEventData::IsCabinPropUnlocked("AudioJukeBox"));
}

TEST_F(LiveEventTest, ItRunsForAWeekAMonthWhateverTheClockSays) {
    event.AddEventPoints(500);
    event.Collect(5);
    SetClock(5, 8);
    EXPECT_FALSE(event.IsRunning());
    event.AddEventPoints(500);
    EXPECT_EQ(event.GetLevelState(6), ProgressState::NotStarted);
    EXPECT_TRUE(event.HasRewardToCollect()) << "what was reached isn't lost";
    // Nobody collects between here and the check, so the 3 gems come from the change of month
    // itself: a reward reached but left lying in May is handed over when June begins.
    const int gems = PlayerData::Instance()->gems;
    SetClock(6, 1);
    EXPECT_TRUE(event.IsRunning());
    EXPECT_EQ(PlayerData::Instance()->gems, gems + 3);
    EXPECT_EQ(event.GetCurrentLevel().levelId, 1);
    EXPECT_EQ(event.GetLevelState(1), ProgressState::NotStarted);
}

TEST_F(LiveEventTest, AClockThatWasWrongNeitherStopsAnEventNorRepeatsOne) {
    event.AddEventPoints(50);
    event.Collect(1);
    // The tuple holds copies, so the snapshot stays as it was while the data is reloaded. Cash is
    // in it to show that a visit to another month pays nothing.
    const auto getAll = [this] {
        return std::tuple(event.IsRunning(), event.GetLevelState(1), event.GetCurrentLevel().levelId,
                          LiveEventData::Instance()->currentLevelXp, PlayerData::Instance()->cash);
    };
    const auto all = getAll();
    // Later, earlier, far ahead and long past: each date is the 2nd, so an event runs there, but
    // with a ladder of its own that is still empty.
    for (const auto& [month, year] : {std::pair(7, 2031), {4, 2031}, {1, 2090}, {1, 1999}}) {
        SCOPED_TRACE(year);
        SetClock(month, 2, year);
        Restart();
        EXPECT_TRUE(event.IsRunning());
        EXPECT_EQ(event.GetLevelState(1), ProgressState::NotStarted);
        SetClock(5, 4);
        Restart();
        EXPECT_EQ(getAll(), all) << "he goes on where he was";
    }
    // July has been seen by the time the clock returns to May, after its week. That must not keep
    // June from running.
    SetClock(7, 2);
    SetClock(5, 20);
    EXPECT_FALSE(event.IsRunning());
    SetClock(6, 1);
    EXPECT_TRUE(event.IsRunning());
}

TEST_F(LiveEventTest, EachDayBringsOtherTasksWhoseProgressIsKept) {
    const std::vector<LiveEventTaskData> tasks = LiveEventData::Instance()->tasks;
    ASSERT_EQ(tasks.size(), 3u);
    const LiveEventTaskSO& task = *event.TryGetTask(tasks.front().id);
    MilestoneManager::OnTaskCompleted.Raise(task.taskType, tasks.front().totalTaskPointsNeeded - 1);
    Restart();
    event.Refresh();
    EXPECT_EQ(LiveEventData::Instance()->tasks.front().totalTaskPointsCollected,
              tasks.front().totalTaskPointsNeeded - 1);
    EXPECT_EQ(LiveEventData::Instance()->currentLevelXp, 0);
    // One point was missing: the first 5 reach the target and pay, the second 5 find the task
    // done.
    MilestoneManager::OnTaskCompleted.Raise(task.taskType, 5);
    MilestoneManager::OnTaskCompleted.Raise(task.taskType, 5);
    EXPECT_EQ(LiveEventData::Instance()->currentLevelXp, task.rewardPoint) << "once";
    SetClock(5, 4);
    EXPECT_EQ(LiveEventData::Instance()->tasks.front().totalTaskPointsCollected, 0);

    const auto doAll = [] {
        for (const TaskType type : engine::EnumValues<TaskType>()) {
            MilestoneManager::OnTaskCompleted.Raise(type, 1'000);
        }
        return std::pair(LiveEventData::Instance()->currentLevel, LiveEventData::Instance()->currentLevelXp);
    };
    const auto reached = doAll();
    // On the 3rd only the first task's type was raised, yet going back must not add a point for
    // the others.
    for (const int day : {3, 4}) {
        SetClock(5, day);
        EXPECT_EQ(doAll(), reached) << "a day's tasks pay once, wherever its clock is turned";
    }
}

} // namespace career
