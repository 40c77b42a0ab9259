#pragma once
// SpawnRing: the cells of 20 m around the player in which road users live: farther ahead than behind, and none appears
// in the innermost ones. It is round, as vehicles that are too far away stand still and would block the others.

#include "game/foundation/grid/GridMath.h"

#include <algorithm>
#include <cmath>

namespace traffic {

struct SpawnRing {
    static constexpr int cellSize = 20; // metres

    // Cells.
    int inner = 1;
    int outer = 4;
    int innerBehind = 1;
    int outerBehind = 2;
    int onRoad = 0; // as far ahead as the player sees along his own road

    foundation::GridCell center;
    engine::Vector2 heading; // of the player, or zero

    static foundation::GridCell FindCell(engine::Vector3 place) {
        return foundation::GridMath::WorldToGrid(place, cellSize);
    }

    bool IsBehind(foundation::GridCell cell) const {
        return Dot(heading, {static_cast<float>(cell.x - center.x), static_cast<float>(cell.y - center.y)}) < 0;
    }
    float GetDistance(foundation::GridCell cell) const {
        return std::hypot(static_cast<float>(cell.x - center.x), static_cast<float>(cell.y - center.y));
    }
    bool IsOnRoadAhead(foundation::GridCell cell) const {
        constexpr float halfWidth = 1.5f; // cells
        const engine::Vector2 way{static_cast<float>(cell.x - center.x), static_cast<float>(cell.y - center.y)};
        return Dot(heading, way) > 0 && std::abs(way.x * heading.y - way.y * heading.x) <= halfWidth;
    }
    bool Contains(foundation::GridCell cell) const {
        const int reach = IsBehind(cell) ? outerBehind : IsOnRoadAhead(cell) ? std::max(outer, onRoad) : outer;
        return GetDistance(cell) <= static_cast<float>(reach);
    }
    bool MaySpawnIn(foundation::GridCell cell) const {
        return Contains(cell) && GetDistance(cell) > static_cast<float>(IsBehind(cell) ? innerBehind : inner);
    }
};

} // namespace traffic
