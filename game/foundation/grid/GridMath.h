#pragma once
// GridMath: the square cells that the ground is divided into. A cell is centred on a multiple of its size: with 20 m,
// cell 0 reaches from -10 m to +10 m.

#include "engine/maths/Vector.h"

#include <compare>
#include <cstdint>

namespace foundation {

struct GridCell {
    int x = 0;
    int y = 0; // along the world's z

    auto operator<=>(const GridCell&) const = default;
};

class GridMath {
public:
    static GridCell WorldToGrid(engine::Vector3 worldPosition, int gridSize) {
        const auto size = static_cast<float>(gridSize); // metres
        return {engine::RoundToInt(worldPosition.x / size), engine::RoundToInt(worldPosition.z / size)};
    }

    // One number for a cell. Cells that lie a multiple of 65,536 apart share it.
    static std::int32_t CellKey(GridCell cell) {
        return static_cast<std::int32_t>((static_cast<std::uint32_t>(cell.x) << 16) | (cell.y & 0xFFFF));
    }
};

} // namespace foundation
