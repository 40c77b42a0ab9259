#pragma once
// PrecipitationDriver: what rain and snow do to the ground, and to the camera's lens.

#include "game/sky/SkyWeatherModule.h"

namespace sky {

class PrecipitationDriver : public ISkyWeatherModule {
public:
    bool isEnabled = true; // else it stays dry, whatever the weather; made at run time
    bool lensRain = true;  // drops on the lens; a quality without them has none
    float lensRainRise = 0.35f;
    float lensRainFall = 0.18f; // both a second
    float lensRainStrength = 1.0f;

    // Whoever knows the player's wishes and what he is doing says so.
    static inline bool LensRainAllowedByUser = false;

    float GetLensRainAmount() const { return _lensRainAmount; } // 0..1
    float GetLensRainTime() const { return _lensRainTime; }     // seconds, 0..1000

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }

private:
    void WetLens(float rain, float deltaTime);

    SkyWeatherSystem* _system = nullptr;
    float _lensRainAmount = 0.0f;
    float _lensRainTime = 0.0f;
};

} // namespace sky
