#include "game/gameflow/ride/RideWeather.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/weather/Daylight.h"

#include <algorithm>
#include <cmath>

namespace gameflow {

COMPONENT_CODE(RideWeather)

// The first one also stands for skies that none of them names.
static constexpr GameWeatherData gameWeatherDatas[] = {
    {"ClearDay", 31.0f, vehicle::Weather::Summer},   {"ClearNoon", 37.0f, vehicle::Weather::Summer},
    {"ClearNight", 25.0f, vehicle::Weather::Summer}, {"Cloudy", 29.0f, vehicle::Weather::Cloudy},
    {"Rain", 25.0f, vehicle::Weather::Rainy},        {"Storm", 24.0f, vehicle::Weather::Rainy},
    {"Foggy", 21.0f, vehicle::Weather::Winter},      {"Snow", 4.0f, vehicle::Weather::Winter}};

static bool IsNightAt(float hour) { return hour < 7.0f || hour >= 19.0f; }

bool RideWeather::IsNight() const { return IsNightAt(_hour); }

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
    const GameData& ride = *GetRide()._gameData;
    const auto plan = ride.rideEnvironmentPlan.value_or(weather::RideEnvironmentPlan());
    _hour = plan.startHour + plan.startMinute / 60.0f;
    SetWeather(plan.startWeather);
    _weatherRideStarted = true;
}

void RideWeather::SetWeather(weather::WeatherType weather) {
    _sky = weather::Sky::Of(weather);
    SetHour(_hour);
    if (!_rain && _sky.rain > 0.0f) {
        _rain = &weather::Rain::Add(GetObject());
    }
    if (_rain) {
        _rain->SetAmount(_sky.rain);
    }
    if (_drops) {
        _drops->SetRain(_sky.rain);
    }
}

void RideWeather::SetHour(float hour) {
    _hour = engine::Repeat(hour, 24.0f);
    _shownHour = _hour;
    ShowLight(_hour);
}

void RideWeather::Keep(CheckPointSaveDataItem& left) const { left.soFar.hour = _hour; }

void RideWeather::Resume(const CheckPointSaveDataItem& left) {
    if (left.soFar.hour >= 0.0f) {
        SetHour(left.soFar.hour);
    }
}

// Whoever leaves his bus standing finds it an hour later, not on another day.
void RideWeather::Tick() {
    constexpr float kilometresPerHour = 60.0f, standing = 8.0f / 3.6f; // then it runs as if the bus drove that fast
    constexpr float longestStand = 1.0f, lightStep = 1.0f / 60.0f;     // hours
    const engine::Ref<engine::VehicleController> bus = GetRide().bus->GetVehicleController();
    if (!_weatherRideStarted || !bus || GetRide().GetPhase() < BootPhase::AwaitingIgnition) {
        return;
    }
    if (_rain) {
        _rain->KeepDry(bus->GetObject(), GetRide().bus->body);
        if (!_drops) {
            _drops = &weather::WindscreenDrops::Attach(bus->GetObject());
            _drops->SetRain(_sky.rain);
        }
    }
    const float speed = bus->GetSpeed();
    const float hours = std::max(speed, standing) * engine::Time::GetDelta() *
                        GetRide().route->GetKilometresPerMetre() / kilometresPerHour;
    _hoursStood = speed > standing ? 0.0f : _hoursStood + hours;
    if (_hoursStood < longestStand) {
        _hour = engine::Repeat(_hour + hours, 24.0f);
    }
    if (std::fabs(_hour - _shownHour) >= lightStep) { // shadows that creep in every frame would flicker
        SetHour(_hour);
    }
}

} // namespace gameflow
