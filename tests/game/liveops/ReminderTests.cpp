/*
 * Checks which desktop notices are waiting while the player is away. Pausing the world stands for
 * his leaving and makes the manager schedule them from his cash, trips, drivers and settings;
 * resuming stands for his return and withdraws them, except those set for a fixed time. What he
 * owns must therefore be set before the pause, and the waiting list read after it.
 */
#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/device/DesktopNotices.h"
#include "game/career/player/PlayerData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/foundation/time/TimerManager.h"
#include "game/garage/GarageInfo.h"
#include "game/liveops/reminders/LocalNotificationManager.h"

#include <gtest/gtest.h>

using namespace engine;
using career::PlayerData;
using foundation::SettingsSaveData;

namespace liveops {

namespace {

// Starts each test with a player who is past the tutorial and has finished 5 trips, which is
// enough for two reminders at a time.
class Reminders : public testing::Test {
protected:
    Reminders() {
        PlayerData::Instance()->IsTutorialRunning = false;
        PlayerData::Instance()->noOfTripFinishCount = 5;
        LocalNotificationManager::Initialize();
    }
    ~Reminders() override {
        // Some tests end while paused, and the pause belongs to the whole world, so it is lifted
        // before clearing.
        World::SetPaused(false);
        World::Clear();
    }

    // Leaves the world paused. The caller has to resume it before he can hide again.
    static std::vector<DesktopNotices::Scheduled> Hide() {
        World::SetPaused(true);
        return DesktopNotices::GetWaiting();
    }
};

} // namespace

TEST_F(Reminders, TellWhatHisSituationOffersUntilHeIsBack) {
    const int cheapest = garage::GarageInfo::Get().truckInfo->GetLowestPrice(garage::BusType::Economy);
    // Exactly the lowest price, so having just enough must already count as affordable.
    PlayerData::Instance()->cash = cheapest;
    const auto waiting = Hide();
    ASSERT_EQ(waiting.size(), 2u);
    for (const auto& reminder : waiting) {
        EXPECT_EQ(reminder.notice.title, "\U0001F4B0 You can afford a bus");
        // Both come between about 4 and 6 hours from now, with a tenth of an hour to spare on
        // either side.
        EXPECT_GT(reminder.seconds, 3.9 * 3600);
        EXPECT_LT(reminder.seconds, 6.1 * 3600);
    }
    World::SetPaused(false);
    EXPECT_TRUE(DesktopNotices::GetWaiting().empty());

    // With 1 finished trip instead of 5, one reminder is scheduled and not two.
    PlayerData::Instance()->noOfTripFinishCount = 1;
    EXPECT_EQ(Hide().size(), 1u);
    World::SetPaused(false);
    SettingsSaveData::Instance()->notifications = false;
    EXPECT_TRUE(Hide().empty());
}

TEST_F(Reminders, SayThatADriverIsBackWhenHeIs) {
    // The driver who is back sooner comes second, so taking the first in the list would give 20
    // hours and fail.
    const std::pair<company::EmployeeID, double> trips[] = {{company::EmployeeID::Arjun, 20.0},
                                                            {company::EmployeeID::Kavya, 13.0}}; // hours
    for (const auto& [who, hours] : trips) {
        auto& drivers = company::EmployeeSaveData::Instance()->employeeSaveDatas;
        drivers.push_back({.employeeID = who, .employeeState = company::EmployeeState::Driving});
        // The countdown runs under the driver's own timer ID, which ties the two together. It
        // takes seconds: 13 hours are 46,800.
        foundation::TimerManager::GetInstance()->StartCountdown(drivers.back().GetTimerID(),
                                                                static_cast<float>(hours * 3600));
    }
    const auto waiting = Hide();
    // Two drivers are on the road but one notice is enough, for the earliest return.
    ASSERT_EQ(waiting.size(), 1u);
    EXPECT_EQ(waiting[0].notice.title, "\U0001F68C A driver is back");
    EXPECT_NEAR(waiting[0].seconds, 13.0 * 3600, 60);
}

TEST_F(Reminders, ThatHeAskedForOutlastHisReturn) {
    // This one has a time of its own, 20 hours from now, and doesn't come from his situation.
    LocalNotificationManager::Instance()->SetNotification("gift", {.title = "A gift", .content = "It waits."},
                                                          WallClock::GetNow().AddHours(20));
    PlayerData::Instance()->noOfTripFinishCount = 1;
    // The second round shows that hiding again neither doubles the gift nor loses it: each time
    // there are the gift and one reminder, and after the return the gift alone.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Hide().size(), 2u);
        World::SetPaused(false);
        const auto waiting = DesktopNotices::GetWaiting();
        ASSERT_EQ(waiting.size(), 1u);
        EXPECT_EQ(waiting[0].notice.title, "A gift");
    }
    // The setting also silences what was asked for by name.
    SettingsSaveData::Instance()->notifications = false;
    EXPECT_TRUE(Hide().empty());
}

TEST_F(Reminders, KnowEmojiAndMissions) {
    // Only a known name between colons becomes an emoji. The colons of 10:30 and the unknown
    // :none: stay as they are.
    EXPECT_EQ(LocalNotificationManager::Compose(":bus: at 10:30: {X} :none:"), "\U0001F68C at 10:30: 1 :none:");
    // Every occurrence is filled in, and without a mission the general words take its place.
    EXPECT_EQ(LocalNotificationManager::Compose("{MissionName} waits, {MissionName}"),
              "Your Mission waits, Your Mission");
}

} // namespace liveops
