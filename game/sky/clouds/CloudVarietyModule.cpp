#include "game/sky/clouds/CloudVarietyModule.h"

#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>
#include <utility>

namespace sky {

COMPONENT_CODE(CloudVarietyModule)

void CloudVarietyModule::Reseed(std::uint32_t value) {
    _random = value == 0 ? WeatherRandom::FromTime() : WeatherRandom(value);
    if (IsRunning()) {
        Roll(false);
    }
}

void CloudVarietyModule::OnModuleStart() {
    _random = seed == 0 ? WeatherRandom::FromTime() : WeatherRandom(seed);
    _listener = GetSystem()->weather.OnWeatherChanged.Add(
        this, [this](engine::Ref<WeatherType>, engine::Ref<WeatherType>) { Roll(false); });
    Roll(true);
}

void CloudVarietyModule::OnModuleStop() {
    if (SkyWeatherSystem* system = GetSystem()) {
        system->weather.OnWeatherChanged.Remove(_listener);
        system->sky.LayerVariety = CloudLayers::One();
    }
}

// -1 when this weather has none.
int CloudVarietyModule::PickLayer() {
    const engine::Ref<WeatherType> weather = GetSystem()->weather.GetCurrent();
    const CloudLayers weights = weather ? weather->cloudLayers : CloudLayers();
    if (weights.IsEmpty()) {
        return -1;
    }
    float rest = _random.NextFloat() * weights.GetSum();
    for (int i = 0; i < CloudLayers::Count; ++i) {
        rest -= weights[i];
        if (rest <= 0.0f && weights[i] > 0.0f) {
            return i;
        }
    }
    return CloudLayers::Count - 1;
}

void CloudVarietyModule::Roll(bool isInstant) {
    _sinceRoll = 0.0f;
    const int before = std::exchange(_dominant, PickLayer());
    _target = {};
    if (_dominant >= 0) {
        _target[_dominant] = 1.0f;
    }
    const float newSeed = _random.NextFloat();
    if (isInstant) {
        _pendingSeed = -1.0f;
        _current = _target;
        GetSystem()->sky.LayerSeed = newSeed;
        GetSystem()->sky.LayerVariety = _current;
    } else if (_dominant != before) {
        _pendingSeed = newSeed;
    }
}

void CloudVarietyModule::OnModuleTick(float deltaTime) {
    SkyRenderer& sky = GetSystem()->sky;
    const float step = 2.0f * deltaTime / std::max(fadeSeconds, 0.01f);
    _current = CloudLayers::MoveTowards(_current, _pendingSeed >= 0.0f ? CloudLayers() : _target, step);
    if (_pendingSeed >= 0.0f && _current.IsEmpty()) {
        sky.LayerSeed = std::exchange(_pendingSeed, -1.0f);
    }
    sky.LayerVariety = _current;
    _sinceRoll += deltaTime;
    if (rerollSeconds > 0.0f && _sinceRoll >= rerollSeconds) {
        Roll(false);
    }
}

} // namespace sky
