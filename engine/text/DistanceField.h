#pragma once
// Distance fields: pictures that hold for every pixel how far it is from the edge of a shape, instead of its colour.
// Drawn larger, smaller or turned, the edge stays sharp.

#include "engine/maths/Vector.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace engine {

// One byte a pixel, row 0 on top. 128 is the edge, more is inside; 0 and 255 lie `spread` pixels away from it.
struct GrayPicture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels;
};

// From a picture with smooth edges, 255 inside the shape. The result is larger by `spread` pixels on each side.
GrayPicture MakeDistanceField(const GrayPicture& coverage, int spread);

// From a formula: the distance from the edge of a shape that lies within -0.5..0.5, below 0 inside; y goes up. The
// shape is `pixels` wide and high, the result `spread` pixels larger on each side.
using DistanceFormula = std::function<float(Vector2)>;
GrayPicture MakeDistanceField(const DistanceFormula& formula, int pixels, int spread);

} // namespace engine
