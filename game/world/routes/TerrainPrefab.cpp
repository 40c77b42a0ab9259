/*
 * Builds the tiles that routes are laid with from the descriptions in the tile catalogue. Register
 * puts a builder for each tile, and one for the list of them all, into Resources; Load then
 * fetches that list by its folder. Each tile knows at which sides its roads leave it, and is
 * handed out in four turned variants, from which TerrainGenData chooses. Register has to come
 * before the first Load.
 */
#include "game/world/routes/TerrainPrefab.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/maths/Quaternion.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/tiles/TileCatalogue.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Ref;
using Side = TerrainMergeDirection;

DATA_ASSET_CODE(TerrainPrefab)
DATA_ASSET_CODE(TerrainPrefabInfo)

static ConnectingRoadType FindRoadType(const std::vector<TerrainMergeData>& roads, TerrainMergeDirection direction) {
    // The first entry at that side decides. Tiles from the catalogue have two for each road end,
    // FourLane before ConnectingHighway, so FourLane is the answer for them; to ask for a certain
    // type, use ContainsEntryFor.
    const auto road = std::ranges::find(roads, direction, &TerrainMergeData::mergeDirection);
    return road == roads.end() ? ConnectingRoadType::None : road->connectingRoadType;
}

std::string TerrainMergeData::ToString() const {
    return engine::Format("Merge Direction : {0}\nConnecting Road Type : {1}\nConnection Position : {2}\n",
                          mergeDirection, connectingRoadType, connectionPosition);
}

// --- TerrainPrefabData ---

ConnectingRoadType TerrainPrefabData::GetConnectingRoadType(TerrainMergeDirection direction) const {
    return FindRoadType(terrainMergeDatas, direction);
}

bool TerrainPrefabData::ContainsEntryFor(TerrainMergeDirection direction, ConnectingRoadType connectingRoadType) const {
    if (direction == TerrainMergeDirection::None) {
        return false;
    }
    // `direction` is the way of travel, not a side of this tile: whoever drives towards Top comes
    // in at the Bottom side.
    const TerrainMergeDirection side = TerrainMergeDirectionsHelper::GetOppositeDirection(direction);
    return std::ranges::any_of(terrainMergeDatas, [&](const TerrainMergeData& road) {
        return road.mergeDirection == side && road.connectingRoadType == connectingRoadType;
    });
}

bool TerrainPrefabData::TryGetTerrainMergeData(TerrainMergeDirection direction, TerrainMergeData& data) const {
    const auto road = std::ranges::find(terrainMergeDatas, direction, &TerrainMergeData::mergeDirection);
    // Without a road there `data` is reset, so nothing of an earlier call is left in it.
    data = road == terrainMergeDatas.end() ? TerrainMergeData() : *road;
    return road != terrainMergeDatas.end();
}

std::string TerrainPrefabData::ToString() const {
    std::string text;
    for (const TerrainMergeData& road : terrainMergeDatas) {
        text += (text.empty() ? "" : "\n") + road.ToString();
    }
    return text;
}

// --- TerrainPrefab ---

TerrainPrefabVariants TerrainPrefab::InitializeTerrainPrefabData() const {
    TerrainPrefabVariants variants;
    for (int turns = 0; turns < 4; ++turns) {
        // Each variant gets its own copy of the roads, which the loop below turns; those of the
        // prefab stay as they were.
        auto variant = std::make_shared<TerrainPrefabData>(
            TerrainPrefabData{_terrainPrefabID, terrainType, 90 * turns, terrainMergeDatas, _hasRestStop});
        const engine::Quaternion rotation = engine::Quaternion::Euler(0, 90.0f * static_cast<float>(turns), 0);
        for (TerrainMergeData& road : variant->terrainMergeDatas) {
            // Side and position have to turn by the same amount, or a road would be found at one
            // side and lie at another. A road from Bottom to Top runs from Left to Right after one
            // turn and from Top to Bottom after two, so even a straight tile has four different
            // variants.
            road.mergeDirection = TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(road.mergeDirection, turns);
            road.connectionPosition = rotation * road.connectionPosition;
        }
        variants.push_back(std::move(variant));
    }
    return variants;
}

bool TerrainPrefab::ContainsEntryFor(TerrainMergeDirection direction) const {
    if (direction == TerrainMergeDirection::None) {
        return false;
    }
    const TerrainMergeDirection side = TerrainMergeDirectionsHelper::GetOppositeDirection(direction);
    // Looks at the tile as it was made, before any turn, and takes a road of whichever type.
    return std::ranges::find(terrainMergeDatas, side, &TerrainMergeData::mergeDirection) != terrainMergeDatas.end();
}

ConnectingRoadType TerrainPrefab::GetConnectingRoadType(TerrainMergeDirection direction) const {
    return FindRoadType(terrainMergeDatas, direction);
}

