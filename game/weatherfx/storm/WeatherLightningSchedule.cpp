#include "game/weatherfx/storm/WeatherLightningSchedule.h"

#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>
#include <utility>

namespace weatherfx {

using engine::Random;
using engine::Ref;
using sky::SkyWeatherSystem;

COMPONENT_CODE(WeatherLightningSchedule)

void WeatherLightningSchedule::WhenDisabled() {
    const float rate = std::exchange(_packageRate, -1.0f);
    if (rate >= 0.0f && SkyWeatherSystem::Active) {
        SkyWeatherSystem::Active->weather.lightningRateMultiplier = rate;
    }
}

const LightningWeather* WeatherLightningSchedule::FindWeather() const {
    const Ref<sky::WeatherType> weather = SkyWeatherSystem::Active->weather.GetCurrent();
    const auto found = std::ranges::find_if(_weathers, [&weather](const LightningWeather& each) {
        return weather && (engine::EqualsIgnoringCase(each.weather, weather->GetName()) ||
                           engine::EqualsIgnoringCase(each.weather, weather->GetWeatherName()));
    });
    return found != _weathers.end() ? &*found : nullptr;
}

void WeatherLightningSchedule::EachFrame() {
    const Ref<SkyWeatherSystem> sky = SkyWeatherSystem::Active;
    if (!sky) {
        return;
    }
    if (_packageRate < 0.0f) {
        _packageRate = std::exchange(sky->weather.lightningRateMultiplier, 0.0f);
    }
    const float time = engine::Time::GetDelta();
    if (_cooldown > 0.0f) {
        _cooldown -= time;
        return;
    }
    const LightningWeather* weather = FindWeather();
    if (weather && weather->chancePerSecond > 0.0f && Random::Shared().Value() < weather->chancePerSecond * time) {
        sky->effects.lightning.Strike(Random::Shared().Range(0.5f, 1.0f));
        _cooldown = Random::Shared().Range(weather->cooldown.x, std::max(weather->cooldown.x, weather->cooldown.y));
    }
}

} // namespace weatherfx
