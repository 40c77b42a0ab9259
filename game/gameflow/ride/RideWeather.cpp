#include "game/gameflow/ride/RideWeather.h"

#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/weather/Daylight.h"

#include <algorithm>

namespace gameflow {

COMPONENT_CODE(RideWeather)

// The first one also stands for skies that none of them names.
static constexpr GameWeatherData gameWeatherDatas[] = {
    {"ClearDay", 31.0f, vehicle::Weather::Summer},   {"ClearNoon", 37.0f, vehicle::Weather::Summer},
    {"ClearNight", 25.0f, vehicle::Weather::Summer}, {"Cloudy", 29.0f, vehicle::Weather::Cloudy},
    {"Rain", 25.0f, vehicle::Weather::Rainy},        {"Storm", 24.0f, vehicle::Weather::Rainy},
    {"Foggy", 21.0f, vehicle::Weather::Winter},      {"Snow", 4.0f, vehicle::Weather::Winter}};

static bool IsNightAt(float hour) { return hour < 7.0f || hour >= 19.0f; }

bool RideWeather::IsNight() const { return IsNightAt(GetRide()._gameData->environmentInputData.timeInHours); }

static std::string GetSkyName(const weather::EnvironmentInputData& start) {
    const float hour = start.timeInHours;
    const std::string_view partOfDay = IsNightAt(hour) ? "Night" : hour >= 11.0f && hour < 16.0f ? "Noon" : "Day";
    return std::string(engine::ToText(start.environmentWeatherPreset)) + std::string(partOfDay);
}

const GameWeatherData& RideWeather::GetGameWeatherData() const {
    const std::string sky = GetSkyName(GetRide()._gameData->environmentInputData);
    const auto* const found =
        std::ranges::find_if(gameWeatherDatas, [&](const GameWeatherData& each) { return each.IsMatching(sky); });
    return found != std::end(gameWeatherDatas) ? *found : gameWeatherDatas[0];
}

void RideWeather::BeginWeatherRide() {
    const auto plan = GetRide()._gameData->rideEnvironmentPlan.value_or(weather::RideEnvironmentPlan());
    weather::ShowHour(plan.startHour + plan.startMinute / 60.0f);
    _weatherRideStarted = true;
}

} // namespace gameflow
