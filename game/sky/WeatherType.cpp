#include "game/sky/WeatherType.h"

#include "engine/core/Log.h"

namespace sky {

using engine::Clamp;

DATA_ASSET_CODE(WeatherType)

WeatherState WeatherType::ToState() const {
    return {.cloudCoverage = cloudCoverage,
            .cloudDensity = cloudDensity,
            .cloudType = cloudType,
            .cloudAltitude = cloudAltitude,
            .fogDensity = fogDensity,
            .fogHeightFalloff = fogHeightFalloff,
            .fogDensity2 = fogDensity2,
            .flatCloudOvercast = flatCloudOvercast,
            .cloudLayers = cloudLayers,
            .contrails = contrails,
            .fogHeightFalloff2 = fogHeightFalloff2,
            .fogStartDistance = fogStartDistance,
            .fogColorTint = fogColorTint,
            .fogColorBlend = fogColorBlend,
            .authoredFogWeight = useAuthoredFog ? 1.0f : 0.0f,
            .rain = rain,
            .snow = snow,
            .windSpeed = windSpeed,
            .windDirection = windDirection,
            .wetness = wetnessTarget,
            .snowCover = snowTarget,
            .lightningProbability = lightningProbability,
            .ambientIntensityMultiplier = ambientIntensityMultiplier,
            .skyTint = skyTint,
            .skyExponent = skyExponent,
            .sunIntensityMultiplier = sunIntensityMultiplier};
}

void WeatherType::WhenLoaded() {
    constexpr float noticed = 1e-4f;
    const WeatherState written = ToState();
    const float overcast = flatCloudOvercast;
    Validate();
    if (!written.ApproximatelyEquals(ToState(), noticed) || overcast != flatCloudOvercast) {
        engine::Log::Warning("The weather \"" + GetWeatherName() +
                             "\" has values that can't be; it gets the nearest ones.");
    }
}

void WeatherType::Validate() {
    for (float* share : {&cloudCoverage, &cloudDensity, &cloudType, &contrails, &fogColorBlend, &rain, &snow,
                         &wetnessTarget, &snowTarget, &lightningProbability, &flatCloudOvercast}) {
        *share = engine::Clamp01(*share);
    }
    for (float* light : {&ambientIntensityMultiplier, &sunIntensityMultiplier}) {
        *light = *light < 0.0f ? 1.0f : *light; // nonsense mustn't leave the world black
    }
    for (float* multiplier : {&fogDensity, &fogDensity2, &ambientIntensityMultiplier, &sunIntensityMultiplier}) {
        *multiplier = Clamp(*multiplier, 0.0f, 2.0f);
    }
    for (float* falloff : {&fogHeightFalloff, &fogHeightFalloff2}) {
        *falloff = Clamp(*falloff, 0.0f, 0.2f);
    }
    cloudLayers.Clamp();
    cloudAltitude = Clamp(cloudAltitude, 200.0f, 8000.0f);
    fogStartDistance = Clamp(fogStartDistance, 0.0f, 1000.0f);
    windSpeed = Clamp(windSpeed, 0.0f, 40.0f);
    windDirection = engine::Repeat(windDirection, 360.0f);
    skyExponent = skyExponent <= 0.0f ? 1.0f : Clamp(skyExponent, 0.5f, 2.0f);
    transitionSeconds = Clamp(transitionSeconds, 0.0f, 3600.0f);
}

} // namespace sky
