#pragma once
// Beside: where a place lies, as seen from a line that a driver follows.

#include "engine/maths/Vector.h"

#include <span>

namespace ai_vehicles {

struct Beside {
    float ahead = 0.0f;        // metres along the line, from where it begins
    float aside = 0.0f;        // metres to its right
    engine::Vector3 line, way; // the nearest place on it, and where it leads from there

    // The line has at least two places. Heights don't count.
    static Beside Find(std::span<const engine::Vector3> line, engine::Vector3 place);
};

} // namespace ai_vehicles
