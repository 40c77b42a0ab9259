// Whatever is set from afar, the menu opens, for a newcomer as for an old company.

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "game/career/event/LiveEvent.h"
#include "game/services/remote/RemoteConfigReceiver.h"
#include "tests/game/menus/MenuTest.h"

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
        "zel_cfg_interstitial_rules", "radio_station_directory"};
    for (const auto& [key, value] : RemoteConfigReceiver::Get().GetAll()) {
        keys.insert(key);
    }
    return keys;
}

class ValuesFromAfar : public MenuTest {
protected:
    ~ValuesFromAfar() override {
        RemoteConfigReceiver::Get().SetAddress("");
        WallClock::UseSystemClock();
    }

    // As a document from there has left them.
    static void SetAll(const std::string& value) {
        Json document = Json::Members();
        for (const std::string& key : GetKeys()) {
            document.Set(key, value);
        }
        RemoteConfigReceiver::Get().SetAddress("/values.json");
        std::string error;
        ASSERT_TRUE(Files::WriteSafely(Files::GetDataFolder() / "remote-values.json", document.Print(), error));
        RemoteConfigReceiver::Get().Reset();
    }
};

} // namespace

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
    const auto isRunning = [](int month, int day) {
        WallClock::Set(DateTime::FromDate(2031, month, day, 9, 0, 0, ClockKind::Utc));
        career::LiveEventSystemSO::Get().Refresh();
        return career::LiveEventSystemSO::Get().IsRunning();
    };
    EXPECT_FALSE(isRunning(5, 9));
    EXPECT_TRUE(isRunning(6, 3));
    EXPECT_TRUE(isRunning(6, 12));
    EXPECT_FALSE(isRunning(6, 13));
}

} // namespace menus
