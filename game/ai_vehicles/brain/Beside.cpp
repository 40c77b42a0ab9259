/*
 * Finds the nearest place on a bent line by dropping a perpendicular onto each leg in turn and
 * comparing flat distances.
 */
#include "game/ai_vehicles/brain/Beside.h"

#include "engine/maths/Maths.h"
#include "game/ai_vehicles/brain/Directions.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Vector3;

Beside Beside::Find(std::span<const Vector3> line, Vector3 place) {
    Beside found;
    float nearest = engine::infinity, length = 0;
    for (std::size_t i = 0; i + 1 < line.size(); ++i) {
        const Vector3 leg = line[i + 1] - line[i], way = Flat(leg).Normalized();
        // Clamped to the leg: 12 m along a 10 m leg becomes 10, so a place beyond a corner is
        // measured from the corner.
        const float whole = Flat(leg).Length(), along = engine::Clamp(Dot(place - line[i], way), 0.0f, whole);
        const Vector3 there = line[i] + leg * (along / std::max(whole, 0.01f));
        const float away = Flat(place - there).SquareLength();
        if (away < nearest) {
            nearest = away;
            found = {length + along, Dot(place - there, RightOf(way)), there, way};
        }
        length += whole;
    }
    return found;
}

} // namespace ai_vehicles
