#include "game/weatherfx/wet/WeatherFxTiers.h"

#include "engine/render/ShaderValues.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/weatherfx/spray/VehicleWheelSplash.h"
#include "game/weatherfx/wet/NoiseBaker.h"
#include "game/weatherfx/wet/ShaderPaths.h"

#include <utility>

using engine::ShaderGlobals;

namespace weatherfx {

WeatherFxTiers::Profile WeatherFxTiers::For(int qualityLevel) {
    switch (qualityLevel) {
    case 1:
        return {false, true, 1.5f, 0, 2, 0.75f, false, 40.0f};
    case 2:
        return {true, true, 1.0f, 1, 2, 1.0f, true, 45.0f};
    default:
        return {true, true, 0.5f, 1, 3, 1.0f, true, 55.0f};
    }
}

void WeatherFxTiers::Apply(int qualityLevel) {
    const Profile profile = For(qualityLevel);
    engine::ShaderValues& globals = ShaderGlobals::Get();
    globals.SetFloat("_RippleColTaps", static_cast<float>(profile.CollisionTaps));
    globals.SetFloat("_RainRippleR", static_cast<float>(profile.RainRippleRadius));
    globals.SetFloat("_ReflLod", profile.ReflLod);
    globals.SetFloat("_TierDetailScale", profile.DetailScale);
    globals.SetFloat("_VehicleBeadsDisabled", profile.VehicleBeads ? 0.0f : 1.0f);
    globals.SetFloat("_RippleFadeFar", profile.RippleFadeFar);
    globals.SetFloat("_WFX_TerrainWeather", profile.Ripples ? 2.0f : 1.0f);
    globals.SetFloat("_WFX_VehicleWeather", 1.0f);
    VehicleWheelSplash::UseTier(qualityLevel);
}

void WeatherFxTiers::Disable() {
    ShaderGlobals::Get().SetFloat("_WFX_TerrainWeather", 0.0f);
    ShaderGlobals::Get().SetFloat("_WFX_VehicleWeather", 0.0f);
    ShaderGlobals::Get().SetFloat("_TierDetailScale", 0.5f);
    VehicleWheelSplash::TierScale = 0.0f;
}

std::function<int()> WeatherFxTierDriver::TierProvider = [] {
    const engine::Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    return sky ? sky->quality.GetCurrentTierIndex() : 3;
};

void WeatherFxTierDriver::Tick(float deltaTime) {
    _timer += deltaTime;
    if (_timer >= CheckInterval) {
        _timer = 0.0f;
        Refresh();
    }
}

void WeatherFxTierDriver::Refresh() {
    const int quality = TierProvider ? TierProvider() : _qualityLevel;
    if (quality == _qualityLevel) {
        return;
    }
    _qualityLevel = quality;
    if (!std::exchange(_baked, true)) { // for the lowest quality, too: the player may choose another one on the way
        NoiseBaker::Bake();
    }
    const bool isLow = quality < MinQualityLevel;
    RoadShaderPath::SetLite(isLow && (RoadShaderPath::LiteOnLowTier || WeatherShaderPath::LiteOnLowTier));
    WeatherShaderPath::SetTierLite(isLow && WeatherShaderPath::LiteOnLowTier);
    if (isLow) {
        WeatherFxTiers::Disable();
        return;
    }
    WeatherFxTiers::Apply(quality);
}

WeatherFxTierDriver::~WeatherFxTierDriver() {
    WeatherFxTiers::Disable();
    RoadShaderPath::SetLite(false);
    WeatherShaderPath::SetTierLite(false);
}

} // namespace weatherfx
