#include "game/gameflow/ride/RideWeather.h"

#include "engine/render/SceneLighting.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"

namespace gameflow {

COMPONENT_CODE(RideWeather)

void RideWeather::BeginWeatherRide() {
    const auto plan = GetRide()._gameData->rideEnvironmentPlan.value_or(weather::RideEnvironmentPlan());
    engine::SceneLighting::Get() = engine::SceneLighting::ForHour(plan.startHour + plan.startMinute / 60.0f);
    _weatherRideStarted = true;
}

} // namespace gameflow
