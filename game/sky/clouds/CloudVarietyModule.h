#pragma once
// CloudVarietyModule: lets the high clouds of the same weather look different each time: of those that belong to it,
// one kind fades in, and every few minutes another one.

#include "game/sky/CloudLayers.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/sky/WeatherRandom.h"

namespace sky {

class CloudVarietyModule : public SkyWeatherModule {
    COMPONENT(CloudVarietyModule, SkyWeatherModule)

public:
    std::uint32_t seed = 0; // 0 is another one each time
    float fadeSeconds = 24.0f;
    float rerollSeconds = 300.0f; // 0 keeps them until the weather changes

    FIELDS(seed, fadeSeconds, rerollSeconds)

    void Reseed(std::uint32_t value);

private:
    void OnModuleStart() override;
    void OnModuleStop() override;
    void OnModuleTick(float deltaTime) override;
    void OnSnap() override { Roll(true); }
    void Roll(bool isInstant);
    int PickLayer();

    WeatherRandom _random;
    CloudLayers _current = CloudLayers::One();
    CloudLayers _target = CloudLayers::One();
    int _dominant = -1;
    float _pendingSeed = -1.0f; // for when no cloud shows any more; below 0 is none
    float _sinceRoll = 0.0f;
    engine::Token _listener = 0;
};

} // namespace sky
