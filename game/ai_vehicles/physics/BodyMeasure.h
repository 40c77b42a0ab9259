#pragma once
// How large a vehicle is: the box around its solid colliders.

#include "engine/maths/Shapes.h"

namespace engine {
class Body;
}

namespace ai_vehicles {

// In the body's own space; empty at its middle when it has none.
engine::Bounds MeasureBody(const engine::Body& body);

} // namespace ai_vehicles
