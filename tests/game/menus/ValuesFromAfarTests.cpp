// Whatever is set from afar, the menu opens, for a newcomer as for an old company.

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/career/event/LiveEvent.h"
#include "game/services/plugins/GamePluginManager.h"
#include "game/services/remote/RemoteConfigReceiver.h"
#include "tests/engine/net/LocalServer.h"
#include "tests/game/menus/MenuTest.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

using namespace player;
using services::RemoteConfigReceiver;

namespace menus {
namespace {

// Those that the game comes with, and those that it only looks for.
std::set<std::string> GetKeys() {
    std::set<std::string> keys = {
        "live_event_extra_days",      "quick_job_base_reward",     "quick_job_km_multiplier",
        "quick_job_yard_start_bonus", "quick_job_rest_stop_bonus", "quick_job_category_multiplier",
        "quick_job_ads_per_category", "quick_job_band_terrains",   "quick_job_band_reststop",
        "quick_job_band_depot",       "onboarding_reward",         "zel_cfg_segments",
        "zel_cfg_interstitial_rules"};
    // Keys that are in both places count once, as this is a set.
    for (const auto& [key, value] : RemoteConfigReceiver::Get().GetAll()) {
        keys.insert(key);
    }
    return keys;
}

// Address and clock belong to the whole process, so both are put back after each test; a later one
// would otherwise live in the year 2031.
class ValuesFromAfar : public MenuTest {
protected:
    ~ValuesFromAfar() override {
        RemoteConfigReceiver::Get().SetAddress("");
        WallClock::UseSystemClock();
    }

    // As a document from there has left them.
    static void SetAll(const std::string& value) {
        // All keys get the same text, whatever kind of value the game expects there. Even "{}"
        // goes in as a string, not as an object.
        Json document = Json::Members();
        for (const std::string& key : GetKeys()) {
            document.Set(key, value);
        }
        RemoteConfigReceiver::Get().SetAddress("/values.json");
        std::string error;
        // The file is written before Reset, so that it is there when the receiver begins anew. A
        // failed assertion leaves only this function, not the test that called it.
        ASSERT_TRUE(Files::WriteSafely(Files::GetDataFolder() / "remote-values.json", document.Print(), error));
        RemoteConfigReceiver::Get().Reset();
    }
};

// Stands in for the player's one, and only remembers what was opened.
class Browser {
public:
    Browser() {
        std::string error;
        // The script writes its first argument to one file and then renames it to the one that
        // AwaitPage reads, so a half-written page is never seen.
        EXPECT_TRUE(
            Files::WriteSafely(_program, "#!/bin/sh\necho \"$1\" >\"$0.new\"\nmv \"$0.new\" \"$0.page\"\n", error));
        std::filesystem::permissions(_program, std::filesystem::perms::owner_all);
        // Our folder goes to the front of PATH, so that this program is found before one of the
        // same name in the system. It needs the right to be executed, given just above.
        setenv("PATH", (_program.parent_path().string() + ":" + _pathBefore).c_str(), 1);
    }
    ~Browser() { setenv("PATH", _pathBefore.c_str(), 1); }

    // Waits up to ten seconds of real time, since another process writes the page. The line break
    // that echo adds is trimmed, and "none" comes back if nothing was opened.
    std::string AwaitPage() const {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        std::optional<std::string> page;
        while (!page && std::chrono::steady_clock::now() < end) {
            std::this_thread::yield();
            page = Files::Read(_program.string() + ".page");
        }
        return std::string(Trim(page.value_or("none")));
    }

private:
    // Linux desktops open links with a program of this name. Both fields are set before the
    // constructor's body runs, so the old PATH is kept before it is changed.
    std::filesystem::path _program = Files::GetDataFolder() / "xdg-open";
    std::string _pathBefore = std::getenv("PATH");
};

} // namespace

TEST_F(ValuesFromAfar, NameAPageThatListsStations) {
    const std::string page = "https://stations.example/all?from=game";
    // Opens the menu anew each time, so that the second look is at a radio page built after the
    // values have come.
    const auto openRadio = [] {
        OpenMenu();
        TapIcon("Settings");
        Tap("Radio");
        EXPECT_TRUE(Sees("Add station"));
    };
    openRadio();
    EXPECT_FALSE(Sees("Find Stations"));

    const LocalServer server([&](httplib::Server& pages) {
        pages.Get("/values", Answer(200, "{\"radio_station_directory\": \"" + page + "\"}"));
    });
    RemoteConfigReceiver& receiver = RemoteConfigReceiver::Get();
    receiver.SetAddress(server.GetAddress("/values"));
    const RoutineRef start = services::GamePluginManager::Get()->StartRoutine(receiver.Initialize(nullptr));
    // The reference turns false when the routine has ended; only then are the values there to be
    // looked for.
    EXPECT_TRUE(World::StepFor(20, [&] { return !start; }));
    openRadio();
    const Browser browser;
    Tap("Find Stations");
    EXPECT_EQ(browser.AwaitPage(), page);
}

// Seven values on two days: the largest int and its negative, a number far beyond it, a word, and
// JSON of the wrong kind. Each round looks first as a newcomer and then with a company.
TEST_F(ValuesFromAfar, LeaveAMenu) {
    for (const int day : {3, 20}) { // with the month's event and without
        for (const char* value : {"2147483647", "-2147483647", "1e308", "nonsense", "{}", "[]", "true"}) {
            SCOPED_TRACE(value);
            WallClock::Set(DateTime::FromDate(2031, 5, day, 9, 0, 0, ClockKind::Utc));
            StartAnew();
            SetAll(value);
            const LogRecorder log;
            OpenMenu();
            Wait(1);
            EXPECT_TRUE(Sees("Welcome aboard"));
            career::PreparePlayer();
            company::PrepareCompany();
            // The second opening meets whatever the first one has left behind.
            for (int start = 0; start < 2; ++start) {
                OpenMenu();
                Tap("Jobs");
                EXPECT_TRUE(Sees("Take Job"));
            }
            for (const LogLine& line : log.GetLines()) {
                EXPECT_LT(line.level, LogLevel::Error) << line.text;
            }
        }
    }
}

TEST_F(ValuesFromAfar, LengthenAnEventOnceThereIsOne) {
    StartAnew();
    SetAll("5");
    // The event is refreshed after the clock is set, so that the answer belongs to the new day.
    const auto isRunning = [](int month, int day) {
        WallClock::Set(DateTime::FromDate(2031, month, day, 9, 0, 0, ClockKind::Utc));
        career::LiveEventSystemSO::Get().Refresh();
        return career::LiveEventSystemSO::Get().IsRunning();
    };
    // The days are asked in order of time. On 9 May no event has run since the new start, and five
    // extra days alone do not make one. On 3 June one runs, and it lasts through the 12th, five
    // days after the 7th, but not to the 13th.
    EXPECT_FALSE(isRunning(5, 9));
    EXPECT_TRUE(isRunning(6, 3));
    EXPECT_TRUE(isRunning(6, 12));
    EXPECT_FALSE(isRunning(6, 13));
}

} // namespace menus
