#include "game/foundation/scene/SplineHelper.h"

#include "engine/core/Random.h"

#include <algorithm>

namespace foundation {

using engine::Vector3;

std::vector<Vector3> SplineHelper::GeneratePointsWithOffset(Vector3 start, Vector3 end, int numberOfPoints,
                                                            float maxOffset) {
    const int steps = std::max(numberOfPoints, 1);
    const Vector3 side = Cross(end - start, Vector3::Up()).Normalized();
    std::vector<Vector3> points;
    for (int i = 0; i <= steps; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps);
        points.push_back(Lerp(start, end, share) + side * engine::Random::Shared().Range(-maxOffset, maxOffset));
    }
    return points;
}

} // namespace foundation
