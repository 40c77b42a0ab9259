#pragma once
// How large a vehicle is: the box around its solid colliders; and to which vehicle a body belongs.

#include "engine/maths/Shapes.h"
#include "game/ai_vehicles/Ids.h"

namespace engine {
class Body;
}

namespace ai_vehicles {

// In the body's own space; empty at its middle when it has none.
engine::Bounds MeasureBody(const engine::Body& body);

// A trailer is part of the vehicle that tows it.
VehicleId FindVehicleId(const engine::Body& body);

} // namespace ai_vehicles
