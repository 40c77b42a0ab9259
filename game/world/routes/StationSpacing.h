#pragma once
// StationSpacing: how far the fuel stations of a route lie apart while it is laid, so that one neither drives from yard
// to yard nor misses them.
//
//   if (spacing.DoesSuit(*tile, variant->rotation, entry)) {
//       spacing.Pass(*tile, variant->rotation, entry);
//   }
//
// For highways, which have one road. Sides are those of the tile as it lies, `rotation` is by how many degrees it was
// turned, and stations of both sides of the road count.

#include "game/world/tiles/TileDescription.h"

#include <utility>

namespace world {

class StationSpacing {
public:
    bool DoesSuit(const TileDescription& tile, int rotation, TerrainMergeDirection entry) const;
    void Pass(const TileDescription& tile, int rotation, TerrainMergeDirection entry);

private:
    // Metres from where the ride comes in to the first and the last of them; 0 without any.
    static std::pair<float, float> Find(const TileDescription& tile, int rotation, TerrainMergeDirection entry);

    float _sinceLast = 500.0f; // metres; towns count as one
};

} // namespace world
