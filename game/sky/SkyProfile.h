#pragma once
// SkyProfile: how the sky looks over a day. Gradients and curves are read at a key of 0..1 that says how high the sun
// stands, or the moon: 1 is overhead, 0.476 the horizon. The game's one is content/Sky/Profile.json, which
// tools/make-sky-tables writes.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Vector.h"
#include "game/sky/MorningAppearance.h"

#include <array>

namespace sky {

GAME_ENUM(SkyKeyMode, int, SolarTime, SunElevation)

// Rows of the table of colours that the sky's renderer hands to shaders.
GAME_ENUM(SkyLutRow, int, Horizon, Zenith, SunHalo, FogColor, AmbientSky, AmbientEquator, AmbientGround, Exposure,
          Front0, Front1, Front2, Front3, Front4, Front5, Back0, Back1, Back2, Back3, Back4, Back5, SunLightColor,
          MoonLightColor, SunDiscColor, MoonDiscColor)

class SkyProfile : public engine::DataAsset {
    DATA_ASSET(SkyProfile, DataAsset)

public:
    static constexpr int LutWidth = 256;
    static constexpr int LutHeight = 32;
    static constexpr int BandCount = 6;
    using Bands = std::vector<engine::Gradient>;

    SkyKeyMode keyMode = SkyKeyMode::SunElevation;
    Bands frontBands = Bands(BandCount); // below the sun, from the bottom of the sky to its top
    Bands backBands = Bands(BandCount);  // on the other side
    std::vector<float> distributions = {0.015f, 0.129f, 0.358f, 0.779f}; // heights at which bands 1 to 4 begin
    float skyIntensity = 1.0f;
    engine::Curve skyIntensityCurve = engine::Curve::Constant(1.0f);
    engine::Color skyTint = engine::Color::White();
    float skyExponent = 1.0f;
    float mieIntensity = 1.0f; // the glow around the sun
    float mieG = 0.7f;         // 0 wide to 0.9 narrow
    engine::Curve mieIntensityCurve = engine::Curve::Constant(1.0f);

    engine::Gradient fogColor;
    bool fogColorFromSky = true;
    bool fogColorTimesKey = false;
    engine::Gradient ambientSky;
    engine::Gradient ambientEquator;
    engine::Gradient ambientGround;
    engine::Curve ambientIntensity = engine::Curve::Constant(1.0f);
    bool ambientFromSky = false;

    engine::Gradient sunColor;
    MorningAppearance morning;
    engine::Curve sunLightIntensity = engine::Curve::Constant(1.2f);
    engine::Gradient sunDiscColor;                              // without keys that of its light
    engine::Curve sunDiscSize = engine::Curve::Constant(2.08f); // degrees
    float sunDiscSoftness = 0.14f;                              // degrees
    float sunDiscIntensity = 4.0f;
    float sunOvercastHide = 0.85f;
    float sunSetElevation = -2.0f; // degrees; below it the moon gives the light
    engine::Gradient moonColor;
    engine::Curve moonLightIntensity = engine::Curve::Constant(0.08f);
    engine::Curve moonDiscSize = engine::Curve::Constant(3.9f); // degrees
    engine::Gradient moonDiscColor;

    float starBrightness = 10.0f;
    engine::Curve galaxyIntensity = engine::Curve::Constant(0.0f);
    engine::Curve starIntensity{{{0, 1, 0, 0}, {0.35f, 1, 0, 0}, {0.5f, 0, 0, 0}, {1, 0, 0, 0}}};
    engine::Curve exposure = engine::Curve::Constant(1.0f);
    float horizonHaze = 0.35f;

    engine::Gradient cloudSunColor; // without keys that of the sun's light
    engine::Gradient cloudMoonColor;
    engine::Gradient cloudAmbientColor;
    float cloudAmbientIntensity = 1.0f;
    engine::Curve cloudLightIntensity = engine::Curve::Constant(2.3f);
    float cloudRainBrightness = 0.5f; // in full rain
    float cloudRainFullAt = 0.7f;

