/*
 * Makes repeatable noise out of hashed lattice points, with no state, so the same place and seed
 * give the same value on any thread. Noise eases between neighbouring points and wraps the last
 * one to the first, which closes the ring of land; Ridge folds it into crests.
 */
#include "game/sky/land/LandNoise.h"

#include <cmath>
#include <cstdint>

namespace sky {

float LandNoise::Hash01(int x, int seed) {
    const std::uint32_t value =
        11895351u * static_cast<std::uint32_t>(x) + 4079145u * static_cast<std::uint32_t>(seed) + 14227903u;
    return static_cast<float>(value & 0xFFFFFFu) / 16777216.0f;
}

float LandNoise::Noise(float u, int cells, int seed) {
    const float v = static_cast<float>(cells) * u;
    const int i = engine::FloorToInt(v);
    const float a = Hash01(Wrap(i, cells), seed), b = Hash01(Wrap(i + 1, cells), seed);
    return engine::SmoothStep(a, b, v - static_cast<float>(i));
}

float LandNoise::Ridge(float u, int cells, int seed) {
    // Noise of 0.5 becomes a crest of 1; both 0 and 1 become valleys.
    const float height = 1.0f - std::fabs(2.0f * Noise(u, cells, seed) - 1.0f);
    return height * height;
}

float LandNoise::Noise2(float x, float y, int cell, int seed) {
    const int period = landWidth / cell;
    const float gx = x / static_cast<float>(cell), gy = y / static_cast<float>(cell);
    const int i = engine::FloorToInt(gx), j = engine::FloorToInt(gy);
    const auto row = [&](int dy) {
        // Rows differ by 131 in their seed, so a cell's upper row is the lower row of the next.
        // Only x wraps.
        return engine::SmoothStep(Hash01(Wrap(i, period), seed + 131 * (j + dy)),
                                  Hash01(Wrap(i + 1, period), seed + 131 * (j + dy)), gx - static_cast<float>(i));
    };
    return engine::SmoothStep(row(0), row(1), gy - static_cast<float>(j));
}

} // namespace sky
