#pragma once
// WeatherType: one kind of weather, fully there: how sky, fog, rain, wind, ground and light are, and how long it takes
// to come. Those of the game stand in content/Sky/Weather; tools/make-sky-tables writes them.

#include "engine/assets/DataAsset.h"
#include "game/sky/WeatherState.h"

namespace sky {

class WeatherType : public engine::DataAsset {
    DATA_ASSET(WeatherType, DataAsset)

public:
    std::string weatherName = "Clear";
    float cloudCoverage = 0.15f;
    float cloudDensity = 0.3f;
    float cloudType = 0.2f;
    float cloudAltitude = 1500.0f;
    float fogDensity = 0.002f;
    float fogHeightFalloff = 0.0f;
    float flatCloudOvercast = 0.0f;
    CloudLayers cloudLayers;
    float contrails = 0.0f;
    float fogDensity2 = 0.0f;
    float fogHeightFalloff2 = 0.0f;
    float fogStartDistance = 0.0f;
    engine::Color fogColorTint = engine::Color::White();
    float fogColorBlend = 0.0f;
    bool useAuthoredFog = false;
    float rain = 0.0f;
    float snow = 0.0f;
    float windSpeed = 2.0f;
    float windDirection = 45.0f;
    float wetnessTarget = 0.0f; // what the ground goes towards
    float snowTarget = 0.0f;
    float lightningProbability = 0.0f;
    float ambientIntensityMultiplier = 1.0f;
    engine::Color skyTint = engine::Color::White();
    float skyExponent = 1.0f;
    float sunIntensityMultiplier = 1.0f;
    float transitionSeconds = 10.0f;

    FIELDS(weatherName, cloudCoverage, cloudDensity, cloudType, cloudAltitude, fogDensity, fogHeightFalloff,
           flatCloudOvercast, cloudLayers, contrails, fogDensity2, fogHeightFalloff2, fogStartDistance, fogColorTint,
           fogColorBlend, useAuthoredFog, rain, snow, windSpeed, windDirection, wetnessTarget, snowTarget,
           lightningProbability, ambientIntensityMultiplier, skyTint, skyExponent, sunIntensityMultiplier,
           transitionSeconds)

    const std::string& GetWeatherName() const { return weatherName.empty() ? GetName() : weatherName; }
    bool HasPrecipitation() const { return rain > 0.0f || snow > 0.0f; }
    WeatherState ToState() const;

    // Brings every value into its range.
    void Validate();

protected:
    void WhenLoaded() override;
};

} // namespace sky
