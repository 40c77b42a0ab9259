/*
 * Closes the side roads of a way with filler tiles and loads their scenes as the target comes
 * near. Initialize has to come first, as the way is asked which cells are taken.
 * InitializeDummyTerrain then adds fillers for one tile of the way, and EachFrame loads or unloads
 * them by their bounds.
 */
#include "game/older/roads/DummyTerrainLoader.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <cmath>

using engine::Ref;
using world::AdditiveSceneBounds;
using world::AssignedTerrainInfo;
using world::BoundsAndTerrainInfo;
using world::TerrainCell;
using world::TerrainMergeData;
using Directions = world::TerrainMergeDirectionsHelper;

namespace older {

COMPONENT_CODE(DummyTerrainLoader)

static TerrainCell GetCell(const AssignedTerrainInfo& tile) {
    // Rounds to the nearest cell, since positions may be slightly off: 1.98 tiles gives cell 2,
    // where cutting off would give 1.
    const engine::Vector3 place = tile.GetObject().GetPosition() / world::tileSize;
    return {static_cast<int>(std::lround(place.x)), static_cast<int>(std::lround(place.z))};
}

static bool IsTaken(const world::ITerrainLoader& loader, TerrainCell cell) {
    return std::ranges::any_of(loader.GetBoundsAndTerrainInfos(), [cell](const BoundsAndTerrainInfo& tile) {
        return GetCell(*tile.assignedTerrainInfo) == cell;
    });
}

void DummyTerrainLoader::Initialize(Ref<world::ITerrainLoader> way, Ref<world::CustomBounds> target) {
    _way = way;
    _target = target;
}

void DummyTerrainLoader::InitializeDummyTerrain(const AssignedTerrainInfo& tile) {
    for (const TerrainMergeData& road : tile.terrainMergeDatas) {
        // At its entry and exit the way itself goes on, so only the other roads need a filler.
        if (road.mergeDirection != tile.exitDirection && road.mergeDirection != tile.entryDirection) {
            AddFiller(tile, road);
        }
    }
}

void DummyTerrainLoader::AddFiller(const AssignedTerrainInfo& tile, const TerrainMergeData& road) {
    const TerrainCell cell = GetCell(tile) + Directions::GetDirectionVector2Int(road.mergeDirection);
    const auto next = std::ranges::find(dummyRoadDatas, road.connectingRoadType, &DummyRoadData::connectingRoadType);
    Ref<world::TerrainPrefab> prefab;
    // Fillers are checked as well as the way, since side roads of two tiles can lead to the same
    // cell. A road type without an entry, or an entry without a prefab, gets no filler.
    if (IsTaken(*_way, cell) || IsTaken(*this, cell) || next == dummyRoadDatas.end() ||
        !world::TerrainPrefabInfo::Load()->TryGetTerrainPrefab(next->terrainPrefabID, prefab)) {
        return;
    }
    // The direction serves as index into the prefab's data, one entry for each turn. The filler is
    // entered from the opposite side, and it keeps the terrainID of its neighbour, by which
    // TryGetModifierInputData later asks the way.
    const auto turns = static_cast<std::size_t>(road.mergeDirection);
    AddTile({.terrainPrefabData = prefab->InitializeTerrainPrefabData().at(turns),
             .position = cell,
             .terrainType = prefab->terrainType,
             .generatedTerrainID = engine::Format("{0} {1}", tile.generatedTerrainID, road.mergeDirection),
             .terrainID = tile.terrainID,
             .entryDirection = Directions::GetOppositeDirection(road.mergeDirection),
             .entyConnectingType = road.connectingRoadType,
             .areaTypeData = tile.GetComponent<world::AreaTypeItem>()->area});
}

std::shared_ptr<const world::GOModifierInputData> DummyTerrainLoader::TryGetModifierInputData(
    std::string_view generatedTerrainID) const {
    const auto filler = std::ranges::find_if(GetBoundsAndTerrainInfos(), [&](const BoundsAndTerrainInfo& each) {
        return each.assignedTerrainInfo->generatedTerrainID == generatedTerrainID;
    });
    // An unknown id gives null; a known filler borrows the data of the tile that it was added to.
    return filler == GetBoundsAndTerrainInfos().end()
               ? nullptr
               : _way->TryGetModifierInputData(filler->assignedTerrainInfo->terrainID);
}

// One comes at a time.
void DummyTerrainLoader::EachFrame() {
    if (!_target || !_canUpdate) {
        return;
    }
    for (const BoundsAndTerrainInfo& filler : GetBoundsAndTerrainInfos()) {
        AdditiveSceneBounds& box = *filler.additiveSceneBounds;
        if (!world::CustomBounds::CheckIntersection(*_target, box.GetBounds())) {
            box.UnloadSceneIfPossible();
            continue;
        }
        box.LoadSceneIfPossible();
        // While this one loads, the fillers after it wait for a later frame, for unloading too.
        // Those already loaded are passed over.
        if (box.GetState() == world::AdditiveLoadSceneState::Loading) {
            return;
        }
    }
}

} // namespace older
