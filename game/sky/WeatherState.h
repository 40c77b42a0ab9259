#pragma once
// WeatherState: the weather as it is at one moment, also between two kinds of it. All that shows the sky reads this
// one; WeatherController makes it.

#include "engine/core/Object.h"
#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include "game/sky/CloudLayers.h"

namespace sky {

class WeatherType;

// Starts as clear weather. All members are floats: they blend alike.
struct WeatherState {
    float cloudCoverage = 0.15f; // share of the sky, 0..1
    float cloudDensity = 0.3f;   // 0 wispy to 1 solid
    float cloudType = 0.2f;      // 0 thin and high to 1 heavy and low
    float cloudAltitude = 1500.0f;
    float fogDensity = 0.002f;
    float fogHeightFalloff = 0.0f;  // above 0 fog lies in layers, and halves so many times with each metre
    float fogDensity2 = 0.0f;       // of a second, lower layer
    float flatCloudOvercast = 0.0f; // 0 open sky between them, 1 a closed deck
    CloudLayers cloudLayers = {};
    float contrails = 0.0f; // how often aircraft leave some
    float fogHeightFalloff2 = 0.0f;
    float fogStartDistance = 0.0f;
    engine::Color fogColorTint = engine::Color::White();
    float fogColorBlend = 0.0f;     // 0 fog takes the sky's colour, 1 its own
    float authoredFogWeight = 0.0f; // 1 when this weather brings fog of its own, whatever the hour
    float rain = 0.0f;
    float snow = 0.0f;
    float windSpeed = 2.0f;      // metres a second
    float windDirection = 45.0f; // degrees from forward to the right, 0..360: where it blows to
    float wetness = 0.0f;        // of the ground, 0..1
    float snowCover = 0.0f;
    float lightningProbability = 0.0f; // strikes a second
    float ambientIntensityMultiplier = 1.0f;
    engine::Color skyTint = engine::Color::White();
    float skyExponent = 1.0f;
    float sunIntensityMultiplier = 1.0f;

    static WeatherState Clear() { return {}; }
    static WeatherState FromWeatherType(const engine::Ref<WeatherType>& type); // none is clear weather
    // The wind turns the shorter way round. `share` is held within 0..1.
    static WeatherState Lerp(const WeatherState& a, const WeatherState& b, float share);

    // For whoever only wants to hear of changes that matter. Layers of cloud and the shape of fog don't count.
    bool ApproximatelyEquals(const WeatherState& other, float epsilon) const;

    // How far clouds have grown that bring rain.
    float GetTowers() const { return engine::Clamp01(2.0f * cloudType - 1.0f); }
    float GetPrecipitation() const { return rain > snow ? rain : snow; }
    engine::Vector2 GetWindDirectionXZ() const;
    engine::Vector3 GetWindVelocity() const;
};

} // namespace sky
