#pragma once
// SkyRenderer: what one sees when one looks up: the colours of the sky, sun, moon and clouds.

#include "game/sky/SkyProfile.h"
#include "game/sky/SkyWeatherModule.h"

namespace sky {

class SkyRenderer : public ISkyWeatherModule {
public:
    engine::Ref<SkyProfile> profile; // without one the sky stays as the engine has it

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }
    void Invalidate() { _isDirty = true; }

    float GetSunKey() const { return _sunKey; } // of the profile

private:
    void PublishSlow();

    SkyWeatherSystem* _system = nullptr;
    float _sunKey = 0.5f;
    bool _isDirty = true;
};

} // namespace sky
