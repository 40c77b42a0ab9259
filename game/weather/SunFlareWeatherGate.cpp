/*
 * Moves the shared intensity of the sun flare towards 1 or 0 each frame, depending on the current
 * weather, wetness and night mode; enabling sets it without a fade.
 */
#include "game/weather/SunFlareWeatherGate.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/sky/passes/SkyWeatherPasses.h"
#include "game/weather/EnvironmentDirector.h"

namespace weather {

using Flare = sky::SkyWeatherSunFlareFeature;

COMPONENT_CODE(SunFlareWeatherGate)

bool SunFlareWeatherGate::IsBlocked() const {
    const EnvironmentState& state = EnvironmentDirector::Current;
    return state.Weather != WeatherType::Clear || state.Wetness > _maxWetness || state.NightMode;
}

void SunFlareWeatherGate::WhenEnabled() { Flare::Intensity = IsBlocked() ? 0.0f : 1.0f; }

void SunFlareWeatherGate::WhenDisabled() { Flare::Intensity = 0.0f; }

void SunFlareWeatherGate::EachFrame() {
    // The share of the whole way per frame: 0.03 s of 3 s gives 0.01. Without a fade time it
    // jumps.
    const float step = _fadeSeconds > 0.0f ? engine::Time::GetDelta() / _fadeSeconds : 1.0f;
    Flare::Intensity = engine::MoveTowards(Flare::Intensity, IsBlocked() ? 0.0f : 1.0f, step);
}

} // namespace weather
