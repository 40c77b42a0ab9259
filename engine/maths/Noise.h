#pragma once
// Smooth noise for landscapes and surfaces: 0..1, and the same everywhere for the same seed.

#include "engine/maths/Vector.h"

#include <cstdint>

namespace engine {

// 0..1 for a pair of whole numbers, without any likeness between neighbours.
float HashNoise(int x, int y, std::uint32_t seed = 0);

// Hills one unit apart. With a period it repeats after so many units, as the surface of a texture has to.
float SmoothNoise(Vector2 place, std::uint32_t seed = 0, int period = 0);

// Smooth noise with `octaves` layers, each twice as fine and half as strong as the one before.
float FractalNoise(Vector2 place, int octaves, std::uint32_t seed = 0, int period = 0);

} // namespace engine
