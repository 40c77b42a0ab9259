#pragma once
// PrecipitationDriver: what rain and snow do to the ground.

#include "game/sky/SkyWeatherModule.h"

namespace sky {

class PrecipitationDriver : public ISkyWeatherModule {
public:
    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }

private:
    SkyWeatherSystem* _system = nullptr;
};

} // namespace sky
