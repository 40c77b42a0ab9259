#pragma once
// The geometric questions, for every kind of shape.

#include "engine/physics/SeparatingAxes.h"

namespace engine {

// Where a ray from outside meets the shape, before `reach`, a share of `way`.
bool HitWithRay(const Shape& shape, Vector3 origin, Vector3 way, float reach, SweepHit& hit);

// Where a convex shape that moves by `way` meets another.
SweepResult Sweep(const Shape& moving, Vector3 way, const Shape& target, SweepHit& hit);

// Two surfaces, as of meshes and tiles, never overlap.
bool DoOverlap(const Shape& a, const Shape& b);

// The shortest way out of b for a: its length, 0 when they are apart, and its direction.
float GetPenetration(const Shape& a, const Shape& b, Vector3& direction);

} // namespace engine
