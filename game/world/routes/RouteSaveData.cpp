/*
 * Keeps flat lists whose entries refer to each other by string ids. A route holds only the ids of
 * its tiles; the tiles themselves lie in one list shared by all routes, so storing or removing a
 * route has to touch both lists together. Places of the map are kept apart from that and are
 * linked to their neighbours in both directions. Buildings hang on a tile of a route or on a
 * place, whichever has the id.
 */
#include "game/world/routes/RouteSaveData.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace world {

using engine::Log;

// Linear search for the first item whose `member` equals `id`. The pointer leads into the vector,
// so adding or erasing items can leave it dangling.
template <class Item, class Id>
static auto* FindBy(std::vector<Item>& items, Id Item::* member, std::string_view id) {
    const auto item = std::ranges::find(items, id, member);
    return item == items.end() ? nullptr : &*item;
}

template <class Item, class Id>
static const Item* FindBy(const std::vector<Item>& items, Id Item::* member, std::string_view id) {
    return FindBy(const_cast<std::vector<Item>&>(items), member, id);
}

// --- How often tiles were used ---

void RouteSaveData::TryCreateTerrainSelectionSaveData(const std::vector<engine::Ref<TerrainPrefab>>& terrainPrefabs) {
    for (const engine::Ref<TerrainPrefab>& prefab : terrainPrefabs) {
        // A tile that is known keeps its count, and an id listed twice gets one entry, since the
        // lookup already sees the first. New entries start at weight 0, which puts them ahead of
        // tiles that were used.
        if (!TryGetTerrainSelectionData(prefab->GetTerrainPrefabID())) {
            terrainSelectionDatas.push_back({prefab->GetTerrainPrefabID()});
        }
    }
    Save();
}

const TerrainSelectionData* RouteSaveData::TryGetTerrainSelectionData(std::string_view terrainPrefabID) const {
    return FindBy(terrainSelectionDatas, &TerrainSelectionData::terrainPrefabID, terrainPrefabID);
}

void RouteSaveData::UpdateTerrainSelectionDataWeight(std::string_view terrainPrefabID, int weight) {
    if (auto* entry = FindBy(terrainSelectionDatas, &TerrainSelectionData::terrainPrefabID, terrainPrefabID)) {
        entry->weight += weight;
    } else {
        Log::Error("[RouteSaveData/UpdateTerrainSelectionDataWeight]: No terrain selection data found for ID " +
                   std::string(terrainPrefabID));
    }
    if (_isKept) {
        Save();
    }
}

void RouteSaveData::CountNothing(const std::function<void()>& plan) {
    // A shared_ptr runs its deleter even for a null pointer, so the old counts come back when this
    // scope ends, also when `plan` throws. They are copied here, before `plan` can change them.
    const std::shared_ptr<void> goOnAsBefore(nullptr, [this, uses = terrainSelectionDatas](void*) {
        terrainSelectionDatas = uses;
        _isKept = true;
    });
    // Holds back only the save in UpdateTerrainSelectionDataWeight. The counts in memory still
    // rise, so that tiles take turns within the plan too.
    _isKept = false;
    plan();
}

// --- Routes ---

bool RouteSaveData::TryGetTerrainGenSaveData(std::string_view source, std::string_view destination, bool& isReversed,
                                             std::vector<TerrainPrefabSaveData>& terrains) const {
    terrains.clear();
    isReversed = false;
    for (const TerrainGenSaveData& route : terrainGenSaveData) {
        const bool isForward = route.source == source && route.destination == destination;
        isReversed = !isForward && route.source == destination && route.destination == source;
        if (isForward || isReversed) {
            // Walks the tiles in stored order, not in that of `route.terrains`. The two agree
            // because SaveRoute appends the tiles of a route in sequence.
            std::ranges::copy_if(terrainPrefabSaveData, std::back_inserter(terrains), [&](const auto& tile) {
                return std::ranges::find(route.terrains, tile.generatedTerrainID) != route.terrains.end();
            });
            return true;
        }
    }
    return false;
}

void RouteSaveData::SaveRoute(const std::string& source, const std::string& destination,
                              const std::vector<TerrainGenData>& route) {
    // Checked before ForgetRoute, so that a route that can't be stored leaves the earlier one in
    // place. The loop below relies on it too when it reads terrainPrefabData.
    if (!std::ranges::all_of(route, [](const TerrainGenData& tile) { return bool(tile.terrainPrefabData); })) {
        Log::Error("[RouteSaveData/SaveRoute]: a route with an unknown tile isn't stored: " + source + " to " +
                   destination);
        return;
    }
    // Has to come before the new tiles are added: RemoveRoute erases tiles by id, and a new route
    // between the same places may use the same ids again.
    ForgetRoute(source, destination);
    TerrainGenSaveData saved{source, destination};
    for (const TerrainGenData& tile : route) {
        saved.terrains.push_back(tile.generatedTerrainID);
        // mapHoldersDatas is left out, so each tile starts without buildings; those of the earlier
        // route went with its tiles.
        terrainPrefabSaveData.push_back({.generatedTerrainID = tile.generatedTerrainID,
                                         .rotation = tile.terrainPrefabData->rotation,
                                         .terrainPrefabID = tile.terrainPrefabData->terrainPrefabID,
                                         .terrainType = tile.terrainType,
                                         .areaTypeData = tile.areaTypeData,
                                         .entryDirection = tile.entryDirection,
                                         .exitDirection = tile.exitDirection,
                                         .positionX = tile.position.x,
                                         .positionY = tile.position.y,
                                         .terrainID = tile.terrainID});
    }
    terrainGenSaveData.push_back(std::move(saved));
    Save();
}

