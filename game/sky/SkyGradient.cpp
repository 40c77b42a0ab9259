#include "game/sky/SkyGradient.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace sky {

using engine::Color;
using engine::Vector3;

namespace {

// How much zenith, middle and horizon count at a height: x, y and z.
Vector3 GetShares(float height) {
    const float thin = std::exp(-2.7f * height), low = thin * thin * thin * thin;
    return {1.0f - thin, thin - low, low};
}

constexpr int bandCount = 6;
using Shares = std::array<Vector3, bandCount>;

struct Side {
    Color zenith, middle, horizon;
};

// Least squares: the inverse of the shares' products with each other, times what all bands have of each.
Side Fit(const Shares& shares, const SkyProfile& profile, SkyLutRow firstBand, float key) {
    Vector3 ofZenith, ofMiddle, ofHorizon; // rows of the products
    std::array<Color, 3> sums{Color::Clear(), Color::Clear(), Color::Clear()};
    for (int i = 0; i < bandCount; ++i) {
        const Vector3 share = shares[static_cast<std::size_t>(i)];
        const auto row = static_cast<SkyLutRow>(static_cast<int>(firstBand) + i);
        const Color light = profile.EvaluateLutRow(row, key).ToLinear();
        ofZenith += share * share.x;
        ofMiddle += share * share.y;
        ofHorizon += share * share.z;
        sums = {sums[0] + light * share.x, sums[1] + light * share.y, sums[2] + light * share.z};
    }
    const float scale = 1.0f / std::max(Dot(ofZenith, Cross(ofMiddle, ofHorizon)), 1e-9f);
    const auto solve = [&](Vector3 a, Vector3 b) {
        const Vector3 row = Cross(a, b) * scale;
        const Color light = sums[0] * row.x + sums[1] * row.y + sums[2] * row.z;
        return Color{std::max(light.r, 0.0f), std::max(light.g, 0.0f), std::max(light.b, 0.0f), 1.0f}.ToSrgb();
    };
    return {solve(ofMiddle, ofHorizon), solve(ofHorizon, ofZenith), solve(ofZenith, ofMiddle)};
}

} // namespace

SkyGradient SkyGradient::For(const SkyProfile& profile, float key) {
    const std::vector<float>& heights = profile.distributions;
    const Shares shares{GetShares(0),          GetShares(heights[0]), GetShares(heights[1]),
                        GetShares(heights[2]), GetShares(heights[3]), GetShares(1)};
    const Side front = Fit(shares, profile, SkyLutRow::Front0, key), back = Fit(shares, profile, SkyLutRow::Back0, key);
    return {Lerp(front.zenith, back.zenith, 0.5f), Lerp(front.middle, back.middle, 0.5f), back.horizon, front.horizon};
}

} // namespace sky
