#pragma once
// SkyRenderer: what one sees when one looks up: the colours of the sky, sun, moon and stars, clouds that drift, and the
// land at the horizon. content/shaders/sky.glsl draws it.

#include "game/sky/CloudLayers.h"
#include "game/sky/SkyProfile.h"
#include "game/sky/SkyWeatherModule.h"

#include <cstdint>
#include <memory>

namespace engine {
struct SceneLighting;
}

namespace sky {

class HorizonLandBake;
struct WeatherState;

class SkyRenderer : public ISkyWeatherModule, public ISkyWeatherQualityReceiver {
public:
    engine::Ref<SkyProfile> profile; // without one the sky stays as the engine has it

    // Which of the weather's high clouds show, and where. Another seed moves all of them.
    CloudLayers LayerVariety = CloudLayers::One();
    float LayerSeed = 0.0f; // 0..1

    SkyRenderer();
    ~SkyRenderer() override;

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override;
    void OnQualityTierApplied(const QualityTier& tier, int tierIndex) override;

    bool HasClouds() const { return _hasClouds; } // in this quality
    // Whether clouds are marched through before the picture, at so many times less than its size.
    bool CloudsReadyForExternalPass() const;
    int GetCloudResolutionDivisor() const { return _cloudResolutionDivisor; }
    bool IsCloudTemporal() const { return _isCloudTemporal; }

    // Where clouds stand from now on: another seed moves all that drift.
    void BeginDrift(std::uint32_t seed);

    // Land at the horizon. Other threads paint it; the old one stays until then.
    void RegenerateLand(int seed, bool hasPalms);

    float GetSunKey() const { return _sunKey; } // of the profile

private:
    void PollLand();
    void DriftClouds(float deltaTime);
    void PublishSlow();
    void ShowColors(engine::SceneLighting& lighting) const;
    void ShowStars(engine::SceneLighting& lighting);
    void ShowClouds(engine::SceneLighting& lighting) const;
    void ShowDiscs() const;
    void ShowShapes() const;
    CloudLayers GetEffectiveLayers() const;

    SkyWeatherSystem* _system = nullptr;
    float _sunKey = 0.5f;
    engine::Vector2 _cloudOffset;
    float _cloudTime = 0.0f;
    bool _hasClouds = true;
    bool _hasLayers = true;
    bool _isVolumetric = false;
    int _cloudResolutionDivisor = 1;
    bool _isCloudTemporal = true;
    std::unique_ptr<HorizonLandBake> _landBake;
};

} // namespace sky
