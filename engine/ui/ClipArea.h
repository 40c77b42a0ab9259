#pragma once
// ClipArea: a part of a canvas with straight edges outside of which, or inside of which, nothing is drawn.

#include "engine/maths/Vector.h"

#include <array>
#include <span>

namespace engine {

struct ClipArea {
    // A place is inside when x * a + y * b + c is at least 0 for each of these.
    std::array<Vector3, 4> edges;
    int edgeCount = 0;
    bool isInverted = false;

    // From three or four corners of a convex shape, in either direction round.
    static ClipArea FromCorners(std::span<const Vector2> corners, bool isInverted = false);

    bool operator==(const ClipArea& other) const;
};

} // namespace engine
