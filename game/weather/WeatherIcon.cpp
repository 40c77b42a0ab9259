#include "game/weather/WeatherIcon.h"

using ui::Icon;

namespace weather {

Icon GetWeatherIcon(const EnvironmentWeatherWithTime& departure) {
    constexpr int dawn = 6 * 60;
    constexpr int dusk = 18 * 60 + 30;
    const int minute = departure.GetMinuteOfDay();
    switch (RideStartWeather::ForDeparture(departure.weatherType, minute)) {
    case WeatherType::Clear:
        return minute < dawn || minute >= dusk ? Icon::Moon : Icon::Sun;
    case WeatherType::LightRain:
        return Icon::Rain;
    default:
        return Icon::Cloud;
    }
}

} // namespace weather
