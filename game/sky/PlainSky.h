#pragma once
// What stands in for files of content/Sky that are missing or refused: a blue day and a dark blue night, and dry
// weather.

#include "game/sky/SkyProfile.h"
#include "game/sky/WeatherType.h"

namespace sky {

SkyProfile& GetPlainSky();
WeatherType& GetPlainWeather();

} // namespace sky