TerrainMergeDirection TerrainPrefab::GetRandomExitDirectionOtherThan(
    std::span<const TerrainMergeDirection> directions) const {
    std::vector<TerrainMergeDirection> others;
    for (const TerrainMergeData& road : terrainMergeDatas) {
        if (std::ranges::find(directions, road.mergeDirection) == directions.end()) {
            // A side is entered once for each of its roads. Tiles from the catalogue have two
            // entries for every end, so the ends keep equal chances. When all sides are ruled out,
            // the answer is None.
            others.push_back(road.mergeDirection);
        }
    }
    return others.empty() ? TerrainMergeDirection::None : foundation::ExtensionMethods::GetRandomElement(others);
}

// --- TerrainPrefabInfo ---

static const std::string catalogueFolder = "World/Tiles";

// Where a road that begins or ends here leaves the tile; None inside it.
static Side GetSide(engine::Vector2 end) {
    // An end counts as inside only when it is short of the edge in both axes; reaching it in one
    // is enough to leave the tile.
    if (std::abs(end.x) < tileReach && std::abs(end.y) < tileReach) {
        return Side::None;
    }
    return TerrainMergeDirectionsHelper::GetDirectionFromVector({end.x, 0.0f, end.y});
}

static std::unique_ptr<TerrainPrefab> MakeTerrainPrefab(const TileDescription& tile) {
    auto prefab = std::make_unique<TerrainPrefab>();
    // This text is the key under which RouteSaveData counts and stores the tile, and by which
    // TryGetTerrainPrefab finds it again.
    prefab->_terrainPrefabID = ZelIdShims::ToIdString(tile.id);
    prefab->terrainType = tile.type;
    prefab->_sceneIndex = GetTileSceneIndex(tile.name);
    prefab->_hasRestStop = tile.HasForecourt(ForecourtKind::RestStop);
    for (const TileRoad& road : tile.roads) {
        // Both ends of a road can be an exit. One that crosses the whole tile gives four entries,
        // two sides with two types each; one that stops inside gives two.
        for (const engine::Vector2 end : {road.course.front().place, road.course.back().place}) {
            const Side side = GetSide(end);
            if (side == Side::None) {
                continue;
            }
            // All roads meet in one cross-section, so towns and highways join at any end.
            for (const ConnectingRoadType type :
                 {ConnectingRoadType::FourLane, ConnectingRoadType::ConnectingHighway}) {
                prefab->terrainMergeDatas.push_back({side, type, {end.x, 0.0f, end.y}});
            }
        }
    }
    return prefab;
}

// Land without roads isn't part of any route.
void TerrainPrefabInfo::Register() {
    std::vector<std::string> paths;
    for (const TileDescription& tile : GetTileCatalogue()) {
        if (tile.id != TerrainPrefabID::None) {
            paths.push_back(catalogueFolder + "/" + ZelIdShims::ToIdString(tile.id));
            // The builder keeps a reference to the description, so the catalogue has to stay where
            // it is for as long as the builder may run.
            engine::Resources::Register(paths.back(), [&tile] { return MakeTerrainPrefab(tile); });
        }
    }
    // `paths` is copied, since the local list is gone by the time this can be called after
    // Register.
    engine::Resources::Register(catalogueFolder, [paths] {
        auto info = std::make_unique<TerrainPrefabInfo>();
        for (const std::string& path : paths) {
            info->_terrainPrefabs.push_back(engine::Resources::Load<TerrainPrefab>(path));
        }
        return info;
    });
}

Ref<TerrainPrefabInfo> TerrainPrefabInfo::Load() { return engine::Resources::Load<TerrainPrefabInfo>(catalogueFolder); }

bool TerrainPrefabInfo::TryGetTerrainPrefab(std::string_view terrainPrefabID, Ref<TerrainPrefab>& terrainPrefab) const {
    const auto found = std::ranges::find_if(
        _terrainPrefabs, [&](const Ref<TerrainPrefab>& each) { return each->_terrainPrefabID == terrainPrefabID; });
    if (found == _terrainPrefabs.end()) {
        // An unknown id is logged here, while the search by type below answers false in silence,
        // as an empty result may be expected there.
        engine::Log::Error("[TerrainPrefabInfo/TryGetTerrainPrefab]: No terrain prefab found for ID " +
                           std::string(terrainPrefabID));
        terrainPrefab = nullptr;
        return false;
    }
    terrainPrefab = *found;
    return true;
}

bool TerrainPrefabInfo::TryGetTerrainPrefab(TerrainType terrainType, std::vector<Ref<TerrainPrefab>>& prefabs) const {
    prefabs.clear();
    std::ranges::copy_if(_terrainPrefabs, std::back_inserter(prefabs),
                         [&](const Ref<TerrainPrefab>& each) { return each->terrainType == terrainType; });
    return !prefabs.empty();
}

// Four variants for each tile, in the order of the list: ten tiles give forty. They are made anew
// at each call, so it pays to keep the result while a route is laid.
TerrainPrefabVariants TerrainPrefabInfo::GetAllTerrainPrefabData() const {
    TerrainPrefabVariants all;
    for (const Ref<TerrainPrefab>& prefab : _terrainPrefabs) {
        const TerrainPrefabVariants variants = prefab->InitializeTerrainPrefabData();
        all.insert(all.end(), variants.begin(), variants.end());
    }
    return all;
}

} // namespace world
