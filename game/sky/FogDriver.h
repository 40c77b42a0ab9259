#pragma once
// FogDriver: how far one sees. Haze takes the colour of the sky behind it.

#include "engine/maths/Vector.h"
#include "game/sky/SkyWeatherModule.h"

namespace sky {

class FogDriver : public ISkyWeatherModule {
public:
    // Share of the view lost for each metre on a clear day. With less, loaded land would end in a hard line.
    float clearDensity = 0.0016f;

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }

    // Whether one pass over the whole picture draws it, and no surface does. The pass asks for both values.
    bool IsFullScreenRequested() const;
    engine::Vector4 GetFogParams() const { return _fogParams; } // density, thinning, its ground, where it starts
    engine::Vector4 GetFogColorBlend() const { return _fogColorBlend; }
    void NotifyFullScreenRendered();
    int GetLastFullScreenFrame() const { return _lastFullScreenFrame; } // -1 before the first

private:
    SkyWeatherSystem* _system = nullptr;
    engine::Vector4 _fogParams;
    engine::Vector4 _fogColorBlend;
    int _lastFullScreenFrame = -1;
};

} // namespace sky
