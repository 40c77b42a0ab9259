// The sky's clock, and where sun and moon stand by it.

#include "game/sky/TimeOfDay.h"

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"

#include "engine/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace sky {
namespace {

// Checks the clock by numbers worked out beforehand: the sun's height, the turn of hours and days,
// and the date that a moon's age leads to. The first two tests use a bare TimeOfDay with its
// default place and date, while the moon's goes through WeatherBridge, which needs a sky.
TEST(TimeOfDayTest, TheSunStandsWhereItDoesOverIndia) {
    TimeOfDay clock;
    EXPECT_NEAR(clock.GetSunAltitude(), 44.7f, 0.1f);
    EXPECT_NEAR(clock.GetSunriseHour(), 5.58f, 0.02f);
    EXPECT_NEAR(clock.GetSunsetHour(), 18.96f, 0.02f);
    clock.hour = 12; // written directly, and still seen at the next read
    EXPECT_NEAR(clock.GetSunAltitude(), 85.3f, 0.1f);
    EXPECT_EQ(clock.GetMoonDirection().y, -clock.GetSunDirection().y);

    clock.SetFixedSunHours(6, 18);
    // Sunrise and sunset are where the sun's centre stands 0.833 degrees below the horizon, the
    // usual allowance for refraction and the sun's radius.
    for (const float hour : {6.0f, 18.0f}) {
        clock.hour = hour;
        EXPECT_NEAR(clock.GetSunAltitude(), -0.833f, 0.02f) << hour;
    }
    EXPECT_NEAR(clock.GetSolarTime(), 0.75f, 0.001f);
    clock.SetFixedSunHours(18, 6); // makes no sense
    EXPECT_NEAR(clock.GetSunsetHour(), 18.96f, 0.02f);
    clock.latitude = 90;
    clock.hour = 0;
    EXPECT_FALSE(clock.IsNight()) << "the sun of a polar summer never sets";
}

TEST(TimeOfDayTest, ItsClockStopsWhereItIsToldAndKnowsMidnight) {
    TimeOfDay clock;
    clock.hour = 17.4f;
    clock.Tick(60 * 0.3f); // 0.3 hours
    EXPECT_EQ(clock.hour, 17.5f);
    clock.Tick(60);
    EXPECT_EQ(clock.hour, 17.5f);

    int hours = 0, days = 0;
    clock.OnHourChanged.Add([&hours](int) { ++hours; });
    clock.OnDayChanged.Add([&days](DateTime) { ++days; });
    // 17.5 + 6.6 = 24.1, so it is 0.1 on the next day. Two hours back from there is 22.1 on the
    // day before.
    clock.AdvanceHours(6.6f); // whatever hour it is to stop at
    EXPECT_NEAR(clock.hour, 0.1f, 1e-4f);
    EXPECT_EQ(clock.day, 22);
    clock.AdvanceHours(-2);
    EXPECT_NEAR(clock.hour, 22.1f, 1e-4f);
    EXPECT_EQ(clock.day, 21);
    // One for each jump, not one for each hour passed over.
    EXPECT_EQ(hours, 2);
    EXPECT_EQ(days, 2);
}

TEST(TimeOfDayTest, TheMoonsAgeMovesTheDateToTheNearestSuchNight) {
    WeatherBridge::ResetStatics();
    int hour = 9, minute = 9;
    EXPECT_FALSE(WeatherBridge::SetMoonAge(3));
    EXPECT_FALSE(WeatherBridge::TryGetTimeOfDay(hour, minute));
    EXPECT_EQ(hour + minute, 0);

    TimeOfDay& clock = AddSky(SceneObject::Create("Sky")).time;
    clock.SetDate(2000, 1, 6);
    struct Case {
        float age;
        DateTime date;
    };
    // Ages count from the date set above, not from where the last case led: 14.77 days before 6
    // January is nearer than 14.76 + 0.01 and more after it.
    for (const Case& each : {Case{0, DateTime::FromDate(2000, 1, 6)}, Case{10, DateTime::FromDate(2000, 1, 16)},
                             Case{14.77f, DateTime::FromDate(1999, 12, 22)}}) {
        EXPECT_TRUE(WeatherBridge::SetMoonAge(each.age));
        EXPECT_EQ(clock.GetDate(), each.date) << each.age;
        // The cosine compares phases on a circle, so 0.99 and 0.01 count as close.
        EXPECT_NEAR(std::cos(2 * pi * (clock.GetMoonPhase() - each.age / 29.53f)), 1.0f, 0.03f) << each.age;
    }
    WeatherBridge::SetTimeOfDay(-1);
    EXPECT_EQ(clock.hour, 23.0f);
    World::Clear();
}

} // namespace
} // namespace sky
