#pragma once
// LightingDriver: the light on the land: that of sun or moon, and what comes from all of the sky.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include "game/sky/CloudShadowDriver.h"
#include "game/sky/SkyWeatherModule.h"

namespace sky {

class SkyProfile;

// Whichever of the two shines now.
struct SunLight {
    engine::Vector3 direction{0, 1, 0}; // towards it
    engine::Color color;
    float intensity = 0.0f;
};

class LightingDriver : public ISkyWeatherModule {
public:
    float ReflectionIntensityScale = 1.0f;
    CloudShadowDriver cloudShadows;

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }

    bool IsSunActive() const { return _isSunActive; } // else the moon
    const SunLight& GetSunLight() const { return _light; }

private:
    void ChooseLight(const SkyProfile& profile);
    void Turn(engine::Vector3 towardsLight);
    void Publish(const SkyProfile& profile);
    void ShowNight() const;

    SkyWeatherSystem* _system = nullptr;
    SunLight _light;
    bool _isSunActive = true;
};

} // namespace sky
