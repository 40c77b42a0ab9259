#pragma once
// Noise of the horizon's land: the same seed gives the same land, to the last pixel.

#include "engine/maths/Maths.h"

namespace sky {

inline constexpr int landWidth = 4096; // pixels around the horizon
inline constexpr int landHeight = 128;

struct LandNoise {
    static float Hash01(int x, int seed);
    // Over u 0..1, which it goes round in so many cells.
    static float Noise(float u, int cells, int seed);
    static float Ridge(float u, int cells, int seed);
    // Over pixels, in cells of so many; it repeats around the horizon.
    static float Noise2(float x, float y, int cell, int seed);

    static float Smooth(float a, float b, float x) { return engine::SmoothStep(0, 1, (x - a) / (b - a)); }
    static int Wrap(int i, int count) { return (i % count + count) % count; }
};

} // namespace sky
