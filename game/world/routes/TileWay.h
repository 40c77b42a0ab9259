#pragma once
// TileWay: how a bus gets through a tile of a route: from the road by which it comes to the one by which it leaves. A
// route begins and ends in a bay of a bus stand: there the side is None.

#include "game/world/tiles/TilePlan.h"

#include <memory>
#include <vector>

namespace world {

class AssignedTerrainInfo;

// Null for a tile that isn't in the catalogue.
std::shared_ptr<const TilePlan> FindPlan(const AssignedTerrainInfo& tile);

struct TileWay {
    std::vector<int> waypoints; // of the plan's lanes; none when there is no way
    float length = 0.0f;        // metres
    bool hasRestStop = false;
    float toRestStop = 0.0f; // metres of it up to the rest stop's box; to its middle on a tile without one
    float toFuelStation = engine::infinity; // metres up to the first one that the bus gets to; infinite without one

    // Sides are those of the tile as it lies, and `rotation` is by how many degrees it was turned.
    static TileWay Find(const TilePlan& plan, int rotation, TerrainMergeDirection entry, TerrainMergeDirection exit);
    // The tile needn't be loaded.
    static TileWay Find(const AssignedTerrainInfo& tile);
};

} // namespace world
