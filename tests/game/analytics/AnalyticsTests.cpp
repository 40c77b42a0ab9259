/*
 * Follows events from the manager or the logger to their readers: the lines of events.jsonl, the
 * reports of the EventCatalogue, and a Diary that listens to ads and sessions. The fixture adds
 * the Diary to the shared logger, and afterwards clears the world and gives the clock back. Events
 * reach the file after Initialize, or after OpenEventFile once consent is there, while the
 * catalogue is asked directly without either. Questions to the player's state go through static
 * functions, and the tests that replace them must put the old ones back themselves.
 */
#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/analytics/events/AdEvents.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/LiveOpsEvents.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/analytics/events/RideEvents.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/analytics/reports/EventCatalogue.h"
#include "game/analytics/reports/StandardParameters.h"
#include "game/career/player/PlayerData.h"
#include "game/services/ads/AdController.h"
#include "game/ui/screens/ScreenNames.h"
#include "tests/game/ui/Player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

using namespace engine;

namespace analytics {

namespace {

// What happens, in the order in which it does.
struct Diary final : IAnalyticsBackend, IAnalyticsLogger<AdEventArgs>, IAnalyticsLogger<SessionEndEventArgs> {
    // Just the name of the action is kept, so that ads can be compared in one list with pauses and
    // payments.
    void LogEvent(const AdEventArgs& event) override { lines.emplace_back(ToText(event.adAction)); }
    void LogEvent(const SessionEndEventArgs& event) override { sessions.push_back(event); }

    std::vector<std::string> lines;
    std::vector<SessionEndEventArgs> sessions;
};

class Reports : public testing::Test {
protected:
    Reports() { AnalyticsManagerWrapper::GetLogger().AddLogger(diary); }
    ~Reports() override {
        // The diary is a member and outlives this body, so it is still there for whatever is
        // reported while the world is cleared.
        World::Clear();
        // Some tests set the time by hand, and it must not stay that way for the next one.
        WallClock::UseSystemClock();
    }

