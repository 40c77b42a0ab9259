#pragma once
// FogDriver: how far one sees. Haze takes the colour of the sky behind it.

#include "game/sky/SkyWeatherModule.h"

namespace sky {

class FogDriver : public ISkyWeatherModule {
public:
    // Share of the view lost for each metre on a clear day. With less, loaded land would end in a hard line.
    float clearDensity = 0.0016f;

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }

private:
    SkyWeatherSystem* _system = nullptr;
};

} // namespace sky
