/*
 * Turns a level's list of tiles into a route on a grid of cells, and looks up levels and their
 * tiles. Once a level is loaded, WhenLoaded has CurateTerrain call TryAddTile for one tile after
 * another; a tile takes its cell from the one before and its open sides from its neighbours. The
 * first tile that fails ends the route, which is stored all the same. TryGetRouteLoadTypeData
 * later tells a whole route from a broken one by its length.
 */
#include "game/world/routes/CuratedTerrainGeneration.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/ids/ZelIdShims.h"

#include <algorithm>

namespace world {

using engine::Format;
using engine::Log;
using engine::Ref;
using Side = TerrainMergeDirection;
using Helper = TerrainMergeDirectionsHelper;

DATA_ASSET_CODE(CuratedTerrainGenerationSO)
DATA_ASSET_CODE(CuratedTerrainGenerationInfo)

// --- Levels ---

void CuratedTerrainGenerationSO::WhenLoaded() {
    // The generator holds just a reference to the prefab info. Both are temporaries that last
    // until this statement ends, so whoever splits it must keep the Ref in a variable.
    CuratedTerrainGeneration(*TerrainPrefabInfo::Load()).CurateTerrain(*this);
}

bool CuratedTerrainGenerationSO::TryGetRouteLoadTypeData(RouteLoadTypeData& data) const {
    // Filled in even when the answer is false, so callers have to go by the result.
    data = routeLoadTypeData;
    // A route that broke off is shorter than the list: if the third of five tiles fails, it has
    // two, and the level can't be ridden. An empty list gives false as well.
    return data.terrainGenData && !data.terrainGenData->empty() &&
           data.terrainGenData->size() == curatedTerrainGenerationDatas.size();
}

// The pointer leads into the level's current route, so it mustn't be kept beyond the next
// CurateTerrain unless the route itself is held, too.
const TerrainGenData* CuratedTerrainGenerationSO::TryGetTerrainGenData(std::string_view generatedTerrainID) const {
    if (!routeLoadTypeData.terrainGenData) {
        return nullptr;
    }
    const auto& route = *routeLoadTypeData.terrainGenData;
    const auto tile = std::ranges::find(route, generatedTerrainID, &TerrainGenData::generatedTerrainID);
    return tile == route.end() ? nullptr : &*tile;
}

Ref<CuratedTerrainGenerationInfo> CuratedTerrainGenerationInfo::Load() {
    return engine::Resources::Load<CuratedTerrainGenerationInfo>("World/CuratedRoutes");
}

bool CuratedTerrainGenerationInfo::TryGetCuratedTerrainGenerationSOByIndexData(
    int indexData, Ref<CuratedTerrainGenerationSO>& level) const {
    const auto found =
        std::ranges::find_if(curatedTerrainGenerationSOs, [&](const Ref<CuratedTerrainGenerationSO>& each) {
            // Entries may be null, so they are checked before their index is read.
            return each && each->indexData == indexData;
        });
    if (found != curatedTerrainGenerationSOs.end()) {
        level = *found;
        return true;
    }
    level = nullptr;
    foundation::GameDebug::LogWarning(
        Format("[CuratedTerrainGenerationInfo] No curated level with indexData={0} among the {1} wired levels. The "
               "card will fall back to a generated route. Check that the SO is in curatedTerrainGenerationSOs and its "
               "indexData is unique.",
               indexData, curatedTerrainGenerationSOs.size()),
        this);
    return false;
}

// --- Their routes ---

void CuratedTerrainGeneration::CurateTerrain(CuratedTerrainGenerationSO& level) const {
    // A new vector each time: whoever still shares the earlier route keeps it unchanged.
    auto route = std::make_shared<Route>();
    for (std::size_t i = 0; i < level.curatedTerrainGenerationDatas.size(); ++i) {
        if (!TryAddTile(level, i, *route)) {
            // The next tile would take its position from the last one in the route, so none can
            // follow a gap.
            break;
        }
    }
    level.routeLoadTypeData = {RouteLoadType::UseCustomTerrainGenRouteFromGameData, false, std::move(route)};
}

bool CuratedTerrainGeneration::IsColliding(TerrainCell position, const Route& route) {
    return std::ranges::find(route, position, &TerrainGenData::position) != route.end();
}

// Expects route to hold exactly the tiles before index. It is added to only at the very end, so a
// failure leaves it as it was.
bool CuratedTerrainGeneration::TryAddTile(const CuratedTerrainGenerationSO& level, std::size_t index,
                                          Route& route) const {
    const std::vector<CuratedTerrainGenerationData>& tiles = level.curatedTerrainGenerationDatas;
    const CuratedTerrainGenerationData& wanted = tiles[index];
    const bool isFirst = index == 0;
    const bool isLast = index + 1 == tiles.size();

    TerrainGenData tile;
    tile.terrainID = ZelIdShims::ToIdString(wanted.terrainID);
    // The index tells apart tiles of a route that have the same terrain. Two levels with the same
    // first and last terrain give the same IDs.
    tile.generatedTerrainID =
        Format("{0},{1},{2}", tiles.front().terrainID, tiles.back().terrainID, static_cast<int>(index));
    tile.areaTypeData = wanted.areaTypeData;
    tile.loadTerrainInitially = isFirst;
    // The way out is the side on which the next tile lies; the last tile has none.
    tile.exitDirection = isLast ? Side::None : tiles[index + 1].direction;
    if (!isFirst) {
        // A tile that lies to the east of the one before is entered from its west side.
        tile.entryDirection = Helper::GetOppositeDirection(wanted.direction);
        tile.position = route.back().position + Helper::GetDirectionVector2Int(wanted.direction);
        if (IsColliding(tile.position, route)) {
            Log::Error("Terrain Is Overlapping, check the direction for terrain : " + tile.terrainID);
            return false;
        }
    }

    Ref<TerrainPrefab> prefab;
    if (_terrainPrefabInfo.TryGetTerrainPrefab(engine::ToText(wanted.terrainPrefabID), prefab)) {
        // None asks for no road, which lets the last tile pass without a way out.
        const auto leadsTo = [](const TerrainPrefabData& variant, Side side) {
            return side == Side::None ||
                   TerrainGenData::HasMergeData(variant.terrainMergeDatas, side, ConnectingRoadType::None);
        };
        // The first variant with roads on both sides wins, so their order decides where several
        // would fit.
        for (const auto& variant : prefab->InitializeTerrainPrefabData()) {
            if (leadsTo(*variant, tile.entryDirection) && leadsTo(*variant, tile.exitDirection)) {
                tile.terrainPrefabData = variant;
                break;
            }
        }
    }
    // Also reached when the prefab is unknown. The first tile has to repeat the second one's
    // direction, unless it is the only one, as there is no second to compare with.
    if (!tile.terrainPrefabData || (isFirst && !isLast && wanted.direction != tile.exitDirection)) {
        Log::Error(
            Format("Can't currate the terrain for : {0}  Prefab Id : {1}", wanted.direction, wanted.terrainPrefabID));
        return false;
    }
    // The prefab can't be null here, since terrainPrefabData is only set once it was found. Tiles
    // between the two ends count as Highway whatever their prefab says.
    tile.terrainType = isFirst || isLast ? prefab->terrainType : TerrainType::Highway;
    // Takes both the level's wish and a variant that has a rest stop; the first tile never counts
    // as one.
    tile.hasRestStop = !isFirst && level.needToVisitRestStop && tile.terrainPrefabData->hasRestStop;
    route.push_back(std::move(tile));
    return true;
}

} // namespace world
