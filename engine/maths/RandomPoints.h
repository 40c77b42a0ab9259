#pragma once
// Random points and directions, evenly spread.

#include "engine/core/Random.h"
#include "engine/maths/Vector.h"

namespace engine {

Vector2 InsideUnitCircle(Random& random = Random::Shared());
Vector3 InsideUnitSphere(Random& random = Random::Shared());
Vector3 OnUnitSphere(Random& random = Random::Shared());

} // namespace engine
