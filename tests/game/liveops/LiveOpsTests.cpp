/*
 * Runs the loading of remote values, the player's counts and the decisions built on both through
 * simulated starts of the game. A page on a local server or a JSON file in the data folder is
 * handed to the receiver as its address, a routine loads it, and the tests then read single values
 * or ask for a decision. Most of that state is static and outlives a test, so it has to be reset
 * before a start and put back afterwards. Analytics events end up as short lines of text in a
 * list, which lets a test compare what was reported, and in which order, with one expression.
 */
#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/LiveOpsEvents.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/liveops/facts/Requirements.h"
#include "game/liveops/rules/LiveOpsRules.h"
#include "game/liveops/segments/PlayerSegments.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/services/plugins/GamePluginManager.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/services/remote/RemoteConfigReceiver.h"
#include "tests/engine/net/LocalServer.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;
using career::PlayerData;
using services::ABTestingManager;
using services::RemoteConfigReceiver;

namespace liveops {

namespace {

// Stands in for an analytics backend and turns three kinds of events into plain text, kept in
// order of arrival. An event of another kind leaves no trace here.
struct Diary final : analytics::IAnalyticsBackend,
                     analytics::IAnalyticsLogger<analytics::ExperimentAssignedEventArgs>,
                     analytics::IAnalyticsLogger<analytics::RcRuleErrorEventArgs>,
                     analytics::IAnalyticsLogger<analytics::SegmentChangedEventArgs> {
    void LogEvent(const analytics::ExperimentAssignedEventArgs& event) override {
        // Gives for example "ab price=1,000": the kind, the key, and the value as the page wrote
        // it, not as a number.
        lines.push_back(event.flagType + " " + event.experimentId + "=" + event.variant);
    }
    void LogEvent(const analytics::RcRuleErrorEventArgs& event) override { lines.push_back(event.rcKey); }
    void LogEvent(const analytics::SegmentChangedEventArgs& event) override {
        lines.push_back(event.fromLabel + ">" + event.toLabel);
    }
    // Empties the list while returning it, so the next comparison sees nothing but what came after
    // this call.
    std::vector<std::string> Take() { return std::exchange(lines, {}); }

    std::vector<std::string> lines;
};

using Lines = std::vector<std::string>;

// Gives every test fresh settings, values and counts, and a diary that listens from the beginning.
class LiveOps : public testing::Test {
protected:
    LiveOps() {
        StoredSettings::Reload();
        RemoteConfigReceiver::Get().Reset();
        PlayerStats::ResetStatics();
        analytics::AnalyticsManagerWrapper::GetLogger().AddLogger(diary);
    }
    // The address and the clock are global. A test that left March 2026 or its own server's
    // address behind would change the tests after it.
    ~LiveOps() override {
        RemoteConfigReceiver::Get().SetAddress("");
        World::Clear();
        WallClock::UseSystemClock();
    }

    static void StartWith(const std::string& address) {
        RemoteConfigReceiver::Get().SetAddress(address);
        Restart();
    }
    // Does what a new start does to the receiver: forget what is in memory, then load again from
    // the address set before. The world has to be stepped for the routine to advance, and the
    // handle turns empty when it is done; 20 seconds without that fail the test.
    static void Restart() {
        auto& receiver = RemoteConfigReceiver::Get();
        receiver.Reset();
        const RoutineRef start = services::GamePluginManager::Get()->StartRoutine(receiver.Initialize(nullptr));
        EXPECT_TRUE(World::StepFor(20.0, [&] { return !start; }));
    }
    // Drops the result of TryGetValue on purpose, since the tests compare the value that is
    // written in either case.
    template <class T>
    static T Read(const std::string& key, T otherwise) {
        T value;
        ABTestingManager::Instance().TryGetValue(key, value, otherwise);
        return value;
    }

