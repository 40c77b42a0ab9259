/*
 * Turns sides into grid steps and world vectors, and vectors back into sides. All of it rests on
 * the four sides being numbered clockwise from Top, so that a turn is an addition modulo 4 and a
 * side can serve as an index.
 */
#include "game/world/routes/TerrainMergeDirectionsHelper.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/world/routes/TerrainPrefab.h"

#include <array>
#include <limits>

namespace world {

using engine::Vector3;

namespace {

constexpr std::array sides{TerrainMergeDirection::Top, TerrainMergeDirection::Right, TerrainMergeDirection::Bottom,
                           TerrainMergeDirection::Left};
// Indexed by the value of the side, so the order has to be that of `sides`: Top is one cell
// forward, Right one cell to the right.
constexpr std::array<TerrainCell, 4> steps{{{0, 1}, {1, 0}, {0, -1}, {-1, 0}}};

bool IsSide(TerrainMergeDirection direction) {
    return direction >= TerrainMergeDirection::Top && direction <= TerrainMergeDirection::Left;
}

} // namespace

// The grid's y becomes the world's z: cell (2, -1) lies at (2048, 0, -1024).
Vector3 TerrainCell::GetOrigin() const {
    constexpr auto size = static_cast<float>(TerrainPrefab::TERRAIN_SIZE);
    return {static_cast<float>(x) * size, 0.0f, static_cast<float>(y) * size};
}

std::string TerrainCell::ToString() const { return engine::Format("({0}, {1})", x, y); }

TerrainCell TerrainMergeDirectionsHelper::GetDirectionVector2Int(TerrainMergeDirection direction) {
    if (!IsSide(direction)) {
        engine::Log::Error(engine::Format("Direction Vector not defined for {0}", direction));
        return {};
    }
    return steps[static_cast<std::size_t>(direction)];
}

Vector3 TerrainMergeDirectionsHelper::GetDirectionVector(TerrainMergeDirection direction) {
    const TerrainCell step = GetDirectionVector2Int(direction);
    return {static_cast<float>(step.x), 0.0f, static_cast<float>(step.y)};
}

TerrainMergeDirection TerrainMergeDirectionsHelper::GetOppositeDirection(TerrainMergeDirection direction) {
    // Without this check None would be turned like a side and could come out as a real one.
    if (!IsSide(direction)) {
        engine::Log::Error(engine::Format("Opposite direction Vector not defined for {0}", direction));
        return TerrainMergeDirection::None;
    }
    return RotateTerrainMergeDirection(direction, 2);
}

TerrainMergeDirection TerrainMergeDirectionsHelper::GetDirectionFromVector(Vector3 vector) {
    if (vector == Vector3()) {
        return TerrainMergeDirection::None;
    }
    TerrainMergeDirection best = TerrainMergeDirection::None;
    float highest = std::numeric_limits<float>::lowest();
    for (const TerrainMergeDirection side : sides) {
        // The largest dot product wins: (3, 0, 2) gives 2 for Top and 3 for Right, so Right. Only
        // a strictly larger one replaces the best, so (1, 0, 1) stays with Top. Height plays no
        // part, as the side vectors have none.
        if (const float product = Dot(vector, GetDirectionVector(side)); product > highest) {
            highest = product;
            best = side;
        }
    }
    return best;
}

TerrainMergeDirection TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(TerrainMergeDirection direction,
                                                                                int rotationIndex) {
    // Left and one turn wrap round to Top. The remainder of a negative sum is negative in C++, so
    // a turn to the left has to be given as 3, not as -1.
    return static_cast<TerrainMergeDirection>((static_cast<int>(direction) + rotationIndex) % 4);
}

} // namespace world
