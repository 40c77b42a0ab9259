#pragma once
// Directions on the ground, as drivers think of them.

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

#include <cmath>

namespace ai_vehicles {

// The right-hand side of whoever looks along `direction`.
constexpr engine::Vector3 RightOf(engine::Vector3 direction) { return Cross(engine::Vector3::Up(), direction); }

// 1 to the right, -1 to the left.
constexpr float SignOf(traffic::LaneSide side) { return side == traffic::LaneSide::Right ? 1.0f : -1.0f; }

constexpr traffic::LaneSide Opposite(traffic::LaneSide side) {
    return side == traffic::LaneSide::Left    ? traffic::LaneSide::Right
           : side == traffic::LaneSide::Right ? traffic::LaneSide::Left
                                              : traffic::LaneSide::Unknown;
}

inline float DistXZ(engine::Vector3 a, engine::Vector3 b) { return Flat(a - b).Length(); }

// From a point to the stretch between two others.
inline float SegDistXZ(engine::Vector3 point, engine::Vector3 from, engine::Vector3 to) {
    const engine::Vector3 leg = Flat(to - from), way = Flat(point - from);
    const float length = leg.SquareLength();
    const float share = length > 1e-6f ? engine::Clamp01(Dot(way, leg) / length) : 0.0f;
    return (way - leg * share).Length();
}

// Where roads cross above each other, and in hairpins, what seems to be in the way may be far above or below it.
inline bool AreLevel(engine::Vector3 one, engine::Vector3 other) { return std::abs(one.y - other.y) < 3; }

} // namespace ai_vehicles
