// Weather that turns, wets the ground, and belongs to places.

#include "game/sky/WeatherController.h"

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherZone.h"

#include "engine/World.h"
#include "engine/physics/Body.h"

#include <gtest/gtest.h>

using namespace engine;

namespace sky {
namespace {

// Drives a sky's WeatherController by hand, a quarter of a second at a time, and checks how it
// blends, wets the ground, strikes and gives way to zones. The fixture makes a rainy and a dry
// weather and takes the controller out of a fresh sky. The zone's test steps the world instead, as
// it needs physics. The remaining tests look at the parts below the controller: weather files,
// random numbers, the blending of states and the schedule.
class WeatherControllerTest : public testing::Test {
protected:
    void SetUp() override {
        _rain->rain = 1;
        _rain->wetnessTarget = 1;
        _rain->transitionSeconds = 0; // as the controller has it: 15
        _dry->transitionSeconds = 4;
        _dry->windDirection = 10;
    }

    void TearDown() override {
        // The sky goes first, as its controller may still be showing these weathers.
        World::Clear();
        DestroyAsset(*_rain);
        DestroyAsset(*_dry);
    }

    void Pass(float seconds) {
        // 7.5 s make 30 ticks. The small margin keeps rounding from adding another.
        for (float t = 0; t < seconds - 0.01f; t += 0.25f) {
            _controller.Tick(0.25f);
        }
    }

