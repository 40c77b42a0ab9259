#pragma once
// QualityTier: how much of the sky a machine draws. One for each of the player's four qualities, in
// content/Sky/Quality.

#include "engine/assets/DataAsset.h"

namespace sky {

GAME_ENUM(Tier, int, Low, Mid, High, Ultra)
// Heaps round the horizon, painted or marched through, or such as one drives below. sky.glsl knows these numbers. No
// quality that the game comes with has the first or the last one: its file may, and "sky.clouds" shows them.
GAME_ENUM(CloudMode, int, Off, Layer2D, Volumetric, Journey)
GAME_ENUM(FogMode, int, ObjectShader, FullScreen)

class QualityTier : public engine::DataAsset {
    DATA_ASSET(QualityTier, DataAsset)

public:
    Tier tier = Tier::Mid;
    int slowUpdateInterval = 0; // frames between updates of what changes slowly; 0 is as the system has it
    CloudMode cloudMode = CloudMode::Layer2D;
    int cloudResolutionDivisor = 2;
    bool cloudTemporal = true;
    bool cloudLayers = true;
    bool lensRain = true;
    FogMode fogMode = FogMode::ObjectShader;
    int precipitationParticleBudget = 1200;
    float precipitationVolumeExtent = 12.0f; // metres around the camera

    FIELDS(tier, slowUpdateInterval, cloudMode, cloudResolutionDivisor, cloudTemporal, cloudLayers, lensRain, fogMode,
           precipitationParticleBudget, precipitationVolumeExtent)

    bool HasClouds() const { return cloudMode != CloudMode::Off; }
    bool UsesVolumetricClouds() const { return cloudMode == CloudMode::Volumetric; }

    void Validate();

protected:
    void WhenLoaded() override { Validate(); }
};

} // namespace sky
