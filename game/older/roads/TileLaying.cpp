/*
 * Chooses a tile, its turn and its exit for each place of a way and lines them up on a grid of
 * cells. Lay tries the saved tile of a place first and then a new one; LayPredefined takes the
 * tiles that an author named. All go through Begin, which joins a tile to the exit of the last
 * one, and Add, which settles the exit's kind of road for the next. A tile that is laid isn't
 * changed again, so the road ends at the first place where nothing fits. _tiles holds the way so
 * far and is handed out at the end.
 */
#include "game/older/roads/TileLaying.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StableHash.h"
#include "game/world/content/ResourceTables.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/map/NodeItem.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/routes/RouteSaveData.h"
#include "game/world/tiles/TileCatalogue.h"

#include <algorithm>

using engine::Format;
using engine::Log;
using engine::Ref;
using engine::Vector3;
using world::RouteSaveData;
using world::TerrainGenData;
using world::TerrainItem;
using world::TerrainPrefabData;
using world::TerrainPrefabVariants;
using Directions = world::TerrainMergeDirectionsHelper;

namespace older {

namespace {

template <class Condition>
TerrainPrefabVariants Keep(const TerrainPrefabVariants& variants, Condition condition) {
    TerrainPrefabVariants kept;
    std::ranges::copy_if(variants, std::back_inserter(kept), [&](const auto& each) { return condition(*each); });
    return kept;
}

// A stretch of road lies in the state of the town before it.
world::AreaTypeData FindArea(const TerrainItem& place, const std::vector<TerrainGenData>& before) {
    // A place with an area of its own keeps it. Otherwise the first state among the areas of the
    // tile before is taken, or an empty area if there is none.
    if (const Ref<world::AreaTypeItem> own = place.GetComponent<world::AreaTypeItem>()) {
        return own->area;
    }
    for (const world::AreaTypeData& area :
         world::RegionSO::Get().GetAreas(before.empty() ? world::AreaTypeData() : before.back().areaTypeData)) {
        if (area.areaType == world::AreaType::State) {
            return area;
        }
    }
    return {};
}

bool HasSavedTile(const std::string& terrainID) {
    const world::RouteSaveItemData* saved = RouteSaveData::Instance()->TryGetRouteSaveItem(terrainID);
    return saved && !saved->terrainPrefabID.empty();
}

} // namespace

TileLaying::TileLaying(const TerrainLoaderInput& input)
    : _input(input), _variants(world::TerrainPrefabInfo::Load()->GetAllTerrainPrefabData()) {}

// --- Along the map ---

TileLaying::Tiles TileLaying::Lay(const std::vector<Place>& places) {
    if (places.empty()) {
        return {};
    }
    _tiles.clear();
    // The seed comes from both ends of the way, so random choices are the same each time a way
    // between these two places is laid from the same choices.
    _random.Seed(engine::StableHash(places.front()->terrainID + places.back()->terrainID));
    const auto lay = [&] {
        for (std::size_t i = 0; i < places.size(); ++i) {
            const TerrainItem& place = *places[i];
            const Place next = i + 1 < places.size() ? places[i + 1] : nullptr;
            // The order matters: a new tile is chosen only where no saved one can be used.
            if (!TryLaySaved(place, next) && !TryLayNew(place, next)) {
                Log::Error("[TerrainLoader]: no tile fits at " + place.terrainID + ", so the road ends before it");
                return;
            }
        }
    };
    if (_input.useSaveData) {
        RouteSaveData::InOneWrite(lay);
    } else {
        lay();
    }
    // A member must be moved out explicitly to avoid a copy. What it holds afterwards isn't relied
    // on, as both ways of laying clear it first.
    return std::move(_tiles);
}

TerrainGenData TileLaying::Begin(const TerrainItem& place) const {
    TerrainGenData tile;
    tile.terrainID = tile.generatedTerrainID = place.terrainID; // a place has one tile
    tile.terrainType = place.terrainType;
    tile.areaTypeData = FindArea(place, _tiles);
    tile.loadTerrainInitially = _tiles.empty();
    // The first tile stays at the default cell and has no entry. Any other lies one cell beyond
    // the last exit: after a tile that is left on the right, it lies to the right and is entered
    // from the left, by the same kind of road.
    if (!_tiles.empty()) {
        const TerrainGenData& last = _tiles.back();
        tile.position = last.position + Directions::GetDirectionVector2Int(last.exitDirection);
        tile.entryDirection = Directions::GetOppositeDirection(last.exitDirection);
        tile.entyConnectingType = last.exitConnectingType;
    }
    return tile;
}

void TileLaying::Add(TerrainGenData tile, Variant variant) {
    // Read before the variant is moved away in the next line. Begin takes this value as the
    // entry's kind of road for the tile that follows.
    tile.exitConnectingType = variant->GetConnectingRoadType(tile.exitDirection);
    tile.terrainPrefabData = std::move(variant);
    _tiles.push_back(std::move(tile));
}

// The side that points to the next place comes first; those beyond which a tile lies already are left out.
std::vector<TileLaying::Side> TileLaying::GetExits(const TerrainGenData& tile, const TerrainItem& place,
                                                   const Place& next) const {
    // The last place still gets one candidate, so the callers' loops run once and lay a tile
    // without an exit.
    if (!next) {
        return {Side::None};
    }
    std::vector<Side> sides{Side::Top, Side::Right, Side::Bottom, Side::Left};
    std::erase_if(sides, [&](Side side) { return !IsFree(tile.position + Directions::GetDirectionVector2Int(side)); });
    const Vector3 way = next->GetObject().GetPosition() - place.GetObject().GetPosition();
    // The larger the dot product, the better a side points to the next place. If that lies 3 to
    // the right and 1 up, the order is Right (3), Top (1), Bottom (-1), Left (-3). Equal sides
    // keep the order of the list above.
    std::ranges::stable_sort(sides, std::ranges::greater(),
                             [way](Side side) { return Dot(way, Directions::GetDirectionVector(side)); });
    return sides;
}

bool TileLaying::IsFree(world::TerrainCell cell) const {
    return std::ranges::find(_tiles, cell, &TerrainGenData::position) == _tiles.end();
}

// What lies at the place since another way led over it, if this one can come and go there.
bool TileLaying::TryLaySaved(const TerrainItem& place, const Place& next) {
    if (!_input.useSaveData || !HasSavedTile(place.terrainID)) {
        return false;
    }
    const world::RouteSaveItemData* saved = RouteSaveData::Instance()->TryGetRouteSaveItem(place.terrainID);
    // Both id and rotation must match, since the same tile turned otherwise has its roads on other
    // sides.
    const TerrainPrefabVariants variant = Keep(_variants, [saved](const TerrainPrefabData& each) {
        return each.terrainPrefabID == saved->terrainPrefabID && each.rotation == saved->rotation;
    });
    if (variant.empty()) {
        Log::Warning("[TerrainLoader/GetTerrainPrefab]: No terrain prefab found for id " + saved->terrainPrefabID);
        return false;
    }
    TerrainGenData tile = Begin(place);
    std::vector<Side> exits = GetExits(tile, place, next);
    Side known = Side::None;
    if (next && saved->TryGetExitDirectionFor(next->terrainID, known)) {
        // Puts the exit that was used towards this next place in front and leaves the others in
        // their order. If a tile already lies beyond it, it is no longer among the exits, and
        // nothing moves.
        std::ranges::stable_partition(exits, [known](Side side) { return side == known; });
    }
    for (const Side exit : exits) {
        tile.exitDirection = exit;
        // The saved tile must have a road at the entry as well as at this exit, as the way may now
        // come from another side than when it was saved.
        if (!tile.GetFitting(variant).empty()) {
            Log::Info(Format("SaveData : lastExitDirection {0}", exit));
            Add(std::move(tile), variant.front());
            return true;
        }
    }
    return false;
}

bool TileLaying::TryLayNew(const TerrainItem& place, const Place& next) {
    const TerrainPrefabVariants asOnTheMap = GetFilteredTerrainPrefabs(place);
    TerrainGenData tile = Begin(place);
    for (const Side exit : GetExits(tile, place, next)) {
        tile.exitDirection = exit;
        TerrainPrefabVariants fitting = tile.GetFitting(asOnTheMap);
        // All tiles are tried for this exit before the next exit gets its turn. Going towards the
        // next place thus counts for more than a tile that matches the map.
        if (fitting.empty()) {
            fitting = tile.GetFitting(_variants);
        }
        if (fitting.empty()) {
            continue;
        }
        const Variant chosen = Choose(std::move(fitting), tile.areaTypeData);
        // A saved tile that didn't fit this way is kept: the one chosen instead is laid but not
        // written over it.
        if (_input.useSaveData && !HasSavedTile(place.terrainID)) {
            RouteSaveData::Instance()->SaveRoute(place.terrainID, chosen->terrainPrefabID, exit,
                                                 next ? next->terrainID : "", chosen->rotation);
        }
        Add(std::move(tile), chosen);
        return true;
    }
    return false;
}

// Those for this kind of land, if there are any; then those with the fewest roads.
TileLaying::Variant TileLaying::Choose(TerrainPrefabVariants fitting, const world::AreaTypeData& area) {
    const world::TerrainPresetType land =
        world::ResourceTableInfo::Get().GetResourceTableSO(world::RegionSO::Get().GetAreas(area)).terrainPresetType;
    TerrainPrefabVariants here = Keep(fitting, [land](const TerrainPrefabData& each) {
        const world::TileDescription* description = world::FindTileByID(each.terrainPrefabID);
        return description && description->FitsInto(land);
    });
    // A tile that doesn't suit the land is better than a gap in the road.
    if (here.empty()) {
        here = std::move(fitting);
    }
    const auto countRoads = [](const Variant& each) { return each->terrainMergeDatas.size(); };
    // Needs at least one tile, which TryLayNew makes sure of. With 2, 2, 3 and 4 roads the fewest
    // is 2, so two tiles stay and the random index is 0 or 1; without random choice it is the
    // first.
    const std::size_t fewest = countRoads(std::ranges::min(here, {}, countRoads));
    std::erase_if(here, [&](const Variant& each) { return countRoads(each) > fewest; });
    const int chosen = _input.randomizeTerrains ? _random.Range(0, static_cast<int>(here.size())) : 0;
    return here[static_cast<std::size_t>(chosen)];
}

TerrainPrefabVariants TileLaying::GetFilteredTerrainPrefabs(const TerrainItem& place) const {
    const TerrainPrefabVariants ofItsKind =
        Keep(_variants, [&](const TerrainPrefabData& each) { return each.terrainType == place.terrainType; });
    if (ofItsKind.empty()) {
        Log::Error("[TerrainLoader/GetFilteredTerrainPrefabs]: The terrainType is not present in the terrain prefabs "
                   "list!");
        return _variants;
    }
    const Ref<world::NodeItem> node = place.GetComponent<world::NodeItem>();
    // A place without a node counts as having no neighbours and returns below, so the node can be
    // used without a check after that.
    const std::size_t neighbours = node ? node->adjacentNodes.size() : 0;
    if (neighbours < 1 || neighbours > 4) {
        Log::Info("[TerrainLoader/GetFilteredTerrainPrefabs]: the number of adjacent nodes is not within range [1,4]");
        return ofItsKind;
    }
    return Keep(ofItsKind, [&](const TerrainPrefabData& each) {
        // Each road of the place on the map needs a road on the same side of the tile; further
        // roads of the tile do no harm. The result can be empty, and TryLayNew then turns to all
        // tiles.
        return std::ranges::all_of(node->adjacentNodes, [&](const world::NodeItemConnection& road) {
            const Side side = Directions::GetDirectionFromVector(road.roadItem->GetObject().GetPosition() -
                                                                 place.GetObject().GetPosition());
            return side == Side::None || each.GetConnectingRoadType(side) != world::ConnectingRoadType::None;
        });
    });
}

// --- As an author wants it ---

TileLaying::Tiles TileLaying::LayPredefined(const std::vector<std::pair<Place, FirstLevelRouteItem>>& items) {
    _tiles.clear();
    for (std::size_t i = 0; i < items.size(); ++i) {
        const auto& [place, item] = items[i];
        const world::TileDescription* description = world::FindTile(item.sceneIndex);
        // Stays empty if the place or the tile is unknown, so those cases end in the same error
        // below as a tile that doesn't fit.
        TerrainPrefabVariants fitting;
        TerrainGenData tile;
        if (place && description) {
            tile = Begin(*place);
            tile.hasRestStop = description->HasForecourt(world::ForecourtKind::RestStop);
            // The last tile gets no exit, whatever its item says.
            tile.exitDirection = i + 1 < items.size() ? item.exitDirection : Side::None;
            fitting = tile.GetFitting(Keep(_variants, [&](const TerrainPrefabData& each) {
                // Leaves the variants of the one tile that was named; GetFitting then picks those
                // whose roads meet the entry and the exit.
                return world::FindTileByID(each.terrainPrefabID) == description;
            }));
        }
        if (fitting.empty()) {
            Log::Error(Format("[TerrainLoader/PredefinedBounds]: the tile {0} doesn't fit at {1}, so the road ends "
                              "before it",
                              item.sceneIndex, item.terrainID));
            // The tiles laid before this one are still returned.
            break;
        }
        Add(std::move(tile), fitting.front());
    }
    return std::move(_tiles);
}

} // namespace older