    // Reads the file as it is at this moment, one value per line. A missing file gives an empty
    // list, so callers must expect a line before they take the last one.
    static std::vector<Json> ReadFile() {
        std::vector<Json> lines;
        const std::string text = Files::Read(Files::GetDataFolder() / "events.jsonl").value_or("");
        for (std::size_t start = 0; start < text.size();) {
            const std::size_t end = text.find('\n', start);
            std::string error;
            // The value is added before it is parsed, so a broken line fails the test but still
            // counts as a line.
            EXPECT_TRUE(Json::TryParse(text.substr(start, end - start), lines.emplace_back(), error)) << error;
            // Without a line break at the end, find gives npos: substr then takes the rest, and
            // the loop ends.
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
    // A second call must not open another way into the file, or the lines below would be there
    // twice.
    manager.Initialize();
    AnalyticsHelper::LogScreenViewed(ui::screens::garage.GetId());
    AnalyticsHelper::LogScreenViewed(ui::screens::popUp.GetId()); // none of the main ones
    manager.LogEvent(HqUnlockedEventArgs{.hqLevel = 2, .cost = 50'000});
    // Quotes and a line break in the message must be escaped in the file. A raw break would split
    // the event over two lines and spoil both the count and the parsing.
    manager.LogEvent(ErrorEventArgs::Log("Jobs", ErrorSeverity::Critical,
                                         std::make_exception_ptr(std::runtime_error("no \"city\"\nleft"))));
    const std::vector<Json> lines = ReadFile(); // while the game still runs
    // The level 1 event came before Initialize and the pop-up is left out, so three of the five
    // events remain.
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0]["event"].AsText(), "screen_viewed");
    EXPECT_EQ(lines[0]["screen_name"].AsText(), "garage");
    EXPECT_EQ(lines[1]["event"].AsText(), "hq_unlocked");
    EXPECT_EQ(lines[1]["cost"].AsInteger(), 50'000);
    DateTime time;
    EXPECT_TRUE(DateTime::TryParse(lines[1]["time"].AsText(), time));
    EXPECT_NE(lines[2]["exception"].AsText().find("no \"city\"\nleft"), std::string::npos);
}

TEST_F(Reports, AreNotWrittenWithoutConsent) {
    // Set before Initialize, which must then leave the file alone.
    engine::StoredSettings::SetInt("zel_analytics_consent", 0);
    AnalyticsLogger& logger = AnalyticsManagerWrapper::GetLogger();
    logger.Initialize();
    logger.LogEvent(HqUnlockedEventArgs{.hqLevel = 2});
    EXPECT_FALSE(std::filesystem::exists(Files::GetDataFolder() / "events.jsonl"));
    // With no answer stored, writing is allowed.
    engine::StoredSettings::DeleteKey("zel_analytics_consent");
    logger.OpenEventFile();
    logger.LogEvent(HqUnlockedEventArgs{.hqLevel = 3});
    // The event from the time without consent isn't written later on. The count also needs a data
    // folder that had no such file at the start.
    EXPECT_EQ(ReadFile().size(), 1u);
}

// Beside what all of them begin with.
TEST_F(Reports, SayWhatTheirReadersKnow) {
    // Puts an event's reports into one text, each as its name and its own parameters. The result
    // is empty if the event isn't reported at all.
    const auto describe = [](const auto& event) {
        std::string text;
        for (const Report& report : EventCatalogue::Describe({event.GetRecordInfo(), &event})) {
            // Finds the first parameter that isn't one of the common ones and takes everything
            // from there, so the common ones have to come first.
            const auto own = std::ranges::find_if(report.parameters, [](const auto& each) {
                return !std::set<std::string>{"session_number", "master_level", "build_version", "cohort_week",
                                              "days_since_install"}
                            .contains(each.first);
            });
            // Printed in the order given, so the texts below also fix the order of the parameters.
            text += report.name + Json(Json::Members(own, report.parameters.end())).Print();
        }
        return text;
    };
    EXPECT_EQ(describe(SegmentChangedEventArgs{.axis = "risk", .fromLabel = "a", .toLabel = "b"}),
              R"(segment_changed{"segment_axis":"risk","from_segment":"a","to_segment":"b"})");
    EXPECT_EQ(describe(AdDeclinedEventArgs{.placement = "x", .masterLevel = 4, .forced = true}),
              R"(ad_declined{"placement":"x","ride_num":0,"forced":1,"route_type":"","job_id":"","game_mode":""})");
    EXPECT_EQ(describe(CityUnlockEventArgs{.eventType = "city_unlocked", .cityName = "Salem"}),
              R"(city_unlocked{"city_name":"Salem","tier":"","source":"","total_cities_owned":0,"reason":""})");
    EXPECT_EQ(describe(PostOnboardingJourneyEventArgs{.eventName = "top_bar_tap", .target = "gems", .cashBalance = 5}),
              R"(top_bar_tap{"target":"gems","context":"unknown","cash_balance":5,"gem_balance":0})");
    // Names that the catalogue doesn't know give no report, not an empty one.
    EXPECT_EQ(describe(PostOnboardingJourneyEventArgs{.eventName = "anything else"}), "");
    // The first part becomes the name, turned from TerrainLoad into terrain_load, and the next
    // becomes param1. A first part with a space in it, as below, gives nothing.
    EXPECT_EQ(describe(CustomEventArgs::Log({"TerrainLoad", "Job"})), R"(terrain_load{"param1":"Job"})");
    EXPECT_EQ(describe(CustomEventArgs::Log({"In Game", "Job"})), "");
    // An error text of 150 characters is cut to 100.
    EXPECT_EQ(describe(RcRuleErrorEventArgs{.error = std::string(150, 'e')}),
              R"(rc_rule_error{"rc_key":"","rule":"","error":")" + std::string(100, 'e') + "\"}");
    const CurrencyFlowEventArgs wage{
        .isEarned = true, .currencyType = "cash", .amount = 9.0f, .itemType = "JobFinish", .itemId = "Employee"};
    // The itemId is set above but doesn't appear among the parameters.
    EXPECT_EQ(describe(wage), R"(currency_earned{"currency_type":"cash","amount":9.0,"item_type":"JobFinish"})");
    EXPECT_EQ(describe(CurrencyFlowEventArgs{.amount = 9.0f, .itemType = "Tow"}), "");
    // The stops are set from the start, but show up only in the second report, which routeUsed
    // adds.
    RideFeatureSummaryEventArgs ride{.rideNum = 3, .rainSec = 7, .intermediateStops = 2, .roadEventDelaySec = 8};
    const std::string features = describe(ride);
    EXPECT_TRUE(features.ends_with(R"("rain_sec":7})")) << features;
    ride.routeUsed = true;
    const std::string both = describe(ride);
    // The first report must stay as it was, with the one on the route following it.
    EXPECT_TRUE(both.starts_with(features + R"(ride_route_summary{"outcome":"","ride_num":3,"intermediate_stops":2,)"))
        << both;
}

TEST_F(Reports, BeginWithThePlayersStanding) {
    const auto before = std::exchange(StandardParameters::askPlayer, [] { return PlayerStanding{2, 5, 0}; });
    // A cohort week stored by an earlier test would otherwise be kept instead of the one from
    // January.
    StoredSettings::DeleteAll();
    WallClock::Set(DateTime::FromDate(2025, 1, 15, 8, 0, 0, ClockKind::Utc));
    StandardParameters::KeepCohortWeek();
    // Two months later the week must still be the one that was kept, 2025-W03, and not that of
    // March.
    WallClock::Set(DateTime::FromDate(2025, 3, 15, 8, 0, 0, ClockKind::Utc));
    AnalyticsManagerWrapper::GetInstance().Initialize();
    AnalyticsManagerWrapper::GetInstance().LogEvent(LevelUpEventArgs{.newLevel = 6});
    const Json line = ReadFile().back();
    EXPECT_EQ(line["session_number"].AsInteger(), 2);
    EXPECT_EQ(line["master_level"].AsInteger(), 5);
    EXPECT_EQ(line["cohort_week"].AsText(), "2025-W03");
    // It is a static member, so the made-up answer would reach the tests after this one.
    StandardParameters::askPlayer = before;

    struct Case {
        int year, month, day;
        std::string week;
    };
    // The year is that of the date, unlike in ISO 8601. 1 January 2027 belongs to ISO week
    // 2026-W53 and gives 2027-W53; 31 December 2024 belongs to 2025-W01 and gives 2024-W53.
    for (const Case& each :
         {Case{2027, 1, 1, "2027-W53"}, Case{2024, 12, 31, "2024-W53"}, Case{2025, 1, 6, "2025-W02"}}) {
        EXPECT_EQ(StandardParameters::GetWeekText(DateTime::FromDate(each.year, each.month, each.day)), each.week);
    }
}

TEST_F(Reports, RememberTheLastThingsOfARide) {
    RideBreadcrumbs::Reset();
    // Two more than are kept: of ten, the last eight remain.
    for (int number = 1; number <= 10; ++number) {
        RideBreadcrumbs::Push("a" + std::to_string(number));
    }
    EXPECT_EQ(RideBreadcrumbs::Snapshot(), "a3@0,a4@0,a5@0,a6@0,a7@0,a8@0,a9@0,a10@0");
    RideBreadcrumbs::Push(std::string(70, 'b'));
    // The length is limited too. These six take 26 + 72 = 98 characters, and with a5 it would be
    // 103, so the oldest are dropped whole until the rest fits.
    EXPECT_EQ(RideBreadcrumbs::Snapshot(), "a6@0,a7@0,a8@0,a9@0,a10@0," + std::string(70, 'b') + "@0");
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
        // The parts themselves stay as they were given, whatever the name makes of them.
        EXPECT_EQ(event.events, each.parts);
    }
}

TEST_F(Reports, TellOfSessionsWhenTheGameGoesToTheBackground) {
    int cash = 500;
    // Refers to the local cash, so that the test can change the player's money during a session.
    // It has to be replaced again before cash goes out of scope.
    const auto before = std::exchange(SessionClock::askProgress, [&cash] { return SessionProgress{4, cash}; });
    WallClock::Set(DateTime::FromDate(2026, 3, 1, 8, 0, 0, ClockKind::Utc));
    AnalyticsManagerWrapper::GetInstance().Initialize();
    // The clock is moved while the game is paused, so the game sees the time away only when it
    // comes back.
    const auto leaveFor = [&](double seconds) {
        World::SetPaused(true);
        WallClock::Set(WallClock::GetUtcNow().AddSeconds(seconds));
        World::SetPaused(false);
    };
    // Changed after the session began with 500, so its end must report 200 - 500 = -300.
    cash = 200;
    World::StepFor(20.0);
    // 1700 s away are too short to end a session, while the 1800 s below are enough.
    leaveFor(1700.0);
    World::StepFor(30.0);
    leaveFor(1800.0);
    World::StepFor(5.0);
    // Going to the background is what reports a session, so this short absence brings the third
    // entry.
    leaveFor(1.0);
    ASSERT_EQ(diary.sessions.size(), 3u);
    EXPECT_EQ(diary.sessions[0].durationSec, 20);
    EXPECT_EQ(diary.sessions[0].cashDelta, -300);
    // 20 + 30 s of play in the same session. The 1700 s in between don't count.
    EXPECT_EQ(diary.sessions[1].durationSec, 50);
    EXPECT_EQ(diary.sessions[1].backgroundCount, 2);
    EXPECT_EQ(diary.sessions[2].durationSec, 5) << "half an hour later another session begins";
    EXPECT_EQ(diary.sessions[2].backgroundCount, 1);
    // The new session measures from the 200 that were there when it began.
    EXPECT_EQ(diary.sessions[2].cashDelta, 0);
    SessionClock::askProgress = before;
}

TEST_F(Reports, FollowAnAdvertisementInTheOrderOfAPhone) {
    AnalyticsManagerWrapper::GetInstance().Initialize();
    // The count belongs to the player and may not start at 0, so only its growth is checked.
    const int watched = career::PlayerData::Instance()->lifeTimeAdWatched;
    // Pauses, ad events and the payment go into one list, which shows their order across the three
    // sources.
    const Token pauses =
        World::OnPaused.Add([this](bool isPaused) { diary.lines.push_back(isPaused ? "pause" : "resume"); });
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::BusWash,
                                                     [this](services::RewardGiven) { diary.lines.push_back("paid"); });
    player::Wait(services::AdController::adSeconds + 0.5);
    // The handler uses this fixture, so it must be gone before the fixture is.
    World::OnPaused.Remove(pauses);
    // The reward comes only after the game has resumed, and is paid out before the ad counts as
    // closed.
    EXPECT_EQ(diary.lines, (std::vector<std::string>{"pause", "Show", "resume", "RewardReceived", "paid", "Closed"}));
    // The pause during an ad must not end a session, although a pause in the test above does.
    EXPECT_TRUE(diary.sessions.empty()) << "the player didn't leave";
    EXPECT_EQ(career::PlayerData::Instance()->lifeTimeAdWatched, watched + 1);
    EXPECT_FALSE(services::AdController::IsFullscreenAdShowing());
}

} // namespace analytics
