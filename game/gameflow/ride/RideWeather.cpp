#include "game/gameflow/ride/RideWeather.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weatherfx/wet/WeatherFxIntegration.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using sky::WeatherBridge;

namespace gameflow {

COMPONENT_CODE(RideWeather)

// The first one also stands for skies that none of them names.
static constexpr GameWeatherData gameWeatherDatas[] = {
    {"ClearDay", 31.0f, vehicle::Weather::Summer},   {"ClearNoon", 37.0f, vehicle::Weather::Summer},
    {"ClearNight", 25.0f, vehicle::Weather::Summer}, {"Cloudy", 29.0f, vehicle::Weather::Cloudy},
    {"Rain", 25.0f, vehicle::Weather::Rainy},        {"Storm", 24.0f, vehicle::Weather::Rainy},
    {"Foggy", 21.0f, vehicle::Weather::Winter},      {"Snow", 4.0f, vehicle::Weather::Winter}};

static bool IsNightAt(float hour) { return hour < 7.0f || hour >= 19.0f; }

bool RideWeather::IsNight() const { return IsNightAt(GetHour()); }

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
    weatherfx::WeatherFxIntegration::RainCutoffHour = plan.authored ? infinity : 14.5f;
    weatherfx::WeatherFxIntegration::EnsureInstalled();
    SetHour(plan.startHour + plan.startMinute / 60.0f);
    SetWeather(plan.startWeather);
    constexpr float firstMoon = 3.5f; // days
    WeatherBridge::SetMoonAge(static_cast<float>(career::PlayerData::Instance()->noOfTripFinishCount) + firstMoon);
    if (const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active) {
        sky->sky.RegenerateLand(plan.weatherSeed);
    }
    _weatherRideStarted = true;
}

void RideWeather::SetWeather(weather::WeatherType weather) {
    WeatherBridge::ChangeWeather(weather::GetPresetName(weather), true);
    if (const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active) {
        sky->SnapToCurrentWeather(); // the ground, too
    }
    if (const Ref<weather::EnvironmentDirector> director = Scenes::FindFirst<weather::EnvironmentDirector>()) {
        director->SetCurrentWeather(weather);
    }
    ShowRain();
}

void RideWeather::SetHour(float hour) { WeatherBridge::SetTimeOfDay(hour); }

float RideWeather::GetHour() const {
    float hour = 0.0f;
    WeatherBridge::TryGetTimeOfDayHours(hour);
    return hour;
}

void RideWeather::Keep(CheckPointSaveDataItem& left) const { left.soFar.hour = GetHour(); }

void RideWeather::Resume(const CheckPointSaveDataItem& left) {
    if (left.soFar.hour >= 0.0f) {
        SetHour(left.soFar.hour);
    }
}

void RideWeather::ShowRain() {
    float rain = 0.0f;
    WeatherBridge::TryGetRain(rain);
    const Ref<VehicleController> bus = GetRide().bus->GetVehicleController();
    if (!_rain && rain > 0.0f) {
        _rain = &weather::Rain::Add(GetObject());
    }
    if (_rain && bus) {
        _rain->KeepDry(bus->GetObject(), GetRide().bus->body);
    }
    if (_rain && rain != _shownRain) {
        _rain->SetAmount(rain);
        _shownRain = rain;
    }
}

// Whatever weather comes on the way, its shaders are made: each needs others, by day and by night.
Routine RideWeather::DrawAllSkies() {
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    const float hour = GetHour();
    const Ref<sky::WeatherType> weather = sky->weather.GetCurrent();
    const auto show = [this, &sky](float atHour) {
        SetHour(atHour);
        ShowRain();
        sky->SnapToCurrentWeather();
    };
    for (const char* kind : {"Clear", "Cloudy 4", "Heavy Rain", "After Rain"}) {
        for (const float atHour : {0.0f, 12.0f}) {
            WeatherBridge::ChangeWeather(kind, true);
            show(atHour);
            co_await NextFrame();
        }
    }
    WeatherBridge::ChangeWeather(weather, true);
    show(hour);
    co_await NextFrame();
}

// Whoever leaves his bus standing finds it an hour later, not on another day.
void RideWeather::Tick() {
    constexpr float kilometresPerHour = 60.0f, standing = 8.0f / 3.6f; // then it runs as if the bus drove that fast
    constexpr float longestStand = 1.0f;                               // hours
    const Ref<VehicleController> bus = GetRide().bus->GetVehicleController();
    if (!_weatherRideStarted || !bus || GetRide().GetPhase() < BootPhase::AwaitingIgnition) {
        return;
    }
    ShowRain();
    const float speed = bus->GetSpeed();
    const float hours =
        std::max(speed, standing) * Time::GetDelta() * GetRide().route->GetKilometresPerMetre() / kilometresPerHour;
    _hoursStood = speed > standing ? 0.0f : _hoursStood + hours;
    if (_hoursStood < longestStand) {
        WeatherBridge::AdvanceHours(hours);
    }
}

} // namespace gameflow
