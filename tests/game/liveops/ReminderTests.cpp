#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/device/DesktopNotices.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/liveops/reminders/LocalNotificationManager.h"
#include "tests/game/ui/Player.h"

#include <filesystem>

using namespace engine;
using career::PlayerData;
using foundation::SettingsSaveData;

namespace liveops {

namespace {

class Reminders : public testing::Test {
protected:
    Reminders() {
        player::RegisterGame();
        World::Clear();
        std::filesystem::remove_all(Files::GetDataFolder());
        foundation::saving::SaveTextFile::Reset();
        PlayerData::Instance()->IsTutorialRunning = false;
        PlayerData::Instance()->noOfTripFinishCount = 5;
        LocalNotificationManager::Initialize();
    }
    ~Reminders() override {
        World::SetPaused(false);
        World::Clear();
    }

    static std::vector<DesktopNotices::Scheduled> Hide() {
        World::SetPaused(true);
        return DesktopNotices::GetWaiting();
    }
};

} // namespace

TEST_F(Reminders, TellWhatHisSituationOffersUntilHeIsBack) {
    PlayerData::Instance()->cash = 80'000;
    const auto waiting = Hide();
    ASSERT_EQ(waiting.size(), 2u);
    for (const auto& reminder : waiting) {
        EXPECT_EQ(reminder.notice.title, "\U0001F4B0 You can afford a bus");
        EXPECT_GT(reminder.seconds, 3.9 * 3600);
        EXPECT_LT(reminder.seconds, 6.1 * 3600);
    }
    World::SetPaused(false);
    EXPECT_TRUE(DesktopNotices::GetWaiting().empty());

    PlayerData::Instance()->noOfTripFinishCount = 1;
    EXPECT_EQ(Hide().size(), 1u);
    World::SetPaused(false);
    SettingsSaveData::Instance()->notifications = false;
    EXPECT_TRUE(Hide().empty());
}

TEST_F(Reminders, KnowEmojiAndMissions) {
    EXPECT_EQ(LocalNotificationManager::Compose(":bus: at 10:30: {X} :none:"), "\U0001F68C at 10:30: 1 :none:");
    EXPECT_EQ(LocalNotificationManager::Compose("{MissionName} waits, {MissionName}"),
              "Your Mission waits, Your Mission");
}

} // namespace liveops
