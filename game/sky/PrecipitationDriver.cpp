#include "game/sky/PrecipitationDriver.h"

#include "engine/maths/Maths.h"
#include "game/sky/SkyWeatherSystem.h"

namespace sky {

void PrecipitationDriver::Tick(float deltaTime) {
    if (!_system) {
        return;
    }
    const WeatherState& weather = _system->weather.GetState();
    const float wetness = isEnabled ? weather.wetness : 0.0f;
    ShaderGlobals::GetLighting().wetness = wetness;
    ShaderGlobals::SetWetness(wetness);
    ShaderGlobals::SetSnow(isEnabled ? weather.snowCover : 0.0f);
    ShaderGlobals::SetWeatherBlend(_system->weather.GetBlend());
    WetLens(weather.rain < weather.snow ? 0.0f : weather.rain, deltaTime);
}

void PrecipitationDriver::WetLens(float rain, float deltaTime) {
    constexpr float leastAmount = 0.001f, longestTime = 1000.0f;
    const engine::Ref<QualityTier> tier = _system->quality.GetCurrent();
    const bool isOpen =
        isEnabled && lensRain && (!tier || tier->lensRain) && LensRainAllowedByUser && !SkyWeatherSystem::InteriorView;
    const float target = isOpen ? rain : 0.0f;
    const float rate = target > _lensRainAmount ? lensRainRise : lensRainFall;
    _lensRainAmount = engine::MoveTowards(_lensRainAmount, target, rate * deltaTime);
    if (_lensRainAmount <= leastAmount) {
        _lensRainAmount = 0.0f;
        return;
    }
    _lensRainTime = engine::Repeat(_lensRainTime + deltaTime, longestTime);
}

} // namespace sky
