#include "game/sky/LightingDriver.h"

#include "engine/maths/Flat.h"
#include "engine/render/ShaderValues.h"
#include "game/sky/ClosedSky.h"
#include "game/sky/Night.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>

namespace sky {

using engine::Vector3;

// Lower ones would throw shadows without an end; moonlight only looks like it from above.
static constexpr float lowestSunlight = 0.069f; // radians above the horizon
static constexpr float lowestMoonlight = 0.8f;

static Vector3 Raise(Vector3 towardsLight, float lowest) {
    const float height = std::max(std::asin(engine::Clamp(towardsLight.y, -1.0f, 1.0f)), lowest);
    const Vector3 level = Flat(towardsLight).Normalized() * std::cos(height);
    return Vector3{level.x, std::sin(height), level.z}.Normalized();
}

void LightingDriver::Tick(float /*deltaTime*/) {
    if (!_system) {
        return;
    }
    const engine::Ref<SkyProfile> profile = _system->sky.profile;
    if (profile && _system->IsSlowUpdateDue()) {
        ChooseLight(*profile);
        Publish(*profile);
        ShowNight();
    }
    const engine::Vector4 drift = ShaderGlobals::GetCloudWind();
    const float cover = _system->sky.HasClouds() ? _system->weather.GetState().cloudCoverage : 0.0f;
    cloudShadows.Tick(cover, _system->time.GetSunDirection().y, {drift.x, drift.y}, ShaderGlobals::GetLighting());
}

void LightingDriver::ChooseLight(const SkyProfile& profile) {
    constexpr float fullNight = -16.5f; // degrees of the sun
    TimeOfDay& time = _system->time;
    const float altitude = time.GetSunAltitude();
    const float key = _system->sky.GetSunKey();
    _isSunActive = altitude >= profile.sunSetElevation;
    if (_isSunActive) {
        _light.color = profile.EvaluateSunColor(key, time.hour);
        _light.intensity = profile.EvaluateSunLightIntensity(key);
        Turn(Raise(time.GetSunDirection(), lowestSunlight));
    } else {
        const Vector3 moon = time.GetMoonLightDirection();
        const float moonKey = profile.KeyFor(moon, time.GetSolarTime());
        _light.color = profile.EvaluateMoonColor(moonKey);
        _light.intensity = profile.EvaluateMoonLightIntensity(moonKey) *
                           engine::InverseLerp(profile.sunSetElevation, fullNight, altitude);
        Turn(Raise(moon, lowestMoonlight));
        ShaderGlobals::SetMoonColor(_light.color, _light.intensity);
    }
    _light.intensity *= _system->weather.GetState().sunIntensityMultiplier;
}

// Shadows that creep in every frame would flicker.
void LightingDriver::Turn(Vector3 towardsLight) {
    constexpr float step = 0.25f * engine::degreesToRadians;
    if (Distance(_light.direction, towardsLight) >= step) {
        _light.direction = towardsLight;
    }
}

void LightingDriver::Publish(const SkyProfile& profile) {
    const WeatherState& weather = _system->weather.GetState();
    const float key = _system->sky.GetSunKey();
    engine::SceneLighting& lighting = ShaderGlobals::GetLighting();
    lighting.sunDirection = _light.direction;
    lighting.sunColor = _light.color;
    lighting.sunIntensity = _light.intensity;
    lighting.ambientSky = profile.EvaluateLutRow(SkyLutRow::AmbientSky, key);
    lighting.ambientEquator = profile.EvaluateLutRow(SkyLutRow::AmbientEquator, key);
    lighting.ambientGround = profile.EvaluateLutRow(SkyLutRow::AmbientGround, key);
    lighting.ambientIntensity =
        weather.ambientIntensityMultiplier * profile.morning.AmbientMultiplier(_system->time.hour);
    lighting.reflectionIntensity = ReflectionIntensityScale;
    lighting.exposure = profile.EvaluateExposure(key);
    CloseSky(lighting, weather.flatCloudOvercast);
    GrowTowers(lighting, weather.GetTowers());
    ShaderGlobals::SetExposure(lighting.exposure);
}

void LightingDriver::ShowNight() const {
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    globals.SetFloat("_Night", GetNight(_system->time.GetSunAltitude()));
    globals.SetFloat("_NightLitCut", 1.0f - GetLitBuildings(_system->time.hour));
}

} // namespace sky
