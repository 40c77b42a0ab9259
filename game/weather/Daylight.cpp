/*
 * Turns a kind of weather into shares of cloud and rain, and passes these with the hour to the
 * lamps, the scene's light and the AI traffic.
 */
#include "game/weather/Daylight.h"

#include "engine/render/SceneLighting.h"
#include "game/ai_vehicles/VehicleAiAmbient.h"
#include "game/world/lamps/Night.h"

#include <algorithm>

namespace weather {

Sky Sky::Of(WeatherType weather) {
    switch (weather) {
    case WeatherType::Cloudy:
        return {.overcast = 0.35f};
    case WeatherType::Cloudy2:
        return {.overcast = 0.55f};
    case WeatherType::Cloudy3:
        return {.overcast = 0.75f};
    case WeatherType::Cloudy4:
        return {.overcast = 0.9f};
    case WeatherType::LightRain:
        return {.overcast = 0.85f, .rain = 0.5f};
    case WeatherType::HeavyRain:
    case WeatherType::Storm:
        return {.overcast = 1.0f, .rain = 1.0f};
    // Whatever isn't listed, fog too if it comes here, counts as an open, dry sky.
    default:
        return {};
    }
}

void ShowHour(float hour, const Sky& sky) {
    constexpr float dark = 0.3f;
    world::ShowHour(hour);
    engine::SceneLighting& lighting = engine::SceneLighting::Get();
    lighting.CloseSky(sky.overcast);
    // The ground is fully wet from half of the heaviest rain on: 0.25 gives 0.5, and LightRain
    // with its 0.5 already gives 1.
    lighting.wetness = std::min(2.0f * sky.rain, 1.0f);
    ai_vehicles::VehicleAiAmbient::NightMode = world::GetNight(hour) > dark;
}

} // namespace weather
