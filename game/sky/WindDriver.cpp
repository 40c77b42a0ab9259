#include "game/sky/WindDriver.h"

#include "engine/maths/Flat.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>

namespace sky {

using engine::Clamp;
using engine::Vector3;

static Vector3 GetLevel(Vector3 v) {
    const float squared = v.x * v.x + v.z * v.z;
    return squared > 1e-6f ? Flat(v) / std::sqrt(squared) : Vector3::Forward();
}

// Two waves that never meet in the same way again.
float WindDriver::GetGust() const {
    const float turn = 2.0f * engine::pi * gustFrequency * _time;
    return 1.0f + gustAmount * (0.6f * std::sin(turn) + 0.4f * std::sin(2.7f * turn));
}

void WindDriver::Tick(float deltaTime) {
    _time += deltaTime;
    if (useWeather && _system) {
        const WeatherState& state = _system->weather.GetState();
        const engine::Vector2 direction = state.GetWindDirectionXZ();
        _direction = {direction.x, 0, direction.y};
        _strength = Clamp(state.windSpeed * std::max(strengthPerMetrePerSecond, 0.0f), 0.0f, strongest);
    } else {
        _direction = GetLevel(manualDirection);
        _strength = Clamp(manualStrength, 0.0f, strongest);
    }
    ShaderGlobals::SetTreeWind({_direction.x, 0, _direction.z, _strength * GetGust()});
    ShaderGlobals::SetTreeWindEnabled(1.0f);
}

void WindDriver::Shutdown() {
    _system = nullptr;
    ShaderGlobals::SetTreeWind(ShaderGlobals::DefaultTreeWind);
    ShaderGlobals::SetTreeWindEnabled(0.0f);
    ShaderGlobals::Publish(); // there may be no tick any more
}

void WindDriver::EnterManualMode() {
    if (useWeather) {
        useWeather = false;
        manualDirection = _direction;
        manualStrength = _strength;
    }
}

void WindDriver::SetDirection(Vector3 worldDirection) {
    EnterManualMode();
    manualDirection = GetLevel(worldDirection);
    Tick(0.0f);
}

void WindDriver::SetStrength(float strength) {
    EnterManualMode();
    manualStrength = Clamp(strength, 0.0f, strongest);
    Tick(0.0f);
}

void WindDriver::UseWeather() {
    useWeather = true;
    Tick(0.0f);
}

} // namespace sky
