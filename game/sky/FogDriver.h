#pragma once
// FogDriver: how far one sees. Haze takes the colour of the sky behind it; fog hides the lower sky, too.

#include "engine/maths/Vector.h"
#include "game/sky/AtmosphericFog.h"
#include "game/sky/SkyWeatherModule.h"

namespace sky {

class FogDriver : public ISkyWeatherModule {
public:
    bool isEnabled = true; // else the air is as clear as it gets
    // Share of the view lost for each metre on a clear day. With less, loaded land would end in a hard line.
    float clearDensity = 0.0016f;
    AtmosphericFogController atmosphere;

    void Initialize(SkyWeatherSystem& system) override;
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
