/*
 * Tests circles of ground against those already taken, and finds places beside a road.
 */
#include "game/street/StreetSite.h"

#include <algorithm>

namespace street {

using engine::Vector3;

bool StreetSite::IsFree(Vector3 center, float radius) const {
    return std::none_of(_taken.begin(), _taken.end(), [&](const Circle& circle) {
        const Vector3 offset = circle.center - center;
        const float reach = circle.radius + radius;
        // Squares are compared and height is left out, so circles that merely touch count as free.
        return offset.x * offset.x + offset.z * offset.z < reach * reach;
    });
}

RoadSide FindRoadSide(const world::Road& road, float distance, float side, float pavement) {
    const world::RoadPoint point = road.curve.At(distance);
    return {point.Beside(side * (road.GetEdge(distance, side) + pavement)), point.right * side, point.forward};
}

} // namespace street