    Diary diary;
};

} // namespace

TEST_F(LiveOps, ValuesComeFromAPageAndStayWhenItFails) {
    std::string document = R"({"zel_ff_new": true, "price": "1,000", "share": 12.7, "word": "blue", "off": "No",
                               "max_quick_job_count": 3, "odd": "maybe", "rules": {"a": {"all": []}}})";
    // The handler holds a reference to the document, so assigning a new text changes the next
    // answer without a new server. An empty text stands for a failing server, with status 503.
    const LocalServer server([&](httplib::Server& pages) {
        pages.Get("/values", [&](const httplib::Request&, httplib::Response& response) {
            response.status = document.empty() ? 503 : 200;
            response.set_content(document, "application/json");
        });
    });
    EXPECT_TRUE(Read("zel_ff_road_events_enabled", false)) << "the game comes with it";
    StartWith(server.GetAddress("/values"));
    EXPECT_EQ(Read("price", 0), 1000);
    // A fraction read as a whole number loses what is behind the point, so 12.7 gives 12, while
    // the same key read as a float keeps it.
    EXPECT_EQ(Read("share", 0), 12);
    EXPECT_FLOAT_EQ(Read("share", 0.0f), 12.7f);
    // The key is there but "blue" is no number, so the caller's fallback of 5 is returned.
    EXPECT_EQ(Read("word", 5), 5);
    EXPECT_EQ(Read<std::string>("rules", ""), R"({"a":{"all":[]}})");
    // "No" counts as false. A key that nobody knows also gives false although the fallback is
    // true: the fallback is for values that can't be read, as with "maybe" in the next line.
    EXPECT_FALSE(Read("off", true) || Read("nobody", true));
    EXPECT_TRUE(Read("odd", true) && Read("zel_ff_road_events_enabled", false));
    // One line for each key, sorted by key and not as on the page. They don't depend on reading:
    // zel_ff_new was never asked for, and share was read twice but is listed once.
    // max_quick_job_count is on the page and leaves no line.
    EXPECT_EQ(diary.Take(), (Lines{"ab odd=maybe", "ab off=No", "ab price=1,000", R"(ab rules={"a":{"all":[]}})",
                                   "ab share=12.7", "ab word=blue", "ff zel_ff_new=true"}));
    // A failed request, a page that isn't JSON, an array instead of an object and a text cut short
    // all leave the last good values in place, even over a restart.
    for (const std::string broken : {"", "<html>", "[1]", "{\"word\": "}) {
        document = broken;
        Restart();
        EXPECT_EQ(Read<std::string>("word", ""), "blue") << broken;
    }
    document = R"({"word": "red"})";
    Restart();
    // A good page replaces the one before as a whole, so the price is gone and not kept from
    // earlier. The diary below also shows that the four failed starts reported nothing.
    EXPECT_EQ(Read("price", 0), 0);
    EXPECT_EQ(diary.Take(), (Lines{"ab word=red"}));
}

// An address is either a web page or a whole path to a file. Bare names, other schemes and
// relative paths are refused with an exception at once, not later when loading.
TEST_F(LiveOps, OnlyPagesAndWholePathsAreAddresses) {
    for (const char* address : {"values.json", "ftp://a/b", "../x"}) {
        EXPECT_THROW(RemoteConfigReceiver::Get().SetAddress(address), std::invalid_argument) << address;
    }
    const std::filesystem::path file = Files::GetDataFolder() / "mine.json";
    std::string error;
    ASSERT_TRUE(Files::WriteSafely(file, R"({"word": "mine"})", error));
    StartWith(file);
    EXPECT_EQ(Read<std::string>("word", ""), "mine");
}

TEST_F(LiveOps, CountDaysAndStreaks) {
    // Plays at noon of a day in March 2026. The reset makes it a new start, and the second record
    // within the same start must not count, or the launches below would be 8 and not 4.
    const auto play = [](int day) {
        WallClock::Set(DateTime::FromDate(2026, 3, day, 12));
        PlayerStats::ResetStatics(); // a new start
        PlayerStats::RecordSessionStart();
        PlayerStats::RecordSessionStart();
    };
    const auto get = [](UserStatKind kind) { return PlayerStats::TryGet(kind).value_or(0); };
    // Four starts on three different days. The 11th comes twice, which adds a launch but neither a
    // day nor a step of the streak.
    for (const int day : {10, 11, 11, 12}) {
        play(day);
    }
    EXPECT_EQ(get(UserStatKind::TotalLaunches), 4);
    EXPECT_EQ(get(UserStatKind::DaysPlayed), 3);
    EXPECT_EQ(get(UserStatKind::CurrentLoginStreak), 3);
    EXPECT_EQ(get(UserStatKind::LongestLapseDays), 1);
    // From the 12th to the 20th are 8 days, so the streak begins again at 1 and this is the first
    // return after a lapse.
    play(20);
    EXPECT_EQ(get(UserStatKind::CurrentLoginStreak), 1);
    EXPECT_EQ(get(UserStatKind::ReturnsAfterLapse), 1);
    EXPECT_EQ(get(UserStatKind::LongestLapseDays), 8);
    play(5); // the clock was set back
    // The last day follows the clock backwards. Staying at the 20th would be noticed, as 20 - 5 =
    // 15 days leave a remainder of 1 when divided by 7.
    EXPECT_EQ(get(UserStatKind::LastPlayedDay) % 7, (DateTime::FromDate(2026, 3, 5).ticks / TimeSpan::ticksPerDay) % 7);
    // Just the launch of the 5th is in the sum; the five on later dates are left out.
    EXPECT_EQ(PlayerStats::SumLastDays(UserStatKind::TotalLaunches, 7), 1);

    EXPECT_FALSE(PlayerStats::SecondsSince(UserStatKind::LastLevelUp));
    // The reward is as large as the experience for the current level, which makes the level rise
    // and stamps the time that was empty before.
    career::CreditReward({.experience = career::LevelSystemSO::Get().GetCurrentLevelXP()}); // as at the end of a ride
    EXPECT_TRUE(PlayerStats::SecondsSince(UserStatKind::LastLevelUp));

    // A rewarded advertisement recorded with false sets no favourite; the one recorded with true
    // does.
    PlayerStats::RecordRewardedWatched(false, 100);
    EXPECT_FALSE(PlayerStats::FavoriteRewardedPlacement());
    PlayerStats::RecordRewardedWatched(true, 29);
    EXPECT_EQ(Requirements::Show(*Requirements::Read("favorite_rewarded_placement")), "BusWash");
    // Revenue is kept in millionths: 0.0005 * 1,000,000 = 500. The NAN after it must add nothing,
    // or the total would be spoiled for good.
    PlayerStats::RecordAdImpression("banner", 0.0005);
    PlayerStats::RecordAdImpression("interstitial", NAN);
    EXPECT_EQ(get(UserStatKind::AdRevenueMicros), 500);
    EXPECT_EQ(Requirements::Show(*Requirements::Read("ad_value_tier")), "low");
}