const TerrainPrefabSaveData* RouteSaveData::TryGetTerrainPrefabSaveData(std::string_view generatedTerrainID) const {
    return FindBy(terrainPrefabSaveData, &TerrainPrefabSaveData::generatedTerrainID, generatedTerrainID);
}

void RouteSaveData::ForgetRoute(std::string_view source, std::string_view destination) {
    RemoveRoute(source, destination);
    RemoveRoute(destination, source);
}

void RouteSaveData::RemoveRoute(std::string_view source, std::string_view destination) {
    std::erase_if(terrainGenSaveData, [&](const TerrainGenSaveData& route) {
        if (route.source != source || route.destination != destination) {
            return false;
        }
        // The tiles go while the route is still there to name them.
        std::erase_if(terrainPrefabSaveData, [&](const TerrainPrefabSaveData& tile) {
            return std::ranges::find(route.terrains, tile.generatedTerrainID) != route.terrains.end();
        });
        return true;
    });
}

// --- Places of the map ---

void RouteSaveItemData::TryAdd(const ExitTerrainData& exit) {
    if (exit.terrainID.empty()) {
        return;
    }
    if (!IsExitDirectionFree(exit.exitDirection)) {
        Log::Error("the exit direction is already present!");
        return;
    }
    exitTerrainDatas.push_back(exit);
}

bool RouteSaveItemData::IsExitDirectionFree(TerrainMergeDirection side) const {
    return side == TerrainMergeDirection::None ||
           std::ranges::find(exitTerrainDatas, side, &ExitTerrainData::exitDirection) == exitTerrainDatas.end();
}

bool RouteSaveItemData::TryGetExitDirectionFor(std::string_view otherTerrainID, TerrainMergeDirection& side) const {
    const ExitTerrainData* exit = FindBy(exitTerrainDatas, &ExitTerrainData::terrainID, otherTerrainID);
    side = exit ? exit->exitDirection : TerrainMergeDirection::None;
    return exit != nullptr;
}

const RouteSaveItemData* RouteSaveData::TryGetRouteSaveItem(std::string_view terrainID) const {
    return FindBy(routeSaveItemDatas, &RouteSaveItemData::terrainID, terrainID);
}

// Adds an entry without a tile for a place that isn't known yet. That can move the whole list, so
// a reference from an earlier call mustn't be used after the next one.
RouteSaveItemData& RouteSaveData::NeedRouteSaveItem(const std::string& terrainID) {
    RouteSaveItemData* item = FindBy(routeSaveItemDatas, &RouteSaveItemData::terrainID, terrainID);
    return item ? *item : routeSaveItemDatas.emplace_back(RouteSaveItemData{terrainID});
}

void RouteSaveData::SaveRoute(const std::string& currentTerrainID, const std::string& terrainPrefabID,
                              TerrainMergeDirection exitDirection, const std::string& exitTerrainID, int rotation) {
    RouteSaveItemData& current = NeedRouteSaveItem(currentTerrainID);
    if (current.terrainPrefabID.empty()) {
        current.terrainPrefabID = terrainPrefabID;
    }
    current.rotation = rotation;
    current.TryAdd({exitDirection, exitTerrainID});
    if (!exitTerrainID.empty()) {
        // Enters the way back too: when the current place is left through Top, the other one gets
        // an exit at Bottom. `current` may dangle from here on.
        NeedRouteSaveItem(exitTerrainID)
            .TryAdd({TerrainMergeDirectionsHelper::GetOppositeDirection(exitDirection), currentTerrainID});
    }
    Save();
}

void RouteSaveData::DeleteMapItem(std::string_view terrainID) {
    // Only the buildings go; the place keeps its tile, its rotation and its exits.
    if (auto* item = FindBy(routeSaveItemDatas, &RouteSaveItemData::terrainID, terrainID)) {
        item->mapHoldersDatas.clear();
    }
    Save();
}

// --- Buildings ---

const std::vector<MapHoldersData>* RouteSaveData::TryGetMapHolders(std::string_view tileID) const {
    if (const TerrainPrefabSaveData* tile = TryGetTerrainPrefabSaveData(tileID)) {
        return &tile->mapHoldersDatas;
    }
    const RouteSaveItemData* place = TryGetRouteSaveItem(tileID);
    return place ? &place->mapHoldersDatas : nullptr;
}

bool RouteSaveData::SaveMapHolders(std::string_view tileID, std::vector<MapHoldersData> buildings) {
    // The cast saves a second search for writing. It is allowed because this method isn't const
    // and the lists are its own.
    auto* known = const_cast<std::vector<MapHoldersData>*>(TryGetMapHolders(tileID));
    if (!known) {
        return false;
    }
    *known = std::move(buildings);
    return Save();
}

} // namespace world
