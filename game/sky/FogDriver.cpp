#include "game/sky/FogDriver.h"

#include "engine/core/Time.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>

namespace sky {

void FogDriver::Initialize(SkyWeatherSystem& system) {
    _system = &system;
    atmosphere.Reset();
}

// Mist of the morning lies over whatever else colours the air.
static void AddMorning(const MorningAppearance& morning, float hour, engine::SceneLighting& lighting) {
    const float share = morning.GetFogShare(hour), rest = (1.0f - share) * lighting.fogTint.a;
    if (share > 0.0f) {
        const engine::Color mist = morning.TintFog(lighting.skyHorizon);
        lighting.fogTint = Lerp(lighting.fogTint, mist, share / (share + rest)).WithAlpha(share + rest);
    }
    ShaderGlobals::SetMorningFog(morning.fogColor, share);
}

// By how much the profile's fog differs from the horizon, whose colour fog has without one.
static engine::Color GetFogHue(const SkyProfile& profile, float sunKey) {
    const engine::Color fog = profile.EvaluateLutRow(SkyLutRow::FogColor, sunKey);
    const engine::Color horizon =
        Lerp(profile.EvaluateLutRow(SkyLutRow::Front1, sunKey), profile.EvaluateLutRow(SkyLutRow::Back1, sunKey), 0.5f);
    const auto divide = [](float part, float whole) { return whole > 1e-4f ? part / whole : 1.0f; };
    return {divide(fog.r, horizon.r), divide(fog.g, horizon.g), divide(fog.b, horizon.b), 1.0f};
}

void FogDriver::Tick(float deltaTime) {
    constexpr float underClouds = 2.2f; // times as dense
    constexpr float thickHaze = 0.006f; // beyond that it is fog
    if (!_system) {
        return;
    }
    const WeatherState& weather = _system->weather.GetState();
    const Fog fog = isEnabled ? atmosphere.Evaluate(weather, _system->time.hour, deltaTime) : Fog();
    const float haze = clearDensity * engine::Lerp(1.0f, underClouds, weather.flatCloudOvercast);
    engine::SceneLighting& lighting = ShaderGlobals::GetLighting();
    lighting.fogDensity = std::max(haze, fog.density);
    const float isFog = engine::Clamp01((fog.density - haze) / std::max(haze, 1e-6f));
    lighting.fogThinning = engine::Lerp(engine::SceneLighting().fogThinning, fog.thinning, isFog);
    lighting.fogStart = fog.startDistance * isFog;
    lighting.fogVeil = std::max(fog.density - thickHaze, 0.0f) / lighting.fogThinning;
    const float tint = fog.colorBlend * engine::Clamp01(fog.density / std::max(haze, 1e-6f));
    lighting.fogTint = (lighting.skyHorizon * fog.tint).WithAlpha(tint);
    if (const engine::Ref<SkyProfile> profile = _system->sky.profile) {
        lighting.fogTint = lighting.fogTint * GetFogHue(*profile, _system->sky.GetSunKey());
        AddMorning(profile->morning, _system->time.hour, lighting);
    }
    ShaderGlobals::SetFogParams(lighting.fogDensity, lighting.fogThinning, 0.0f, lighting.fogStart);
    ShaderGlobals::SetFogColorBlend(fog.tint, tint);
    _fogParams = {lighting.fogDensity, lighting.fogThinning, 0.0f, lighting.fogStart};
    _fogColorBlend = {fog.tint.r, fog.tint.g, fog.tint.b, tint};
    lighting.hasFog = !IsFullScreenRequested();
}

bool FogDriver::IsFullScreenRequested() const {
    const engine::Ref<QualityTier> tier = _system ? _system->quality.GetCurrent() : nullptr;
    return tier && tier->fogMode == FogMode::FullScreen && _fogParams.x > 0.0f;
}

void FogDriver::NotifyFullScreenRendered() { _lastFullScreenFrame = static_cast<int>(engine::Time::GetFrameCount()); }

} // namespace sky
