/*
 * Hands the plan of a ride to the sky through WeatherBridge: first the clock, then the moon and
 * the weather, which is there at once instead of blending in.
 */
#include "game/weather/EnvironmentChanger.h"

#include "game/sky/WeatherBridge.h"
#include "game/weather/EnvironmentWeatherData.h"

#include <algorithm>

namespace weather {

using sky::WeatherBridge;

COMPONENT_CODE(EnvironmentChanger)

void EnvironmentChanger::Initialize(const RideEnvironmentPlan& plan, int finishedTrips) {
    // A day lasts at least one minute, even with 0 in the data.
    WeatherBridge::ConfigureTimeSimulation(plan.advanceTime, std::max(dayLengthMinutes, 1.0f));
    WeatherBridge::SetTimeOfDay(plan.GetStartTimeInHours());
    // After two finished trips the moon is 5.5 days old.
    WeatherBridge::SetMoonAge(static_cast<float>(finishedTrips) + FirstRideMoonAgeDays);
    ChangeWeather(plan.startWeather, true);
}

bool EnvironmentChanger::ChangeWeather(WeatherType weather, bool isInstant) {
    return WeatherBridge::ChangeWeather(EnvironmentWeatherData::Get().GetPreset(weather), isInstant);
}

} // namespace weather
