/*
 * Reads the weather's state each tick and passes wetness, snow and blend to the shaders, then
 * moves the rain on the lens towards what the weather asks for. Switching isEnabled off sends zero
 * for wetness and snow and dries the lens bit by bit, while lightning goes on. Lightning starts
 * and stops with this driver, and is shut down before the system is let go.
 */
#include "game/sky/PrecipitationDriver.h"

#include "engine/maths/Maths.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>

namespace sky {

void PrecipitationDriver::Initialize(SkyWeatherSystem& system) {
    _system = &system;
    lightning.Initialize(system);
}

void PrecipitationDriver::Shutdown() {
    lightning.Shutdown();
    _system = nullptr;
}

void PrecipitationDriver::OnQualityTierApplied(const QualityTier& tier, int /*tierIndex*/) {
    constexpr int mostParticles = 6000;
    particleBudget = engine::Clamp(tier.precipitationParticleBudget, 0, mostParticles);
    volumeExtent = std::max(tier.precipitationVolumeExtent, 1.0f);
}

bool PrecipitationDriver::IsSnowing() const {
    // When both are equal it counts as rain, here and for the lens.
    return _system && _system->weather.GetState().rain < _system->weather.GetState().snow;
}

float PrecipitationDriver::GetAmount() const {
    return _system && isEnabled ? _system->weather.GetState().GetPrecipitation() : 0.0f;
}

// Drops are heavy: wind takes them along only partly.
engine::Vector3 PrecipitationDriver::GetFall() const {
    constexpr float ofTheWind = 0.45f;
    const engine::Vector3 wind = _system ? _system->weather.GetState().GetWindVelocity() : engine::Vector3::Zero();
    return wind * ofTheWind - engine::Vector3::Up() * (IsSnowing() ? snowFallSpeed : rainFallSpeed);
}

void PrecipitationDriver::Tick(float deltaTime) {
    if (!_system) {
        return;
    }
    lightning.Tick(deltaTime);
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
    // A missing tier doesn't forbid the drops.
    const bool isOpen =
        isEnabled && lensRain && (!tier || tier->lensRain) && LensRainAllowedByUser && !SkyWeatherSystem::InteriorView;
    const float target = isOpen ? rain : 0.0f;
    // From dry to full takes about 2.9 seconds at a rate of 0.35, drying about 5.6 at 0.18.
    const float rate = target > _lensRainAmount ? lensRainRise : lensRainFall;
    _lensRainAmount = engine::MoveTowards(_lensRainAmount, target, rate * deltaTime);
    if (_lensRainAmount <= leastAmount) {
        _lensRainAmount = 0.0f;
        return;
    }
    // The clock stands still on a dry lens, and wraps at 1000 so that a float keeps its fine
    // steps.
    _lensRainTime = engine::Repeat(_lensRainTime + deltaTime, longestTime);
}

} // namespace sky