TEST_F(LiveOps, EveryFactCanBeRead) {
    for (const std::string& name : Requirements::GetNames()) {
        EXPECT_TRUE(Requirements::Read(name)) << name;
    }
    // The placement belongs to a single question and not to the player, so it can't be read by
    // name until the caller has set it in his facts.
    EXPECT_FALSE(Requirements::Read("placement"));
    RequirementFacts facts;
    facts.Set("placement", std::string("BusWash"));
    EXPECT_EQ(facts.TryGetValue("placement"), FactValue(std::string("BusWash")));
    // One set of facts keeps its random number. Two conditions of a rule would otherwise be
    // checked against different draws.
    EXPECT_EQ(facts.TryGetValue("random_percent"), facts.TryGetValue("random_percent"));
    EXPECT_EQ(Requirements::CustomSignals().at("onboarding_complete"), FactValue(std::string("false")));
}

TEST_F(LiveOps, AdvertisementsBetweenAreHeldBackForAReason) {
    const std::filesystem::path file = Files::GetDataFolder() / "gate.json";
    // Makes a start with the given values and asks the gate. The diary is emptied between the two,
    // so that it keeps what the question itself reports and not the assignments of the start.
    const auto ask = [&](const std::string& values, const std::string& placement = "AdJob") {
        std::string error;
        EXPECT_TRUE(Files::WriteSafely(file, values, error));
        StartWith(file);
        diary.Take();
        return InterstitialGate::GetReasonToSuppress(placement);
    };
    const std::string open = R"("zel_ff_interstitials_off": false, "zel_cfg_interstitial_grace_sessions": 0)";
    const std::string rule = "{" + open + R"(, "zel_cfg_interstitial_rules": {"interstitial_allowed":
        {"all": [{"fact": "placement", "op": "!=", "value": "AdJob"}]}}})";
    // Each step removes the reason before it: an empty page leaves them disabled, switching them
    // on leaves the grace sessions, and with 0 of those nothing is left and the reason is empty.
    EXPECT_EQ(ask("{}"), "disabled"); // nobody is made to watch any
    EXPECT_EQ(ask(R"({"zel_ff_interstitials_off": false})"), "grace");
    EXPECT_EQ(ask("{" + open + "}"), "");
    // The rule allows any placement but AdJob, so the same page holds back one and lets BusWash
    // through.
    EXPECT_EQ(ask(rule), "rule");
    EXPECT_EQ(ask(rule, "BusWash"), "");
    PlayerStats::RecordInterstitialShown();
    EXPECT_EQ(ask("{" + open + "}"), "gap");
    // The rules here are a text with an array, not an object. They are reported by their key and
    // then hold nothing back.
    EXPECT_EQ(ask("{" + open + R"(, "zel_cfg_interstitial_min_gap_sec": 0, "zel_cfg_interstitial_rules": "[]"})"), "");
    EXPECT_EQ(diary.Take(), (Lines{"zel_cfg_interstitial_rules"}));
}

// Segments are fixed by the first snapshot of a start. Level 7 is therefore ignored by the second
// snapshot, and only after the reset is it compared with the label from before and reported as
// "new>mid". The very first snapshot reports no change.
TEST_F(LiveOps, SegmentsAreFoundOutOnceAStart) {
    PlayerSegments::ResetStatics();
    PlayerSegments::SnapshotForSession();
    const std::string labels = PlayerSegments::AnalyticsCompact();
    EXPECT_TRUE(labels.starts_with("new|unknown|non_payer|healthy|")) << labels;
    PlayerData::Instance()->gameLevel = 7;
    PlayerSegments::SnapshotForSession();
    EXPECT_TRUE(diary.Take().empty());
    PlayerSegments::ResetStatics();
    PlayerSegments::SnapshotForSession();
    EXPECT_EQ(diary.Take(), (Lines{"new>mid"}));
    EXPECT_EQ(PlayerSegments::Current("lifecycle"), "mid");
}

} // namespace liveops
