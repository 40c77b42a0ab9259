/*
 * Passes questions and orders from the game on to the active sky system, which is looked up anew
 * on each call. The getters write their result with or without a sky, and the return value tells
 * the two apart. SetMoonAge alone keeps something between calls: the date from which it counts.
 */
#include "game/sky/WeatherBridge.h"

#include "engine/assets/Resources.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::DateTime;

static SkyWeatherSystem* GetActive() { return SkyWeatherSystem::Active.Get(); }

bool WeatherBridge::IsAvailable() { return GetActive() != nullptr; }

bool WeatherBridge::ConfigureTimeSimulation(bool simulate, float dayLengthMinutes) {
    SkyWeatherSystem* system = GetActive();
    if (system) {
        system->time.progress = simulate;
        // The clock divides by this length, so it must stay above zero.
        system->time.dayLengthMinutes = std::max(dayLengthMinutes, 0.01f);
        // Night then no longer runs at a pace of its own, which would make the day longer or
        // shorter than asked.
        system->time.nightSpeedMultiplier = 1.0f;
    }
    return system != nullptr;
}

bool WeatherBridge::TryGetTimeOfDay(int& hours, int& minutes) {
    const SkyWeatherSystem* system = GetActive();
    hours = system ? system->time.GetHourOfDay() : 0;
    minutes = system ? system->time.GetMinute() : 0;
    return system != nullptr;
}

bool WeatherBridge::TryGetTimeOfDayHours(float& hours) {
    const SkyWeatherSystem* system = GetActive();
    hours = system ? system->time.hour : 0.0f;
    return system != nullptr;
}

bool WeatherBridge::TryGetSolarTime(float& solarTime) {
    constexpr float horizon = 0.476401f;
    SkyWeatherSystem* system = GetActive();
    // Altitude in radians, a third of it, shifted by the horizon value: 90 degrees give 0.5236 +
    // 0.4764 = 1, and 0 is reached at about -82 degrees. It isn't the time of day that
    // TimeOfDay::GetSolarTime gives.
    solarTime =
        system ? engine::Clamp01(system->time.GetSunAltitude() * engine::degreesToRadians / 3.0f + horizon) : 0.0f;
    return system != nullptr;
}

bool WeatherBridge::TryGetWetness(float& wetness) {
    const SkyWeatherSystem* system = GetActive();
    // With the effects off this is 0, yet the call still returns true.
    wetness = system && system->effects.isEnabled ? system->weather.GetState().wetness : 0.0f;
    return system != nullptr;
}

bool WeatherBridge::TryGetRain(float& rain) {
    const SkyWeatherSystem* system = GetActive();
    rain = system && system->effects.isEnabled ? system->weather.GetState().rain : 0.0f;
    return system != nullptr;
}

bool WeatherBridge::TryGetSunLight(SunLight& light) {
    const SkyWeatherSystem* system = GetActive();
    light = system ? system->lighting.GetSunLight() : SunLight();
    return system != nullptr;
}

bool WeatherBridge::SetTimeOfDay(float hours) {
    SkyWeatherSystem* system = GetActive();
    if (system) {
        system->time.SetTimeOfDay(hours);
    }
    return system != nullptr;
}

bool WeatherBridge::AdvanceHours(float hours) {
    SkyWeatherSystem* system = GetActive();
    if (system) {
        system->time.AdvanceHours(hours);
    }
    return system != nullptr;
}

bool WeatherBridge::SetMoonAge(float ageDays) {
    constexpr double month = 29.530588853; // days from one new moon to the next
    SkyWeatherSystem* system = GetActive();
    if (!system || !std::isfinite(ageDays)) {
        return false;
    }
    static const DateTime newMoon = DateTime::FromDate(2000, 1, 6, 18, 14);
    // The first call keeps the clock's date, and later ones count from it too, so repeated calls
    // don't wander off through the calendar.
    _moonBaseDate = _moonBaseDate.value_or(system->time.GetDate());
    // Age of the moon at noon of the base date: 21 June 2024 gives about 14.5.
    const double ageThen = std::fmod((_moonBaseDate->AddHours(12.0) - newMoon).GetTotalDays(), month);
    const double way = ageDays - ageThen;
    // Takes the nearer way round: from age 25 to 2 is -23 days, and one month added makes it 6.5
    // forward. This also evens out a negative remainder for dates before the new moon above.
    const double shift = way - std::nearbyint(way / month) * month;
    // Whole days only, so the age can be off by up to half a day. From 21 June 2024, age 0 is a
    // shift of -14.5, rounded to -15: 6 June.
    const DateTime date = _moonBaseDate->AddDays(std::nearbyint(shift));
    // The simple moon is full on any date and would hide the change.
    system->time.simpleMoon = false;
    system->time.SetDate(date.GetYear(), date.GetMonth(), date.GetDay());
    return true;
}

bool WeatherBridge::ChangeWeather(const engine::Ref<WeatherType>& type, bool instant) {
    SkyWeatherSystem* system = GetActive();
    // SetWeather turns down a null type, so false can also mean that there was no such weather.
    return system && (instant ? system->weather.SetWeatherInstant(type) : system->weather.SetWeather(type));
}

bool WeatherBridge::ChangeWeather(std::string_view name, bool instant) {
    return ChangeWeather(engine::Resources::Load<WeatherType>("Sky/Weather/" + std::string(name)), instant);
}

bool WeatherBridge::SetGlobalReflectionIntensity(float intensity) {
    SkyWeatherSystem* system = GetActive();
    if (system) {
        system->lighting.ReflectionIntensityScale = intensity;
    }
    return system != nullptr;
}

bool WeatherBridge::SetQualityTier(int tierIndex) {
    SkyWeatherSystem* system = GetActive();
    if (system) {
        system->quality.SetTier(tierIndex);
    }
    return system != nullptr;
}

} // namespace sky
