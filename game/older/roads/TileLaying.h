#pragma once
// TileLaying: chooses the tiles of a way while it walks along the map, one for each place. A tile has roads to all
// neighbours that the map shows for its place; of those that fit, the ones with the fewest roads come first. Which one
// lies there is written into the route record, so that other ways over this place find it again.
//
//   const std::vector<world::TerrainGenData> tiles = TileLaying({}).Lay(places);
//
// Where nothing fits it says so in the log, and the road ends there.

#include "engine/core/Random.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/routes/TerrainGenData.h"

#include <utility>
#include <vector>

namespace older {

struct TerrainLoaderInput {
    bool useSaveData = true;           // reads and writes the route record
    bool randomizeTerrains = true;     // among equally good tiles; the same way always has the same ones
    bool useCurrentActiveBound = true; // only what lies next to the tile that the player is on is loaded
};

// A tile that an author has chosen.
struct FirstLevelRouteItem {
    world::TerrainID terrainID = world::TerrainID::None;
    int sceneIndex = -1;
    world::TerrainMergeDirection exitDirection = world::TerrainMergeDirection::None; // doesn't count for the last one
};

class TileLaying {
public:
    using Place = engine::Ref<world::TerrainItem>;
    using Tiles = std::vector<world::TerrainGenData>;

    explicit TileLaying(const TerrainLoaderInput& input);

    Tiles Lay(const std::vector<Place>& places);
    Tiles LayPredefined(const std::vector<std::pair<Place, FirstLevelRouteItem>>& items);

    // With a road on each side on which the map has a neighbour; all of the place's kind when the map says nothing.
    world::TerrainPrefabVariants GetFilteredTerrainPrefabs(const world::TerrainItem& place) const;

private:
    using Side = world::TerrainMergeDirection;
    using Variant = std::shared_ptr<const world::TerrainPrefabData>;

    // Those of the tile that comes next; it has no exit yet.
    world::TerrainGenData Begin(const world::TerrainItem& place) const;
    std::vector<Side> GetExits(const world::TerrainGenData& tile, const world::TerrainItem& place,
                               const Place& next) const;
    bool IsFree(world::TerrainCell cell) const;

    bool TryLaySaved(const world::TerrainItem& place, const Place& next);
    bool TryLayNew(const world::TerrainItem& place, const Place& next);
    Variant Choose(world::TerrainPrefabVariants fitting, const world::AreaTypeData& area);
    void Add(world::TerrainGenData tile, Variant variant);

    const TerrainLoaderInput _input;
    const world::TerrainPrefabVariants _variants; // of all tiles, in their order
    engine::Random _random;
    Tiles _tiles; // so far
};

} // namespace older
