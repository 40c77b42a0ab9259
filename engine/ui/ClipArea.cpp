/*
 * Turns the corners of a convex shape into edge equations that are at least 0 inside, and compares
 * such areas.
 */
#include "engine/ui/ClipArea.h"

#include <algorithm>

namespace engine {

ClipArea ClipArea::FromCorners(std::span<const Vector2> corners, bool isInverted) {
    ClipArea area;
    area.isInverted = isInverted;
    area.edgeCount = static_cast<int>(std::min(corners.size(), area.edges.size()));
    float doubleSize = 0.0f;
    for (int i = 0; i < area.edgeCount; ++i) {
        const Vector2 a = corners[static_cast<std::size_t>(i)];
        const Vector2 b = corners[static_cast<std::size_t>((i + 1) % area.edgeCount)];
        doubleSize += a.x * b.y - b.x * a.y;
        // From (0, 0) to (2, 0) this gives (0, 2, 0), so 2y, which is positive to the left of the
        // edge.
        area.edges[static_cast<std::size_t>(i)] = {a.y - b.y, b.x - a.x, a.x * b.y - b.x * a.y};
    }
    // Clockwise corners have their inside on the right, so all signs are turned round.
    if (doubleSize < 0.0f) { // clockwise
        for (Vector3& edge : area.edges) {
            edge = -edge;
        }
    }
    return area;
}

bool ClipArea::operator==(const ClipArea& other) const {
    return isInverted == other.isInverted && edgeCount == other.edgeCount &&
           std::ranges::equal(edges, other.edges, [](Vector3 a, Vector3 b) { return AreSame(a, b); });
}

} // namespace engine
