#include "game/sky/AtmosphericFog.h"

#include "game/sky/WeatherState.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sky {

using engine::Clamp01;
using engine::Color;
using engine::Repeat;
using engine::SmoothStep;
using engine::Vector2;

namespace {

constexpr float usualThinning = 0.022f; // of what isn't fog, but haze

constexpr Fog morningMist{0.018f, 0.14f, 22, {1.0f, 0.88f, 0.70f}, 0.12f}; // low, and golden in the first light
constexpr Fog eveningHaze{0.0004f, usualThinning, 90, {1.0f, 0.93f, 0.84f}, 0.3f};
constexpr Fog lightRain{0.0012f, usualThinning, 30, {0.94f, 0.97f, 1.0f}, 0.4f};
constexpr Fog storm{0.0042f, usualThinning, 12, {0.88f, 0.93f, 0.98f}, 0.45f};
constexpr Fog afterRain{0.0004f, usualThinning, 80, {1.0f, 1.0f, 1.0f}, 0.3f};
constexpr Fog dust{0.0006f, usualThinning, 100, {1.0f, 0.87f, 0.68f}, 0.55f};
constexpr Fog middayDust{0.0012f, usualThinning, 40, {0.85f, 0.65f, 0.45f}, 0.75f};

// 0..1 on the way through these hours; beyond 1 outside.
float GetWay(float hour, Vector2 hours) {
    return Repeat(hour - hours.x, 24.0f) / std::max(Repeat(hours.y - hours.x, 24.0f), 1e-3f);
}

// Highest half-way.
float GetBump(float hour, Vector2 hours) {
    const float way = GetWay(hour, hours);
    return way >= 1.0f ? 0.0f : SmoothStep(0, 1, 1.0f - std::fabs(2.0f * way - 1.0f));
}

// It comes fast, and lifts while the sun warms the ground: from 6:40 on, and all of it by 8:30.
float GetMorning(float hour, Vector2 hours) {
    const float way = GetWay(hour, hours);
    return way >= 1.0f ? 0.0f : SmoothStep(0, 1, 4.0f * way) * (1.0f - SmoothStep(0, 1, (way - 0.42f) / 0.46f));
}

// All there, but for half an hour at both ends.
float GetPlateau(float hour, Vector2 hours) {
    constexpr float fade = 0.5f;
    const float outside =
        GetWay(hour, hours) <= 1.0f ? 0.0f : std::min(Repeat(hours.x - hour, 24.0f), Repeat(hour - hours.y, 24.0f));
    return 1.0f - SmoothStep(0, 1, outside / fade);
}

// The thickest one counts, and all of them colour it.
class Mixture {
public:
    void Add(const Fog& fog, float strength) {
        const float weight = Clamp01(strength) * fog.density;
        _sum = weight > 0.0f ? Lerp(_sum, fog, weight / (_total + weight)) : _sum;
        _total += weight;
        _densest = std::max(_densest, weight);
    }

    Fog Get() const {
        Fog fog = _sum;
        fog.density = _densest;
        return fog;
    }

private:
    Fog _sum{0.0f, usualThinning, 100, Color::White(), 0.0f};
    float _total = 0.0f;
    float _densest = 0.0f;
};

// Density is given in hundredths, and halves or doubles by the falloff with each metre.
Fog GetOwnFog(const WeatherState& weather) {
    constexpr float alongTheView = 0.6f; // which leads through all heights up to there
    constexpr float ln2 = std::numbers::ln2_v<float>;
    const float low = 0.01f * weather.fogDensity, lower = 0.01f * weather.fogDensity2;
    const float falloff = low + lower > 0.0f
                              ? (low * weather.fogHeightFalloff + lower * weather.fogHeightFalloff2) / (low + lower)
                              : 0.0f;
    return {(low + lower) * ln2, std::max(alongTheView * falloff * ln2, usualThinning), weather.fogStartDistance,
            weather.fogColorTint, weather.fogColorBlend};
}

} // namespace

Fog Lerp(const Fog& a, const Fog& b, float share) {
    return {engine::Lerp(a.density, b.density, share), engine::Lerp(a.thinning, b.thinning, share),
            engine::Lerp(a.startDistance, b.startDistance, share), Lerp(a.tint, b.tint, share),
            engine::Lerp(a.colorBlend, b.colorBlend, share)};
}

Fog AtmosphericFogController::GetTarget(const WeatherState& weather, float hour) const {
    constexpr float dustiestClouds = 0.4f; // more of them, and the ground stays cool
    const float rain = Clamp01(weather.rain);
    const float isDry = 1.0f - SmoothStep(0, 1, 5.0f * weather.GetPrecipitation());
    const float isDusty = (1.0f - _residualRain) * isDry * (1.0f - Clamp01(weather.wetness));
    const float cover = 0.7f + 0.3f * Clamp01(weather.cloudCoverage);
    const float isRaining = SmoothStep(0, 1, 4.0f * rain);
    const float isHeavy = std::max(Clamp01((rain - 0.45f) / 0.55f), Clamp01(4.0f * weather.lightningProbability));
    Mixture air;
    air.Add(morningMist, cover * GetMorning(hour, morningHours) * isDry);
    air.Add(eveningHaze, cover * GetBump(hour, eveningHours) * isDry);
    air.Add(Lerp(lightRain, storm, isRaining * isHeavy), isRaining);
    air.Add(lightRain, weather.snow);
    air.Add(afterRain, isDry * _residualRain);
    air.Add(dust, isDusty * GetBump(hour, {9, 17}) * Clamp01((weather.windSpeed - dustWindThreshold) / 8.0f));
    air.Add(middayDust, isDusty * GetPlateau(hour, middayDustHours) *
                            (1.0f - Clamp01((weather.cloudCoverage - dustiestClouds) / 0.1f)));
    return Lerp(air.Get(), GetOwnFog(weather), weather.authoredFogWeight);
}

Fog AtmosphericFogController::Evaluate(const WeatherState& weather, float hour, float deltaTime) {
    constexpr float leastRain = 0.02f;
    _residualRain = weather.rain > leastRain
                        ? std::max(_residualRain, Clamp01(weather.rain))
                        : engine::MoveTowards(_residualRain, 0.0f, deltaTime / std::max(afterRainSeconds, 0.01f));
    const Fog target = GetTarget(weather, hour);
    const bool isGradual = _shown && transitionSeconds > 0.0f;
    _shown = isGradual ? Lerp(*_shown, target, 1.0f - std::exp(-deltaTime / transitionSeconds)) : target;
    return *_shown;
}

void AtmosphericFogController::Snap() {
    _residualRain = 0.0f;
    _shown.reset();
}

} // namespace sky
