#include "game/sky/PrecipitationDriver.h"

#include "game/sky/SkyWeatherSystem.h"

namespace sky {

void PrecipitationDriver::Tick(float /*deltaTime*/) {
    if (!_system) {
        return;
    }
    const WeatherState& weather = _system->weather.GetState();
    ShaderGlobals::GetLighting().wetness = weather.wetness;
    ShaderGlobals::SetWetness(weather.wetness);
    ShaderGlobals::SetSnow(weather.snowCover);
    ShaderGlobals::SetWeatherBlend(_system->weather.GetBlend());
}

} // namespace sky
