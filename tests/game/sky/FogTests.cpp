// What hangs in the air, and clouds that shade the land.

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"

#include "engine/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace sky {
namespace {

class FogTest : public testing::Test {
protected:
    void TearDown() override { World::Clear(); }

    // Share of the view lost for each metre at the ground.
    float GetDensity(const char* weather, float hour) {
        WeatherBridge::ChangeWeather(weather, true);
        _sky.time.SetTimeOfDay(hour);
        // Comes last, so that the density belongs to the new weather and hour at once. Without it
        // the fog would still be on its way from the state before.
        _sky.SnapToCurrentWeather();
        return SceneLighting::Get().fogDensity;
    }

    // Runs anew for each test, as gtest makes a new fixture object every time. The World is
    // emptied before the sky is added, so nothing left over can stand beside it.
    SkyWeatherSystem& _sky = []() -> SkyWeatherSystem& {
        World::Clear();
        return AddSky(SceneObject::Create("Sky"));
    }();
};

TEST_F(FogTest, OneSeesLeastInFogThenInStormsAndMist) {
    const float clear = GetDensity("Clear", 10);
    // By 10 o'clock clear weather adds nothing to clearDensity, so the values are exactly equal;
    // at 6.8 the morning mist adds more than half again.
    EXPECT_EQ(clear, _sky.fog.clearDensity);
    EXPECT_GT(GetDensity("Clear", 6.8f), 1.5f * clear);
    const float rain = GetDensity("Rain", 10), storm = GetDensity("Storm", 10);
    EXPECT_GT(rain, clear);
    EXPECT_GT(storm, rain);
    EXPECT_GT(GetDensity("Foggy", 10), 3 * storm);
    EXPECT_GT(SceneLighting::Get().fogVeil, 0.0f) << "the sky stays clear above it";
}

TEST_F(FogTest, MistOfTheRainGoesSlowlyAndNothingJumps) {
    // Snaps to the storm, so the way down begins at its full density.
    GetDensity("Storm", 11);
    float last = SceneLighting::Get().fogDensity;
    WeatherBridge::ChangeWeather("Clear", true);
    for (int i = 0; i < 1200; ++i) {
        _sky.Tick(0.1f);
        const float density = SceneLighting::Get().fogDensity;
        // 1200 ticks of 0.1 seconds make two minutes. In each tick the density may change by less
        // than 0.0003, and by the end it must have arrived at the clear value.
        EXPECT_LT(std::fabs(density - last), 0.0003f);
        last = density;
    }
    EXPECT_NEAR(last, _sky.fog.clearDensity, 1e-5f);
}

TEST_F(FogTest, StaysAsItIsWhileTheGameIsHeld) {
    const float clear = GetDensity("Clear", 10);
    WeatherBridge::ChangeWeather("Foggy", true);
    _sky.Tick(0.1f);
    const float coming = SceneLighting::Get().fogDensity;
    // A tick without time must leave the fog halfway, exactly where the tick before put it.
    _sky.Tick(0.0f);
    EXPECT_EQ(SceneLighting::Get().fogDensity, coming);
    _sky.SnapToCurrentWeather();
    // The finished fog is over three times as dense as "coming", which proves that the fog was
    // still moving when it was held.
    EXPECT_GT(SceneLighting::Get().fogDensity, 3 * std::max(coming, clear));
}

TEST_F(FogTest, CloudsDrawTheirShadeOverTheLandWhileTheSunShinesBetweenThem) {
    // Shade needs both sun and gaps: at 23 there is no sun, and a storm leaves no gaps.
    for (const auto& [weather, hour, hasShade] :
         {std::tuple{"Cloudy", 12.0f, true}, {"Cloudy", 23.0f, false}, {"Storm", 12.0f, false}}) {
        GetDensity(weather, hour);
        EXPECT_EQ(SceneLighting::Get().cloudShade.x > 0.0f, hasShade) << weather << " at " << hour;
    }
}

} // namespace
} // namespace sky
