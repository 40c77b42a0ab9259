#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/AdEvents.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/services/ads/AdController.h"
#include "game/ui/screens/ScreenNames.h"
#include "tests/game/ui/Player.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

namespace analytics {

namespace {

// What happens, in the order in which it does.
struct Diary final : IAnalyticsBackend, IAnalyticsLogger<AdEventArgs>, IAnalyticsLogger<SessionEndEventArgs> {
    void LogEvent(const AdEventArgs& event) override { lines.emplace_back(ToText(event.adAction)); }
    void LogEvent(const SessionEndEventArgs& event) override { sessions.push_back(event); }

    std::vector<std::string> lines;
    std::vector<SessionEndEventArgs> sessions;
};

class Reports : public testing::Test {
protected:
    Reports() {
        player::RegisterGame();
        World::Clear();
        std::filesystem::remove_all(Files::GetDataFolder());
        AnalyticsManagerWrapper::GetLogger().AddLogger(diary);
    }
    ~Reports() override {
        World::Clear();
        WallClock::UseSystemClock();
    }

    static std::vector<Json> ReadFile() {
        std::vector<Json> lines;
        const std::string text = Files::Read(Files::GetDataFolder() / "events.jsonl").value_or("");
        for (std::size_t start = 0; start < text.size();) {
            const std::size_t end = text.find('\n', start);
            std::string error;
            EXPECT_TRUE(Json::TryParse(text.substr(start, end - start), lines.emplace_back(), error)) << error;
            start = end == std::string::npos ? text.size() : end + 1;
        }
        return lines;
    }

    Diary diary;
};

} // namespace

TEST_F(Reports, GoIntoTheFileOneALine) {
    IAnalyticsManager& manager = AnalyticsManagerWrapper::GetInstance();
    manager.LogEvent(HqUnlockedEventArgs{.hqLevel = 1}); // nobody listens yet
    manager.Initialize();
    manager.Initialize();
    AnalyticsHelper::LogScreenViewed(ui::screens::garage.GetId());
    AnalyticsHelper::LogScreenViewed(ui::screens::popUp.GetId()); // none of the main ones
    manager.LogEvent(HqUnlockedEventArgs{.hqLevel = 2, .cost = 50'000});
    manager.LogEvent(ErrorEventArgs::Log("Jobs", ErrorSeverity::Critical,
                                         std::make_exception_ptr(std::runtime_error("no \"city\"\nleft"))));
    const std::vector<Json> lines = ReadFile(); // while the game still runs
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0]["eventName"].AsText(), "screen_viewed");
    EXPECT_EQ(lines[0]["screenName"].AsText(), "garage");
    EXPECT_EQ(lines[1]["event"].AsText(), "hq_unlocked");
    EXPECT_EQ(lines[1]["cost"].AsInteger(), 50'000);
    DateTime time;
    EXPECT_TRUE(DateTime::TryParse(lines[1]["time"].AsText(), time));
    EXPECT_NE(lines[2]["exception"].AsText().find("no \"city\"\nleft"), std::string::npos);
}

TEST_F(Reports, NameCustomEventsByTheirParts) {
    struct Case {
        std::vector<std::string> parts;
        std::string name;
    };

    for (const Case& each :
         {Case{{}, ""}, Case{{"Bus", "BoughtBus", "", "x"}, "Bus:BoughtBus"}, Case{{"a", "b:"}, "a:b"}}) {
        const CustomEventArgs event = CustomEventArgs::Log(each.parts);
        EXPECT_EQ(event.eventName, each.name);
        EXPECT_EQ(event.events, each.parts);
    }
}

TEST_F(Reports, TellOfSessionsWhenTheGameGoesToTheBackground) {
    int cash = 500;
    const auto before = std::exchange(SessionClock::askProgress, [&cash] { return SessionProgress{4, cash}; });
    WallClock::Set(DateTime::FromDate(2026, 3, 1, 8, 0, 0, ClockKind::Utc));
    AnalyticsManagerWrapper::GetInstance().Initialize();
    const auto leaveFor = [&](double seconds) {
        World::SetPaused(true);
        WallClock::Set(WallClock::GetUtcNow().AddSeconds(seconds));
        World::SetPaused(false);
    };
    cash = 200;
    World::StepFor(20.0);
    leaveFor(1700.0);
    World::StepFor(30.0);
    leaveFor(1800.0);
    World::StepFor(5.0);
    leaveFor(1.0);
    ASSERT_EQ(diary.sessions.size(), 3u);
    EXPECT_EQ(diary.sessions[0].durationSec, 20);
    EXPECT_EQ(diary.sessions[0].cashDelta, -300);
    EXPECT_EQ(diary.sessions[1].durationSec, 50);
    EXPECT_EQ(diary.sessions[1].backgroundCount, 2);
    EXPECT_EQ(diary.sessions[2].durationSec, 5) << "half an hour later another session begins";
    EXPECT_EQ(diary.sessions[2].backgroundCount, 1);
    EXPECT_EQ(diary.sessions[2].cashDelta, 0);
    SessionClock::askProgress = before;
}

TEST_F(Reports, FollowAnAdvertisementInTheOrderOfAPhone) {
    AnalyticsManagerWrapper::GetInstance().Initialize();
    const int watched = career::PlayerData::Instance()->lifeTimeAdWatched;
    const Token pauses =
        World::OnPaused.Add([this](bool isPaused) { diary.lines.push_back(isPaused ? "pause" : "resume"); });
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::BusWash,
                                                     [this](services::RewardGiven) { diary.lines.push_back("paid"); });
    player::Wait(services::AdController::adSeconds + 0.5);
    World::OnPaused.Remove(pauses);
    EXPECT_EQ(diary.lines, (std::vector<std::string>{"pause", "Show", "resume", "RewardReceived", "paid", "Closed"}));
    EXPECT_TRUE(diary.sessions.empty()) << "the player didn't leave";
    EXPECT_EQ(career::PlayerData::Instance()->lifeTimeAdWatched, watched + 1);
    EXPECT_FALSE(services::AdController::IsFullscreenAdShowing());
}

} // namespace analytics
