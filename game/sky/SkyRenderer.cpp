#include "game/sky/SkyRenderer.h"

#include "game/sky/ClosedSky.h"
#include "game/sky/SkyWeatherSystem.h"

#include <utility>

namespace sky {

void SkyRenderer::Tick(float /*deltaTime*/) {
    if (!_system) {
        return;
    }
    TimeOfDay& time = _system->time;
    const engine::Vector3 sun = time.GetSunDirection();
    ShaderGlobals::SetSunDirection(sun);
    ShaderGlobals::SetMoonDirection(time.GetMoonDirection());
    _sunKey = profile ? profile->KeyFor(sun, time.GetSolarTime()) : time.GetSolarTime();
    if (profile && (_system->IsSlowUpdateDue() || _isDirty)) {
        _isDirty = false;
        PublishSlow();
    }
}

void SkyRenderer::PublishSlow() {
    const WeatherState& weather = _system->weather.GetState();
    const float closed = weather.flatCloudOvercast;
    engine::SceneLighting& lighting = ShaderGlobals::GetLighting();
    lighting.overcast = closed;
    lighting.skyZenith = GetGreyer(profile->EvaluateLutRow(SkyLutRow::Zenith, _sunKey), 0.72f, closed);
    lighting.skyHorizon = GetGreyer(profile->EvaluateLutRow(SkyLutRow::Horizon, _sunKey), 0.84f, closed);
    const float sunIntensity = profile->EvaluateSunLightIntensity(_sunKey) * weather.sunIntensityMultiplier;
    ShaderGlobals::SetSunColor(profile->EvaluateSunColor(_sunKey), sunIntensity);
    ShaderGlobals::SetStarIntensity(profile->EvaluateStarIntensity(_sunKey) * (1.0f - weather.cloudCoverage));
    ShaderGlobals::SetCloudParams(weather.cloudCoverage, weather.cloudDensity, weather.cloudType,
                                  weather.cloudAltitude);
}

} // namespace sky
