#include "game/sky/FogDriver.h"

#include "game/sky/SkyWeatherSystem.h"

namespace sky {

void FogDriver::Tick(float /*deltaTime*/) {
    constexpr float underClouds = 2.2f; // times as dense
    if (!_system) {
        return;
    }
    const WeatherState& weather = _system->weather.GetState();
    const float density = clearDensity * engine::Lerp(1.0f, underClouds, weather.flatCloudOvercast);
    ShaderGlobals::GetLighting().fogDensity = density;
    ShaderGlobals::SetFogParams(density, weather.fogHeightFalloff, weather.fogHeight, weather.fogStartDistance);
    ShaderGlobals::SetFogColorBlend(weather.fogColorTint, weather.fogColorBlend);
}

} // namespace sky
