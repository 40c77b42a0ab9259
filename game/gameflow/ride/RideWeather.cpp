#include "game/gameflow/ride/RideWeather.h"

#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/weather/Daylight.h"

namespace gameflow {

COMPONENT_CODE(RideWeather)

void RideWeather::BeginWeatherRide() {
    const auto plan = GetRide()._gameData->rideEnvironmentPlan.value_or(weather::RideEnvironmentPlan());
    weather::ShowHour(plan.startHour + plan.startMinute / 60.0f);
    _weatherRideStarted = true;
}

} // namespace gameflow
