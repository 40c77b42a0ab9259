#pragma once
// Exact tests of boxes by separating axes: two convex things are apart when there is a direction along which their
// shadows are; moving ones meet when the last such direction ends.

#include "engine/physics/Shape.h"

#include <array>

namespace engine {

// Where something that moves by `way` meets another.
struct SweepHit {
    float share = 0.0f; // of the way, 0..1
    Vector3 normal;     // out of what is hit, towards what moves
    Vector3 point;      // where they touch; not filled for rays
};

enum class SweepResult {
    Misses,
    Hits,
    OverlapsAtStart
};

using Triangle = std::array<Vector3, 3>; // clockwise from outside

SweepResult SweepBoxToBox(const Shape& box, Vector3 way, const Shape& target, SweepHit& hit);
SweepResult SweepBoxToTriangle(const Shape& box, Vector3 way, const Triangle& triangle, SweepHit& hit);

bool DoBoxesOverlap(const Shape& a, const Shape& b);
bool DoesBoxOverlapTriangle(const Shape& box, const Triangle& triangle);

// The shortest way out of b for a: its length, 0 when they are apart, and its direction.
float GetBoxPenetration(const Shape& a, const Shape& b, Vector3& direction);

// Where a ray from outside enters the box.
bool HitBoxWithRay(const Shape& box, Vector3 origin, Vector3 way, float reach, SweepHit& hit);

} // namespace engine
