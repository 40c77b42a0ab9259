#include "game/world/content/RouteLandscapes.h"

#include "game/world/regions/RegionSO.h"
#include "game/world/tiles/TileCatalogue.h"

#include <optional>

namespace world {

using Tiles = std::vector<GOInputGeneratorInitalizationData>;

// Some tiles show one kind of land, whatever lies around them.
static std::optional<TerrainPresetType> GetOnlyLandscape(const GOInputGeneratorInitalizationData& place) {
    const TileDescription* tile = FindTileByID(place.terrainPrefabID);
    return tile && tile->landscapes.size() == 1 ? std::optional(tile->landscapes.front()) : std::nullopt;
}

std::vector<TerrainPresetType> FindLandscapes(const Tiles& tiles, RegionSO& regions, const ResourceTableInfo& tables,
                                              const EnvironmentPresetInfo& landscapes) {
    std::vector<TerrainPresetType> own;
    for (const GOInputGeneratorInitalizationData& tile : tiles) {
        own.push_back(tables.GetResourceTableSO(regions.GetAreas(tile.areaTypeData)).terrainPresetType);
    }
    const auto find = [&](std::size_t i) {
        if (const auto only = GetOnlyLandscape(tiles[i])) {
            return *only;
        }
        if (tiles[i].terrainType != TerrainType::Highway || i == 0 || i + 1 == tiles.size()) {
            return own[i];
        }
        return landscapes.GetInterpolatedTerrainPresetBaseSO(own[i + 1], own[i - 1]).terrainPresetType;
    };
    std::vector<TerrainPresetType> found;
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        found.push_back(find(i));
    }
    return found;
}

} // namespace world
