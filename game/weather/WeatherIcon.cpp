/*
 * Picks the icon for the weather a ride would really begin in, so a storm at 15:00 shows as clear.
 */
#include "game/weather/WeatherIcon.h"

#include "game/weather/EnvironmentWeatherData.h"

namespace weather {

ui::Icon GetWeatherIcon(const EnvironmentWeatherWithTime& departure) {
    constexpr int dawn = 5 * 60 + 30;
    constexpr int dusk = 19 * 60;
    const int minute = departure.GetMinuteOfDay();
    const WeatherType weather = RideStartWeather::ForDeparture(departure.weatherType, minute);
    // 5:30 counts as day already, 19:00 as night.
    return EnvironmentWeatherData::Get().GetIcon(weather, minute < dawn || minute >= dusk);
}

} // namespace weather
