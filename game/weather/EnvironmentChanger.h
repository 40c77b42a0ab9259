#pragma once
// EnvironmentChanger: gives the sky of a ride its hour, its moon and the weather in which it begins.

#include "engine/scene/Component.h"
#include "game/weather/RideEnvironment.h"

namespace weather {

class EnvironmentChanger : public engine::Component {
    COMPONENT(EnvironmentChanger, Component)

public:
    static constexpr float FirstRideMoonAgeDays = 3.5f; // it grows by a day with each ride

    float dayLengthMinutes = 120.0f; // of a clock that runs by itself
    FIELDS(dayLengthMinutes)

    void Initialize(const RideEnvironmentPlan& plan, int finishedTrips);
    // False without a sky, and for a weather that has none.
    static bool ChangeWeather(WeatherType weather, bool isInstant);
};

} // namespace weather
