// The weather of a ride, planned and played.

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/plan/WeatherDirector.h"
#include "game/sky/plan/WeatherPlanner.h"
#include "game/sky/plan/WeatherRuleRunner.h"
#include "game/sky/plan/WeatherSequencer.h"

#include "engine/World.h"
#include "engine/assets/Resources.h"

#include <gtest/gtest.h>

using namespace engine;

namespace sky {
namespace {

using Weather = Ref<WeatherType>;

// Follows a ride's weather from its rules to the sky. WeatherRuleSet says which weather may come
// after which and at what hours, WeatherPlanner lays a timeline over the tiles of a ride, and
// WeatherDirector plays it into the sky's controller. The fixture loads the game's own rules, plan
// profile and weathers, so the expected numbers depend on those files as well as on the code.
// Rules made to be broken or closed are built in the tests and destroyed there.
Weather Get(std::string_view name) { return Resources::Load<WeatherType>("Sky/Weather/" + std::string(name)); }

class WeatherPlanTest : public testing::Test {
protected:
    void SetUp() override { World::Clear(); }
    void TearDown() override { World::Clear(); }

    // Some tiles of a kilometre each, on a morning.
    RideInput Drive(int tiles, std::uint32_t seed = 5) const {
        RideInput ride{.seed = seed, .startWeather = _clear, .tiles = {}};
        ride.tiles.assign(static_cast<std::size_t>(tiles), {0, 1000, false});
        return ride;
    }

    Ref<WeatherRuleSet> _rules = Resources::Load<WeatherRuleSet>("Sky/Rules");
    Ref<WeatherPlanProfile> _profile = Resources::Load<WeatherPlanProfile>("Sky/Plan");
    Weather _clear = Get("Clear"), _cloudy = Get("Cloudy"), _rain = Get("Rain"), _storm = Get("Storm");
};

TEST_F(WeatherPlanTest, TheRulesOfTheGameAreSoundAndGatherCloudsBeforeItRains) {
    EXPECT_EQ(_rules->Validate(), std::vector<std::string>());
    // A storm can't begin a ride, so the rules lead to the nearest they allow, which is rain.
    EXPECT_EQ(_rules->ResolveStart(_storm), _rain);
    EXPECT_GE(_rules->CountSteps(_clear, _rain, 9), 3);

    WeatherRuleSet& broken = CreateAsset<WeatherRuleSet>("Broken");
    broken.rules.resize(2);
    broken.rules[0] = {.weather = _clear, .anchor = true, .holdSeconds = {5, 1}, .next = {_rain}};
    // The whole list is compared, so Validate has to go on after the first fault and keep this
    // order.
    EXPECT_EQ(broken.Validate(),
              (std::vector<std::string>{
                  "Clear: hold must be positive with max >= min.", "Clear -> Rain: target has no rule.",
                  "Clear cannot start a ride and has no start fallback.", "Rule 1 has no weather.",
                  "Needs at least two anchors, or the weather never moves.", "No weather can start a ride."}));
    DestroyAsset(broken);
}

TEST_F(WeatherPlanTest, HoursOpenAndCloseTheWay) {
    // A window from 20 to 6 runs over midnight: 22 and 3 are in it, 12 is not. One from 6 to 6 is
    // empty, not a whole day.
    for (const auto& [from, to, hour, isIn] :
         {std::tuple{20, 6, 22, true}, {20, 6, 3, true}, {20, 6, 12, false}, {6, 6, 6, false}, {6, 9, 33, false}}) {
        const HourWindow window{static_cast<float>(from), static_cast<float>(to)};
        EXPECT_EQ(window.Contains(static_cast<float>(hour)), isIn) << from << " to " << to << " at " << hour;
    }
    WeatherRuleSet& rules = CreateAsset<WeatherRuleSet>("Nights");
    rules.rules = {{.weather = _clear, .anchor = true, .next = {_rain}},
                   {.weather = _rain, .anchor = true, .enterWindows = {{20, 6}}, .next = {_clear}}};
    WeatherSequencer sequencer(&rules, 1);
    sequencer.BeginAt(_clear, 12);
    EXPECT_FALSE(sequencer.RequestTarget(_rain, 12));
    // The one way out of Clear is closed at noon, so the sequencer stays where it is. At 22 the
    // window is open and the same call moves on.
    EXPECT_EQ(sequencer.Advance(12), _clear);
    EXPECT_EQ(sequencer.Advance(22), _rain);
    DestroyAsset(rules);
}

TEST_F(WeatherPlanTest, AFittingNumberOfChangesComesAtTheSeamsOfTiles) {
    const WeatherPlanner planner(_rules, _profile);
    for (const auto& [tiles, changes] : {std::pair{3, 2}, {10, 7}, {20, 13}}) {
        const WeatherTimeline plan = planner.Plan(Drive(tiles));
        EXPECT_NEAR(plan.GetChangeCount(), changes, 2) << tiles;
        EXPECT_LT(plan.steps.back().atSeconds, plan.totalSeconds - 30);
        // The same seed has to give the same plan, down to its description.
        EXPECT_EQ(plan.Describe(), planner.Plan(Drive(tiles)).Describe());
        for (std::size_t i = 1; i < plan.steps.size(); ++i) {
            EXPECT_TRUE(_rules->IsLegalStep(plan.steps[i - 1].weather, plan.steps[i].weather));
            // Place and tile have to agree: 2300 m is 300 m into tile 2, with tiles of 1000 m.
            EXPECT_NEAR(plan.steps[i].offsetMeters + 1000.0f * static_cast<float>(plan.steps[i].tileIndex),
                        plan.steps[i].atMeters, 1);
        }
    }
    EXPECT_TRUE(WeatherPlanner(nullptr, nullptr).Plan(Drive(3)).steps.empty());
}

TEST_F(WeatherPlanTest, APlanIsPlayedStepByStepAlsoByWhoGoesOnLater) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    auto& director = sky.GetObject().AddComponent<WeatherDirector>();
    director.ruleSet = _rules;
    auto& runner = sky.GetObject().AddComponent<WeatherRuleRunner>();
    runner.ruleSet = _rules;
    WeatherTimeline plan{1, 300, 3000, 1, {}};
    // A step is due in the middle of its blend. Cloudy, due at 100 s with a blend of 20, starts at
    // 90 s; Rain, due at 200 s with 10, would start at 195.
    plan.steps = {{_clear, 0}, {_cloudy, 100, 1000, 1, 0, 9, 20}, {_rain, 200, 2000, 2, 0, 10, 10}};
    const auto pass = [&](float seconds) {
        for (float t = 0; t < seconds - 0.01f; t += 0.25f) {
            sky.Tick(0.25f);
        }
    };

