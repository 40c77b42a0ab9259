#pragma once
// WeatherIcon: the picture of a weather, which at night shows the moon.

#include "game/ui/Icons.h"
#include "game/weather/RideEnvironment.h"

namespace weather {

ui::Icon GetWeatherIcon(const EnvironmentWeatherWithTime& departure);

} // namespace weather