    bool landSilhouette = true; // hills and villages at the horizon
    engine::Color landColor{0.12f, 0.24f, 0.06f, 1.0f};
    float landHeight = 1.25f; // 1 ends 4 degrees above the horizon

    FIELDS(keyMode, frontBands, backBands, distributions, skyIntensity, skyIntensityCurve, skyTint, skyExponent,
           mieIntensity, mieG, mieIntensityCurve, fogColor, fogColorFromSky, fogColorTimesKey, ambientSky,
           ambientEquator, ambientGround, ambientIntensity, ambientFromSky, sunColor, morning, sunLightIntensity,
           sunDiscColor, sunDiscSize, sunDiscSoftness, sunDiscIntensity, sunOvercastHide, sunSetElevation, moonColor,
           moonLightIntensity, moonDiscSize, moonDiscColor, starBrightness, galaxyIntensity, starIntensity, exposure,
           horizonHaze, cloudSunColor, cloudMoonColor, cloudAmbientColor, cloudAmbientIntensity, cloudLightIntensity,
           cloudRainBrightness, cloudRainFullAt, landSilhouette, landColor, landHeight)

    // Of sun or moon, by the direction towards it or by the time of day.
    float KeyFor(engine::Vector3 direction, float solarTime) const;
    static float ElevationKey(float height); // of that direction's y

    engine::Color EvaluateLutRow(SkyLutRow row, float key) const;
    float EvaluateMie(float key) const;
    float EvaluateExposure(float key) const;
    float EvaluateSunLightIntensity(float key) const { return Read(sunLightIntensity, key); }
    float EvaluateMoonLightIntensity(float key) const { return Read(moonLightIntensity, key); }
    float EvaluateSunDiscSize(float key) const { return Read(sunDiscSize, key); }
    float EvaluateMoonDiscSize(float key) const { return Read(moonDiscSize, key); }
    float EvaluateCloudLightIntensity(float key) const { return Read(cloudLightIntensity, key); }
    float EvaluateStarIntensity(float key) const { return Read(starIntensity, key); }
    float EvaluateGalaxyIntensity(float key) const { return Read(galaxyIntensity, key); }

    engine::Color EvaluateSunColor(float key) const { return sunColor.Evaluate(engine::Clamp01(key)); }
    // Mornings and evenings, at which the sun stands as high, differ.
    engine::Color EvaluateSunColor(float key, float hour) const {
        return morning.AdjustLight(EvaluateSunColor(key), hour);
    }
    engine::Color EvaluateMoonColor(float key) const { return moonColor.Evaluate(engine::Clamp01(key)); }
    engine::Color EvaluateSunDiscColor(float key) const { return Read(sunDiscColor, sunColor, key); }
    engine::Color EvaluateMoonDiscColor(float key) const { return Read(moonDiscColor, moonColor, key); }
    engine::Color EvaluateCloudSunColor(float key) const { return Read(cloudSunColor, sunColor, key); }
    engine::Color EvaluateCloudMoonColor(float key) const { return Read(cloudMoonColor, moonColor, key); }
    engine::Color EvaluateCloudAmbientColor(float key) const;

    // False also for two white keys, with which authors begin.
    static bool HasKeys(const engine::Gradient& gradient);
    static engine::Color Band(const Bands& bands, int index, float key);

    void Validate();

protected:
    void WhenLoaded() override { Validate(); }

private:
    static float Read(const engine::Curve& curve, float key);
    static engine::Color Read(const engine::Gradient& gradient, const engine::Gradient& otherwise, float key);
    engine::Color Avg(int index, float key) const; // of front and back
    engine::Color GetFogColor(float key) const;
    engine::Color GetAmbient(SkyLutRow row, float key) const;
};

} // namespace sky