    ASSERT_TRUE(director.BeginRide(Drive(3), plan));
    // Cloudy would be due within these 200 s, but a paused ride's clock stands still.
    director.SetPaused(true);
    pass(200);
    EXPECT_EQ(sky.weather.GetCurrent(), _clear);
    director.SetPaused(false);
    pass(89);
    EXPECT_EQ(sky.weather.GetCurrent(), _clear);
    pass(2); // half of its blend early
    EXPECT_EQ(sky.weather.GetCurrent(), _cloudy);
    // The ride is 91 s old and Rain is due at 200, too far off for the tile to bring it.
    director.ReportTileEntered(2); // it comes on this tile, but not yet
    pass(1);
    EXPECT_EQ(sky.weather.GetCurrent(), _cloudy);
    pass(78);
    // Now at 170 s, the same report brings Rain before its own time of 195 s.
    director.ReportTileEntered(2);
    pass(1);
    EXPECT_EQ(sky.weather.GetCurrent(), _rain) << "the tile didn't bring its weather";

    director.BeginRide(Drive(3), plan, 150);
    EXPECT_EQ(sky.weather.GetCurrent(), _cloudy);
    // Who joins at 150 s finds Cloudy complete, without a blend from Clear.
    EXPECT_EQ(sky.weather.GetBlend(), 1.0f);
    EXPECT_TRUE(director.RequestWeather(_clear));
    // A granted request becomes the next step of the plan and is not shown at once.
    EXPECT_EQ(director.GetPlayer()->GetNext()->weather, _clear);
    EXPECT_FALSE(director.RequestWeather(Get("Foggy")));
    EXPECT_EQ(director.GetLastRefusal(), "Foggy: no legal route from Cloudy at 8.5h");

    int ends = 0;
    director.RideFinished.Add([&ends] { ++ends; });
    director.EndRide();
    director.EndRide();
    // Ending a ride twice must announce it once.
    EXPECT_EQ(ends, 1);
    // The runner has the sky whenever no ride is being played, so it takes over here.
    EXPECT_TRUE(runner.IsDriving()) << "nobody moves the weather any more";
}

TEST_F(WeatherPlanTest, AfterAJumpAllStepsComeOneAfterTheOther) {
    WeatherTimeline plan{1, 300, 3000, 1, {}};
    plan.steps = {{_clear, 0},
                  {_cloudy, 50, 500, 0, 0, 9, 20},
                  {_rain, 100, 1000, 1, 0, 9, 20},
                  {_clear, 150, 1500, 1, 0, 9, 20}};
    TimelinePlayer player(plan, {.driveByDistance = true});
    // Past 1500 m all three changes are due at the same moment.
    player.ReportDistance(2000);
    std::vector<float> blends;
    for (float t = 0; t < 12; t += 0.25f) {
        if (const auto change = player.Tick(0.25f)) {
            blends.push_back(change->blendSeconds);
        }
    }
    // None is skipped, or Clear would follow Clear without the rain. The first two are hurried to
    // 4 s because another waits behind them, and the last keeps its own 20.
    EXPECT_EQ(blends, (std::vector<float>{4, 4, 20}));
}

} // namespace
} // namespace sky
