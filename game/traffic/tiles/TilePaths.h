#pragma once
// TilePaths: makes the lanes and footpaths of a tile's plan into paths of the road graph. Every tile that is laid
// brings them, and takes them away when it goes.

#include "game/traffic/graph/LocalPathAsset.h"

namespace world {
struct TilePlan;
}

namespace traffic {

class TilePaths {
public:
    // From now on all templates of tiles get their paths.
    static void Register();

    static void FillRoads(const world::TilePlan& plan, LocalPathAsset& roads);
    static void FillFootpaths(const world::TilePlan& plan, LocalPathAsset& footpaths);
};

} // namespace traffic
