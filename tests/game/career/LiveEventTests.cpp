// The event of the month: its week, its ladder, its tasks.

#include "engine/core/DateTime.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/ui/rewards/RewardData.h"
#include "tests/game/career/CareerTest.h"

using engine::DateTime;
using engine::WallClock;

namespace career {
namespace {

class LiveEventTest : public CareerTest {
protected:
    LiveEventTest() { SetClock(5, 3); }
    ~LiveEventTest() override { WallClock::UseSystemClock(); }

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
    SetClock(4, 2); // set back
    SetClock(5, 8);
    EXPECT_FALSE(event.IsRunning());
    const int gems = PlayerData::Instance()->gems;
    SetClock(6, 1);
    EXPECT_TRUE(event.IsRunning());
    EXPECT_EQ(PlayerData::Instance()->gems, gems + 3);
    EXPECT_EQ(event.GetCurrentLevel().levelId, 1);
    EXPECT_EQ(event.GetLevelState(1), ProgressState::NotStarted);

    SetClock(1, 2, 2090); // wrong for a day
    EXPECT_TRUE(event.IsRunning());
    SetClock(7, 20);
    Restart();
    EXPECT_FALSE(event.IsRunning()) << "for years";
    SetClock(8, 1);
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
    MilestoneManager::OnTaskCompleted.Raise(task.taskType, 5);
    MilestoneManager::OnTaskCompleted.Raise(task.taskType, 5);
    EXPECT_EQ(LiveEventData::Instance()->currentLevelXp, task.rewardPoint) << "once";
    SetClock(5, 4);
    EXPECT_EQ(LiveEventData::Instance()->tasks.front().totalTaskPointsCollected, 0);
}

} // namespace career
