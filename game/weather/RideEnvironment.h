#pragma once
// The weather and the clock with which a ride begins, as its job promised them.

#include "engine/core/Fields.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace weather {

GAME_ENUM(WeatherType, int, Clear, Cloudy, LightRain, HeavyRain, LightSnow, HeavySnow, Cloudy2, Cloudy3, Cloudy4, Foggy,
          Storm, None)

// What the panels of the ride show.
struct EnvironmentInputData {
    WeatherType environmentWeatherPreset = WeatherType::None;
    float timeInHours = 8.0f;
    float timeInMinutes = 30.0f;
    RECORD(EnvironmentInputData, environmentWeatherPreset, timeInHours, timeInMinutes)
};

// When a job departs, and in which weather.
struct EnvironmentWeatherWithTime {
    WeatherType weatherType = WeatherType::Clear;
    std::int32_t timeInHours = 8;
    std::int32_t timeInMinutes = 0;
    RECORD(EnvironmentWeatherWithTime, weatherType, timeInHours, timeInMinutes)

    bool IsPossible() const { return timeInHours >= 0 && timeInHours < 24 && timeInMinutes >= 0 && timeInMinutes < 60; }
    int GetMinuteOfDay() const { return timeInHours * 60 + timeInMinutes; }
};

// In which weather rides may begin: nobody starts in snow or fog, nor in the rain after 14:00.
struct RideStartWeather {
    static WeatherType Coerce(WeatherType weather);
    static bool IsDark(WeatherType weather);
    static WeatherType ForDeparture(WeatherType weather, int startMinutes);
};

struct RideEnvironmentPlan {
    bool authored = false; // chosen by a job or a player
    float startHour = 8.0f;
    float startMinute = 0.0f;
    WeatherType startWeather = WeatherType::Clear;
    bool advanceTime = true;
    std::int32_t weatherSeed = 0;             // the same job has the same sky again
    std::vector<WeatherType> weatherTimeline; // one a tile of the route
    RECORD(RideEnvironmentPlan, authored, startHour, startMinute, startWeather, advanceTime, weatherSeed,
           weatherTimeline)

    static RideEnvironmentPlan FromDeparture(const EnvironmentWeatherWithTime& departure, std::string_view jobId);
    // As a player chose it. It has another sky on the way each time.
    static RideEnvironmentPlan FromExplicit(float hours, float minutes, WeatherType weather);
    static std::int32_t BuildSeed(std::string_view jobId); // of an empty name another one each time

    float GetStartTimeInHours() const; // 0..24
    bool HasTimeline() const { return !weatherTimeline.empty(); }
    std::string ToString() const; // "LightRain @ 9:05 (no timeline)"
};

} // namespace weather
