#pragma once
// Daylight: lets it be a certain hour for the sky, all lamps and everybody who drives.

#include "game/weather/RideEnvironment.h"

namespace weather {

// How much of a closed sky, and of heavy rain, a kind of weather is: 0..1.
struct Sky {
    float overcast = 0.0f;
    float rain = 0.0f;

    static Sky Of(WeatherType weather);
};

void ShowHour(float hour, const Sky& sky = {}); // 0..24

} // namespace weather
