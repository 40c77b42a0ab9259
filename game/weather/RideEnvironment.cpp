/*
 * Turns a departure or a player's choice into the plan of a ride's start. Both factories send the
 * weather through ForDeparture, which first coerces it to one a ride may begin in and then checks
 * the clock, and both take their seed from BuildSeed. They leave the timeline empty, for others to
 * fill.
 */
#include "game/weather/RideEnvironment.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

namespace weather {

// Storm and HeavyRain soften to LightRain, while snow, fog and None fall to Clear. Cloudy2 and
// Cloudy4 pass unchanged although IsDark counts them as dark, so the hour must still be checked
// afterwards.
WeatherType RideStartWeather::Coerce(WeatherType weather) {
    switch (weather) {
    case WeatherType::Cloudy:
    case WeatherType::Cloudy3:
        return WeatherType::Cloudy;
    case WeatherType::LightRain:
    case WeatherType::HeavyRain:
    case WeatherType::Storm:
        return WeatherType::LightRain;
    case WeatherType::Cloudy2:
    case WeatherType::Cloudy4:
        return weather;
    default:
        return WeatherType::Clear;
    }
}

bool RideStartWeather::IsDark(WeatherType weather) {
    switch (weather) {
    case WeatherType::LightRain:
    case WeatherType::HeavyRain:
    case WeatherType::Cloudy2:
    case WeatherType::Cloudy3:
    case WeatherType::Cloudy4:
    case WeatherType::Storm:
        return true;
    default:
        return false;
    }
}

// The check comes after coercing: at 15:00 Cloudy3 has become Cloudy, which isn't dark, and stays.
// A Storm gives LightRain at minute 839 and Clear at 840.
WeatherType RideStartWeather::ForDeparture(WeatherType weather, int startMinutes) {
    constexpr int lastDarkStart = 14 * 60;
    const WeatherType coerced = Coerce(weather);
    return startMinutes >= lastDarkStart && IsDark(coerced) ? WeatherType::Clear : coerced;
}

RideEnvironmentPlan RideEnvironmentPlan::FromDeparture(const EnvironmentWeatherWithTime& departure,
                                                       std::string_view jobId) {
    return {.authored = true,
            .startHour = static_cast<float>(departure.timeInHours),
            .startMinute = static_cast<float>(departure.timeInMinutes),
            .startWeather = RideStartWeather::ForDeparture(departure.weatherType, departure.GetMinuteOfDay()),
            .weatherSeed = BuildSeed(jobId),
            .weatherTimeline = {}};
}

RideEnvironmentPlan RideEnvironmentPlan::FromExplicit(float hours, float minutes, WeatherType weather) {
    // Fractions of a minute are cut off, so 13.5 hours and 29.9 minutes count as 839, still before
    // the limit.
    const int startMinutes = static_cast<int>(hours * 60.0f + minutes);
    return {.authored = true,
            .startHour = hours,
            .startMinute = minutes,
            .startWeather = RideStartWeather::ForDeparture(weather, startMinutes),
            .weatherSeed = BuildSeed(""),
            .weatherTimeline = {}};
}

std::int32_t RideEnvironmentPlan::BuildSeed(std::string_view jobId) {
    if (jobId.empty()) {
        // The way through 64 bits keeps the low bits of the milliseconds; a double too large for
        // 32 bits can't be cast to them directly.
        return static_cast<std::int32_t>(static_cast<std::int64_t>(engine::Time::GetRealNow() * 1000.0));
    }
    // Unsigned, so that long names wrap round instead of overflowing. "A" gives 17 * 31 + 65 =
    // 592.
    std::uint32_t seed = 17;
    for (const char letter : jobId) {
        seed = seed * 31 + static_cast<unsigned char>(letter);
    }
    return static_cast<std::int32_t>(seed);
}

float RideEnvironmentPlan::GetStartTimeInHours() const {
    // Wraps past midnight: 23 hours and 90 minutes give 0.5.
    return engine::Repeat(startHour + startMinute / 60.0f, 24.0f);
}

std::string RideEnvironmentPlan::ToString() const {
    const std::string start = engine::Format("{0} @ {1:00}:{2:00}", engine::ToText(startWeather),
                                             static_cast<int>(startHour), static_cast<int>(startMinute));
    return start + (HasTimeline() ? engine::Format(" ({0} tiles)", static_cast<int>(weatherTimeline.size()))
                                  : " (no timeline)");
}

} // namespace weather
