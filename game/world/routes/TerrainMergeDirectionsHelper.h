#pragma once
// TerrainMergeDirectionsHelper: what the four sides of a tile mean on the grid and in the world. Sides that aren't one
// of the four are logged and answered with nothing: (0, 0), no direction, None.

#include "engine/core/Fields.h"
#include "engine/maths/Vector.h"
#include "game/world/tiles/TerrainTypes.h"

#include <string>

namespace world {

// A square of the grid on which tiles are laid: x to the right, y forward, each 1024 m.
struct TerrainCell {
    int x = 0;
    int y = 0;
    RECORD(TerrainCell, x, y)

    bool operator==(const TerrainCell&) const = default;
    TerrainCell operator+(TerrainCell other) const { return {x + other.x, y + other.y}; }
    TerrainCell operator*(int count) const { return {x * count, y * count}; }

    engine::Vector3 GetOrigin() const; // the middle of the tile that lies there
    std::string ToString() const;      // "(3, -1)"
};

class TerrainMergeDirectionsHelper {
public:
    static TerrainCell GetDirectionVector2Int(TerrainMergeDirection direction);
    static engine::Vector3 GetDirectionVector(TerrainMergeDirection direction);
    static TerrainMergeDirection GetOppositeDirection(TerrainMergeDirection direction);
    // The side that a direction points to most; of two alike the first. None for no direction.
    static TerrainMergeDirection GetDirectionFromVector(engine::Vector3 vector);

    // By quarter turns to the right. Keep None away: it has no side to turn to.
    static TerrainMergeDirection RotateTerrainMergeDirection(TerrainMergeDirection direction, int rotationIndex);
};

} // namespace world
