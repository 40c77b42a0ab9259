#pragma once
// QualityTier: how much of the sky a machine draws. One for each of the player's four qualities, in
// content/Sky/Quality.

#include "engine/assets/DataAsset.h"

namespace sky {

GAME_ENUM(Tier, int, Low, Mid, High, Ultra)
GAME_ENUM(CloudMode, int, Off, Layer2D, Volumetric, Journey)
GAME_ENUM(ReflectionMode, int, Baked, Probe)
GAME_ENUM(FogMode, int, ObjectShader, FullScreen)

class QualityTier : public engine::DataAsset {
    DATA_ASSET(QualityTier, DataAsset)

public:
    Tier tier = Tier::Mid;
    float gpuBudgetMs = 2.5f;   // what the sky may take of each picture
    int slowUpdateInterval = 0; // frames between updates of what changes slowly; 0 is as the system has it
    int minShaderLevel = 35;
    int minGraphicsMemoryMB = 0;
    bool excludeFromAutoDetect = false;
    float renderScale = 1.0f;
    bool applyRenderScale = false;
    CloudMode cloudMode = CloudMode::Layer2D;
    int cloudSteps = 32;
    int cloudResolutionDivisor = 2;
    bool cloudTemporal = true;
    int flatCloudShadowSteps = 8;
    bool cloudLayers = true;
    bool lensRain = true;
    bool volumetricLight = false;
    ReflectionMode reflectionMode = ReflectionMode::Baked;
    int reflectionCubeSize = 64;
    bool sceneReflection = true;
    int starCubeSize = 128;
    FogMode fogMode = FogMode::ObjectShader;
    bool fogSimple = false;
    int precipitationParticleBudget = 1200;
    float precipitationVolumeExtent = 12.0f; // metres around the camera

    FIELDS(tier, gpuBudgetMs, slowUpdateInterval, minShaderLevel, minGraphicsMemoryMB, excludeFromAutoDetect,
           renderScale, applyRenderScale, cloudMode, cloudSteps, cloudResolutionDivisor, cloudTemporal,
           flatCloudShadowSteps, cloudLayers, lensRain, volumetricLight, reflectionMode, reflectionCubeSize,
           sceneReflection, starCubeSize, fogMode, fogSimple, precipitationParticleBudget, precipitationVolumeExtent)

    int GetRank() const { return static_cast<int>(tier); }
    bool HasClouds() const { return cloudMode != CloudMode::Off; }
    bool UsesVolumetricClouds() const { return cloudMode == CloudMode::Volumetric; }
    bool IsSupportedBy(int shaderLevel, int graphicsMemoryMB) const;

    void Validate();

    // Halves go up: 48 gives 64.
    static int ToNearestPowerOfTwo(int value);

protected:
    void WhenLoaded() override { Validate(); }
};

} // namespace sky
