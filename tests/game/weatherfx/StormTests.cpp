// How a storm strikes and sounds.

#include "game/weatherfx/storm/WeatherAmbientAudio.h"
#include "game/weatherfx/storm/WeatherLightningSchedule.h"

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"

#include "engine/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace weatherfx {
namespace {

// Measures how often lightning strikes in different weather and how long thunder takes to arrive.
// Each test gets a cleared world with a new sky and a ride object, to which it adds the schedule
// or the sound. The first test reads the sky's strike counter, the second raises lightning events
// itself and watches the queue of pending thunder.
class StormTest : public testing::Test {
protected:
    void TearDown() override { World::Clear(); }

    // Members are initialised in order of declaration, so the world is cleared before the sky and
    // the ride are made; cleared later, it would take them away again.
    sky::SkyWeatherSystem& _sky = []() -> sky::SkyWeatherSystem& {
        World::Clear();
        return sky::AddSky(SceneObject::Create("Sky"));
    }();
    SceneObject& _ride = SceneObject::Create("Ride");
};

TEST_F(StormTest, StrikesOftenInAStormLessInRainAndNeverBelowAClearSky) {
    _ride.AddComponent<WeatherLightningSchedule>();
    const auto countStrikes = [this](const char* weather) {
        sky::WeatherBridge::ChangeWeather(weather, true);
        // The counter keeps growing, so only the difference belongs to this weather.
        const int before = _sky.effects.lightning.GetStrikeCount();
        for (int i = 0; i < 3000; ++i) {
            World::Step(0.2f); // ten minutes
        }
        return _sky.effects.lightning.GetStrikeCount() - before;
    };
    const int inStorm = countStrikes("Storm"), inRain = countStrikes("Rain");
    EXPECT_GT(inStorm, 20);
    EXPECT_LT(inStorm, 80);
    EXPECT_GT(inRain, 5);
    EXPECT_LT(inRain, inStorm);
    // Clear comes right after ten minutes of rain, and nothing may carry over from it.
    EXPECT_EQ(countStrikes("Clear"), 0);
}

TEST_F(StormTest, ThunderComesLaterFromFarAway) {
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    const WeatherAmbientAudio& audio = WeatherAmbientAudio::Add(_ride);
    World::Step(0.02f);
    // Sound needs 1 s for 343 m. It would need about 14.6 s for 5000 m, but the delay ends at 4 s.
    // Each is checked 0.1 s before and after.
    for (const auto& [metres, seconds] : {std::pair{343.0f, 1.0f}, {5000.0f, 4.0f}}) {
        sky::SkyWeatherEvents::Lightning.Raise({0, 0, metres}, 1.0f);
        World::StepFor(seconds - 0.1f);
        EXPECT_EQ(audio.GetPendingThunder(), 1u) << metres;
        World::StepFor(0.2f);
        EXPECT_EQ(audio.GetPendingThunder(), 0u) << metres;
    }
}

} // namespace
} // namespace weatherfx
