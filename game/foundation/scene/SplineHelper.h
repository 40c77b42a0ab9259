#pragma once
// SplineHelper: a shaky line of points from one place to another, as a hand would draw it on a map.

#include "engine/maths/Vector.h"

#include <vector>

namespace foundation {

class SplineHelper {
public:
    // One point more than `numberOfPoints`, at even distances, each up to `maxOffset` metres to either side. Straight
    // up and down there is no side.
    static std::vector<engine::Vector3> GeneratePointsWithOffset(engine::Vector3 start, engine::Vector3 end,
                                                                 int numberOfPoints, float maxOffset);
};

} // namespace foundation
