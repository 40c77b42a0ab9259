#pragma once
// GetLodHeight: where a level of a LodGroup ends, given in metres for a view of 60 degrees.

#include "engine/maths/Maths.h"

#include <cmath>

namespace world {

// `size` is that of the group.
inline float GetLodHeight(float size, float distance) {
    static const float halfViewSlope = std::tan(30.0f * engine::degreesToRadians);
    return size * 0.5f / (distance * halfViewSlope);
}

} // namespace world
