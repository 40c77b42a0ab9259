#include "game/world/tiles/TileCatalogue.h"

#include "game/world/ids/ZelIdShims.h"
#include "game/world/tiles/catalogue/TileSets.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <string>

namespace world {

const std::vector<TileDescription>& GetTileCatalogue() {
    static const std::vector<TileDescription> catalogue = [] {
        std::vector<TileDescription> all;
        for (auto describe :
             {DescribeHighways, DescribeRestStops, DescribeTowns, DescribeMountainRoads, DescribeScenicRoads}) {
            std::ranges::move(describe(), std::back_inserter(all));
        }
        return all;
    }();
    return catalogue;
}

const TileDescription* FindTile(std::string_view name) {
    const std::vector<TileDescription>& tiles = GetTileCatalogue();
    const auto tile = std::find_if(tiles.begin(), tiles.end(), [&](const auto& each) { return each.name == name; });
    return tile == tiles.end() ? nullptr : &*tile;
}

const TileDescription* FindTileByID(std::string_view terrainPrefabID) {
    static const std::map<std::string, const TileDescription*, std::less<>> tiles = [] {
        std::map<std::string, const TileDescription*, std::less<>> made;
        for (const TileDescription& tile : GetTileCatalogue()) {
            if (tile.id != TerrainPrefabID::None) {
                made.emplace(ZelIdShims::ToIdString(tile.id), &tile);
            }
        }
        return made;
    }();
    const auto tile = tiles.find(terrainPrefabID);
    return tile == tiles.end() ? nullptr : tile->second;
}

static constexpr int firstScene = 20;

const TileDescription* FindTile(int sceneIndex) {
    const std::vector<TileDescription>& tiles = GetTileCatalogue();
    const auto index = static_cast<std::size_t>(sceneIndex - firstScene);
    return sceneIndex >= firstScene && index < tiles.size() ? &tiles[index] : nullptr;
}

int GetTileSceneIndex(std::string_view name) {
    const TileDescription* tile = FindTile(name);
    return tile ? firstScene + static_cast<int>(tile - GetTileCatalogue().data()) : -1;
}

} // namespace world
