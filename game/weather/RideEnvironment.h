#pragma once
// The weather and the clock with which a ride begins, as its job promised them.

#include "engine/core/Fields.h"

#include <cstdint>
#include <string>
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
};

} // namespace weather
