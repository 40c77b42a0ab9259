#include "game/weather/RideEnvironment.h"

namespace weather {

const char* GetPresetName(WeatherType weather) {
    switch (weather) {
    case WeatherType::Cloudy:
        return "Cloudy";
    case WeatherType::Cloudy2:
    case WeatherType::Cloudy3:
        return "Cloudy 2";
    case WeatherType::Cloudy4:
    case WeatherType::LightSnow:
    case WeatherType::HeavySnow:
        return "Cloudy 4";
    case WeatherType::LightRain:
        return "Rain";
    case WeatherType::HeavyRain:
        return "Heavy Rain";
    case WeatherType::Storm:
        return "Storm";
    case WeatherType::Foggy:
        return "Foggy";
    default:
        return "Clear";
    }
}

WeatherType RideStartWeather::Coerce(WeatherType weather) {
    switch (weather) {
    case WeatherType::Cloudy:
    case WeatherType::Cloudy3:
        return WeatherType::Cloudy;
    case WeatherType::LightRain:
    case WeatherType::HeavyRain:
    case WeatherType::Storm:
        return WeatherType::LightRain;
    case WeatherType::Cloudy2:
    case WeatherType::Cloudy4:
        return weather;
    default:
        return WeatherType::Clear;
    }
}

bool RideStartWeather::IsDark(WeatherType weather) {
    switch (weather) {
    case WeatherType::LightRain:
    case WeatherType::HeavyRain:
    case WeatherType::Cloudy2:
    case WeatherType::Cloudy3:
    case WeatherType::Cloudy4:
    case WeatherType::Storm:
        return true;
    default:
        return false;
    }
}

WeatherType RideStartWeather::ForDeparture(WeatherType weather, int startMinutes) {
    constexpr int lastDarkStart = 14 * 60;
    const WeatherType coerced = Coerce(weather);
    return startMinutes >= lastDarkStart && IsDark(coerced) ? WeatherType::Clear : coerced;
}

RideEnvironmentPlan RideEnvironmentPlan::FromDeparture(const EnvironmentWeatherWithTime& departure,
                                                       std::string_view jobId) {
    return {.authored = true,
            .startHour = static_cast<float>(departure.timeInHours),
            .startMinute = static_cast<float>(departure.timeInMinutes),
            .startWeather = RideStartWeather::ForDeparture(departure.weatherType, departure.GetMinuteOfDay()),
            .weatherSeed = BuildSeed(jobId),
            .weatherTimeline = {}};
}

std::int32_t RideEnvironmentPlan::BuildSeed(std::string_view jobId) {
    std::uint32_t seed = 17;
    for (const char letter : jobId) {
        seed = seed * 31 + static_cast<unsigned char>(letter);
    }
    return static_cast<std::int32_t>(seed);
}

} // namespace weather
