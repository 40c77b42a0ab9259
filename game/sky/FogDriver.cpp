#include "game/sky/FogDriver.h"

#include "engine/core/Time.h"
#include "game/sky/SkyWeatherSystem.h"

namespace sky {

using engine::SmoothStep;

// Mist of the night lies until the sun has warmed the ground.
static float GetMorningMist(float hour) {
    return SmoothStep(0, 1, (8.5f - hour) / 2.5f) * SmoothStep(0, 1, (hour - 4.0f) / 1.5f);
}

void FogDriver::Tick(float /*deltaTime*/) {
    constexpr float thinning = 0.012f;                       // a metre upwards; so does the fog of surfaces
    constexpr float underClouds = 2.2f, inTheMorning = 2.2f; // times as dense
    if (!_system) {
        return;
    }
    const WeatherState& weather = _system->weather.GetState();
    const float mist = GetMorningMist(_system->time.hour);
    engine::SceneLighting& lighting = ShaderGlobals::GetLighting();
    lighting.fogDensity = clearDensity * engine::Lerp(1.0f, underClouds, weather.flatCloudOvercast) *
                          engine::Lerp(1.0f, inTheMorning, mist);
    lighting.fogStart = weather.fogStartDistance;
    lighting.fogTint = weather.fogColorTint.WithAlpha(weather.fogColorBlend);
    ShaderGlobals::SetFogParams(lighting.fogDensity, weather.fogHeightFalloff, weather.fogHeight,
                                weather.fogStartDistance);
    ShaderGlobals::SetFogColorBlend(weather.fogColorTint, weather.fogColorBlend);
    _fogParams = {lighting.fogDensity, thinning, 0.0f, weather.fogStartDistance};
    const engine::Color tint = weather.fogColorTint;
    _fogColorBlend = {tint.r, tint.g, tint.b, weather.fogColorBlend};
    lighting.hasFog = !IsFullScreenRequested();
}

bool FogDriver::IsFullScreenRequested() const {
    const engine::Ref<QualityTier> tier = _system ? _system->quality.GetCurrent() : nullptr;
    return tier && tier->fogMode == FogMode::FullScreen && _fogParams.x > 0.0f;
}

void FogDriver::NotifyFullScreenRendered() { _lastFullScreenFrame = static_cast<int>(engine::Time::GetFrameCount()); }

} // namespace sky
