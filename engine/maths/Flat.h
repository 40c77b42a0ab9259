#pragma once
// Two ways to look at the world as a map does, without its heights:
//
//   Flat(way)         still a way in the world: {way.x, 0, way.z}
//   FromAbove(place)  a point of the map: {place.x, place.z}

#include "engine/maths/Vector.h"

namespace engine {

constexpr Vector3 Flat(Vector3 way) { return {way.x, 0, way.z}; }
constexpr Vector2 FromAbove(Vector3 place) { return {place.x, place.z}; }

} // namespace engine