    Ref<WeatherType> _rain = &CreateAsset<WeatherType>("Rain");
    Ref<WeatherType> _dry = &CreateAsset<WeatherType>("Dry");
    // A reference into the sky, good until the world is cleared. Clearing it here first leaves no
    // other sky beside this one.
    WeatherController& _controller = []() -> WeatherController& {
        World::Clear();
        return AddSky(SceneObject::Create("Sky")).weather;
    }();
};

TEST(WeatherTypeTest, NonsenseInAFileLeavesTheWorldLit) {
    WeatherType weather;
    weather.sunIntensityMultiplier = weather.ambientIntensityMultiplier = weather.flatCloudOvercast = -1e30f;
    weather.Validate();
    // Nonsense becomes the neutral value, not the nearest limit: a multiplier of 0 would leave the
    // world dark.
    EXPECT_EQ(weather.sunIntensityMultiplier, 1.0f);
    EXPECT_EQ(weather.ambientIntensityMultiplier, 1.0f);
    EXPECT_EQ(weather.flatCloudOvercast, 0.0f);
}

TEST_F(WeatherControllerTest, BlendsFromWhatIsThereAndTheGroundDriesSlowly) {
    EXPECT_FALSE(_controller.SetWeather(nullptr));
    EXPECT_TRUE(_controller.SetWeather(_rain));
    Pass(7.5f);
    // Half of the 15 s that stand in for a transition of 0.
    EXPECT_NEAR(_controller.GetState().rain, 0.5f, 0.01f);
    _controller.SetWeather(_dry);
    EXPECT_NEAR(_controller.GetState().rain, 0.5f, 0.01f) << "it jumped back to the old weather";
    // Exactly the dry weather's transition, which has to end at 0 and not just near it.
    Pass(4);
    EXPECT_EQ(_controller.GetState().rain, 0.0f);

    _controller.SetWeatherInstant(_rain);
    EXPECT_EQ(_controller.GetState().wetness, 1.0f);
    _controller.SetWeather(_dry);
    Pass(24);
    // The sky cleared after 4 s, but the ground takes far longer, so wetness can't simply follow
    // the blend.
    EXPECT_GT(_controller.GetState().wetness, 0.7f);
    Pass(100);
    EXPECT_EQ(_controller.GetState().wetness, 0.0f) << "it stopped drying when the sky had cleared up";
}

TEST_F(WeatherControllerTest, StrikesOnlyForThoseWhoWatchAndNotTwiceInARow) {
    _rain->lightningProbability = 1;
    // So high a rate makes a strike all but certain once the rest is over, and the count then
    // depends on the rest alone.
    _controller.lightningRateMultiplier = 1000;
    _controller.SetWeatherInstant(_rain);
    int strikes = 0;
    _controller.OnLightning.Add([&strikes](float strength) { strikes += strength >= 0.5f && strength <= 1.0f; });
    Pass(7);
    EXPECT_EQ(strikes, 4); // one every 1.75 s: 1.5 s of rest, and the next tick
}

TEST_F(WeatherControllerTest, AZoneHasItsOwnWeatherUntilWhoEnteredItIsGone) {
    _controller.SetWeatherInstant(_dry);
    SceneObject& place = SceneObject::Create("Zone");
    place.AddComponent<BoxCollider>().SetBox({}, {10, 10, 10});
    auto& zone = place.AddComponent<WeatherZone>();
    zone.weather = _rain;
    zone.transitionSeconds = 0;
    // The test never asked for a trigger. The zone has to see to it, or buses would bump into it.
    EXPECT_TRUE(place.GetComponent<BoxCollider>()->IsTrigger());
    for (int visit = 0; visit < 2; ++visit) { // the second time, too
        SceneObject& bus = SceneObject::Create("Bus");
        bus.SetTag("Player");
        bus.AddComponent<Body>().SetKinematic(true);
        bus.AddComponent<BoxCollider>().SetBox({}, {1, 1, 1});
        World::StepFor(0.2);
        EXPECT_TRUE(_controller.GetCurrent() == _rain) << visit;
        // The bus vanishes inside the zone without driving out, and the zone has to notice that by
        // itself.
        bus.DestroyNow();
        World::StepFor(0.2);
        EXPECT_TRUE(_controller.GetCurrent() == _dry) << visit;
    }
}

TEST(WeatherRandomTest, GivesTheSameNumbersForTheSameSeed) {
    // The exact numbers are fixed here, as another sequence would change what every seed leads to.
    // Seed 0 has to work like any other.
    EXPECT_NEAR(WeatherRandom(1).NextFloat(), 0.0000629f, 1e-7f);
    WeatherRandom random(0);
    EXPECT_NEAR(random.NextFloat(), 0.31659f, 1e-5f);
    EXPECT_NEAR(random.NextFloat(), 0.87571f, 1e-5f);
}

TEST(WeatherStateTest, TheWindTurnsTheShorterWay) {
    const auto blend = [](float from, float to, float share) {
        return WeatherState::Lerp({.windDirection = from}, {.windDirection = to}, share).windDirection;
    };
    // From 350 to 10 it is 20 degrees across north, so the middle is 0. A plain average would give
    // 180, the opposite wind.
    EXPECT_EQ(blend(350, 10, 0.5f), 0.0f);
    EXPECT_EQ(blend(10, 350, 0.5f), 0.0f);
    // A share above 1 counts as 1; otherwise the wind would overshoot to 90.
    EXPECT_EQ(blend(10, 50, 2), 50.0f);
}

TEST(WeatherScheduleTest, PicksByWeightSeasonAndHour) {
    auto& schedule = CreateAsset<WeatherSchedule>("Schedule");
    const Ref<WeatherType> a = &CreateAsset<WeatherType>("A"), b = &CreateAsset<WeatherType>("B");
    // An entry without a weather must not count. B then has 3 of 4 parts, or 3000 of 4000 picks;
    // with the 9 counted it would be about 920.
    schedule.fallback.entries = {{a, 1}, {b, 3}, {nullptr, 9}};
    schedule.seasons[1].morning.entries = {{a, 1}}; // summer
    schedule.avoidImmediateRepeat = false;
    WeatherRandom random(7);
    int counts[2] = {};
    for (int i = 0; i < 4000; ++i) {
        ++counts[schedule.Pick(1, false, 9, nullptr, random) == b];
    }
    EXPECT_NEAR(counts[1], 3000, 120);
    schedule.avoidImmediateRepeat = true;
    // With B just shown, A is all that is left, whatever the weights.
    EXPECT_TRUE(schedule.Pick(1, false, 9, b, random) == a);
    EXPECT_TRUE(schedule.Pick(7, false, 9, a, random) == a) << "there is no other one";
    EXPECT_TRUE(schedule.Pick(7, false, 12, a, random) == b) << "the morning is over";
    EXPECT_TRUE(schedule.Pick(12, true, 9, a, random) == a) << "Christmas is in summer there";
    schedule.minHoldSeconds = 600;
    schedule.maxHoldSeconds = 60;
    // With the limits the wrong way round, the maximum holds.
    EXPECT_EQ(schedule.RollHoldSeconds(random), 60.0f);
    for (DataAsset* asset :
         {static_cast<DataAsset*>(&schedule), static_cast<DataAsset*>(a.Get()), static_cast<DataAsset*>(b.Get())}) {
        DestroyAsset(*asset);
    }
}

} // namespace
} // namespace sky
