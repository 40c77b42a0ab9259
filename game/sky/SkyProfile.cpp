#include "game/sky/SkyProfile.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace sky {

using engine::Clamp01;
using engine::Color;
using engine::Curve;
using engine::Gradient;

DATA_ASSET_CODE(SkyProfile)

float SkyProfile::ElevationKey(float height) {
    return Clamp01(1.0f - std::acos(engine::Clamp(height, -1.0f, 1.0f)) / 3.0f);
}

float SkyProfile::KeyFor(engine::Vector3 direction, float solarTime) const {
    return keyMode == SkyKeyMode::SunElevation ? ElevationKey(direction.y) : Clamp01(solarTime);
}

float SkyProfile::Read(const Curve& curve, float key) { return std::max(curve.Evaluate(Clamp01(key)), 0.0f); }

Color SkyProfile::Read(const Gradient& gradient, const Gradient& otherwise, float key) {
    return (HasKeys(gradient) ? gradient : otherwise).Evaluate(Clamp01(key));
}

bool SkyProfile::HasKeys(const Gradient& gradient) {
    const auto isWhite = [](const engine::GradientKey& key) { return key.color == Color::White(); };
    return !gradient.keys.empty() && !(gradient.keys.size() == 2 && std::ranges::all_of(gradient.keys, isWhite));
}

Color SkyProfile::Band(const Bands& bands, int index, float key) {
    const bool exists = index >= 0 && index < static_cast<int>(bands.size());
    return exists ? bands[static_cast<std::size_t>(index)].Evaluate(Clamp01(key)).WithAlpha(1.0f) : Color::Black();
}

Color SkyProfile::Avg(int index, float key) const {
    return Lerp(Band(frontBands, index, key), Band(backBands, index, key), 0.5f);
}

float SkyProfile::EvaluateMie(float key) const { return std::max(mieIntensity, 0.0f) * Read(mieIntensityCurve, key); }

float SkyProfile::EvaluateExposure(float key) const {
    return Read(exposure, key) * std::max(skyIntensity, 0.0f) * Read(skyIntensityCurve, key);
}

Color SkyProfile::EvaluateCloudAmbientColor(float key) const {
    const Color color =
        HasKeys(cloudAmbientColor) ? cloudAmbientColor.Evaluate(Clamp01(key)) : GetAmbient(SkyLutRow::AmbientSky, key);
    return color * std::max(cloudAmbientIntensity, 0.0f);
}

Color SkyProfile::GetFogColor(float key) const {
    if (!fogColorFromSky) {
        return fogColor.Evaluate(key) * (fogColorTimesKey ? key : 1.0f);
    }
    const Color horizon = Avg(1, key);
    const float grey = 0.299f * horizon.r + 0.587f * horizon.g + 0.114f * horizon.b;
    return (Lerp(horizon, {grey, grey, grey, 1.0f}, 0.7f) * 1.15f).WithAlpha(1.0f);
}

Color SkyProfile::GetAmbient(SkyLutRow row, float key) const {
    const float strength = Read(ambientIntensity, key);
    const bool isSky = row == SkyLutRow::AmbientSky, isEquator = row == SkyLutRow::AmbientEquator;
    if (!ambientFromSky) {
        return (isSky ? ambientSky : isEquator ? ambientEquator : ambientGround).Evaluate(key) * strength;
    }
    return (isSky       ? Avg(5, key) * 0.9f
            : isEquator ? Avg(2, key) * 0.8f
                        : Avg(0, key) * 0.45f + Avg(1, key) * 0.25f) *
           strength;
}

Color SkyProfile::EvaluateLutRow(SkyLutRow row, float key) const {
    const float u = Clamp01(key);
    const int index = static_cast<int>(row);
    if (row >= SkyLutRow::Front0 && row <= SkyLutRow::Back5) {
        const bool isFront = row <= SkyLutRow::Front5;
        return Band(isFront ? frontBands : backBands,
                    index - static_cast<int>(isFront ? SkyLutRow::Front0 : SkyLutRow::Back0), u);
    }
    switch (row) {
    case SkyLutRow::Horizon:
        return Band(frontBands, 1, u);
    case SkyLutRow::Zenith:
        return Band(frontBands, 5, u);
    case SkyLutRow::SunHalo:
        return (Band(frontBands, 1, u) * (horizonHaze * 0.5f + 0.5f)).WithAlpha(1.0f);
    case SkyLutRow::FogColor:
        return GetFogColor(u);
    case SkyLutRow::AmbientSky:
    case SkyLutRow::AmbientEquator:
    case SkyLutRow::AmbientGround:
        return GetAmbient(row, u);
    case SkyLutRow::Exposure:
        return (Color::White() * EvaluateExposure(u)).WithAlpha(1.0f);
    case SkyLutRow::SunLightColor:
        return EvaluateSunColor(u);
    case SkyLutRow::MoonLightColor:
        return EvaluateMoonColor(u);
    case SkyLutRow::SunDiscColor:
        return EvaluateSunDiscColor(u);
    case SkyLutRow::MoonDiscColor:
        return EvaluateMoonDiscColor(u);
    default:
        return Color::Black();
    }
}

// A world that is black or white at some hour is worse than a plain sky.
static void RefuseBlackAndWhite(const SkyProfile& profile) {
    const auto isEmpty = [](const Gradient& band) { return band.keys.empty(); };
    if (std::ranges::any_of(profile.frontBands, isEmpty) || std::ranges::any_of(profile.backBands, isEmpty)) {
        throw std::invalid_argument("frontBands, backBands: a band without colours is white");
    }
    const auto need = [](const char* field, float value, float least, float most) {
        if (!(value >= least && value <= most)) {
            throw std::invalid_argument(std::string(field) + ": so the world is black or white at some hour");
        }
    };
    constexpr int steps = 64;
    for (int i = 0; i <= steps; ++i) {
        const float key = static_cast<float>(i) / steps;
        need("exposure", profile.EvaluateExposure(key), 0.05f, 10.0f);
        need("ambientSky", profile.EvaluateLutRow(SkyLutRow::AmbientSky, key).g, 0.05f, 5.0f);
        need("sunLightIntensity", profile.EvaluateSunLightIntensity(key), 0.0f, 50.0f);
    }
}

void SkyProfile::Validate() {
    frontBands.resize(BandCount);
    backBands.resize(BandCount);
    if (distributions.size() != 4) {
        distributions = {0.015f, 0.129f, 0.358f, 0.779f};
    }
    for (std::size_t i = 1; i < distributions.size(); ++i) {
        distributions[i] = std::max(distributions[i], distributions[i - 1] + 0.001f);
    }
    skyIntensity = std::max(skyIntensity, 0.0f);
    mieIntensity = std::max(mieIntensity, 0.0f);
    RefuseBlackAndWhite(*this);
}

} // namespace sky
