#pragma once
// Flat: a way or a direction as a map shows it, without what it rises.

#include "engine/maths/Vector.h"

namespace engine {

constexpr Vector3 Flat(Vector3 way) { return {way.x, 0, way.z}; }

} // namespace engine
