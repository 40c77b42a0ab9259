#pragma once
// PrecipitationDriver: what rain and snow do to the ground and to the camera's lens, how many drops a machine draws,
// and lightning.

#include "engine/maths/Vector.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/sky/lightning/LightningDriver.h"

namespace sky {

class PrecipitationDriver : public ISkyWeatherModule, public ISkyWeatherQualityReceiver {
public:
    bool isEnabled = true;       // else it stays dry, whatever the weather; made at run time
    int particleBudget = 2000;   // drops or flakes, by the quality of the picture
    float volumeExtent = 15.0f;  // metres around the camera in which they fall
    float rainFallSpeed = 12.0f; // metres a second
    float snowFallSpeed = 2.5f;
    LightningDriver lightning;
    bool lensRain = true; // drops on the lens; a quality without them has none
    float lensRainRise = 0.35f;
    float lensRainFall = 0.18f; // both a second
    float lensRainStrength = 1.0f;

    // Whoever knows the player's wishes and what he is doing says so.
    static inline bool LensRainAllowedByUser = false;

    float GetLensRainAmount() const { return _lensRainAmount; } // 0..1
    float GetLensRainTime() const { return _lensRainTime; }     // seconds, 0..1000

    void Initialize(SkyWeatherSystem& system) override;
    void Tick(float deltaTime) override;
    void Shutdown() override;
    void OnQualityTierApplied(const QualityTier& tier, int tierIndex) override;

    bool IsSnowing() const;
    float GetAmount() const;         // of what falls, 0..1
    engine::Vector3 GetFall() const; // metres a second

private:
    void WetLens(float rain, float deltaTime);

    SkyWeatherSystem* _system = nullptr;
    float _lensRainAmount = 0.0f;
    float _lensRainTime = 0.0f;
};

} // namespace sky
