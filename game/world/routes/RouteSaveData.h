#pragma once
// RouteSaveData: remembers which tiles a route between two cities had, so that the next ride there, or back, goes the
// same way, and how often each tile was used, so that all get their turn. Losing it costs the player nothing.
//
// Every operation that changes it saves it. Code that calls several wraps them in InOneWrite.

#include "game/foundation/saving/SaveRecord.h"
#include "game/world/routes/TerrainGenData.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace world {

struct TerrainSelectionData {
    std::string terrainPrefabID;
    int weight = 0; // tiles of all routes that were laid with it
    RECORD(TerrainSelectionData, terrainPrefabID, weight)
};

struct TerrainGenSaveData {
    std::string source; // places: names of TerrainIDs
    std::string destination;
    std::vector<std::string> terrains = {}; // generatedTerrainIDs, from the source on
    RECORD(TerrainGenSaveData, source, destination, terrains)
};

// Which building stands on which plot.
struct MapHoldersData {
    int resourceID = 0;
    int holderID = 0;
    RECORD(MapHoldersData, resourceID, holderID)
};

struct TerrainPrefabSaveData {
    std::string generatedTerrainID;
    int rotation = 0;
    std::string terrainPrefabID;
    TerrainType terrainType = TerrainType::None;
    AreaTypeData areaTypeData;
    TerrainMergeDirection entryDirection = TerrainMergeDirection::None;
    TerrainMergeDirection exitDirection = TerrainMergeDirection::None;
    std::vector<MapHoldersData> mapHoldersDatas = {};
    int positionX = 0;
    int positionY = 0;
    std::string terrainID;
    RECORD(TerrainPrefabSaveData, generatedTerrainID, rotation, terrainPrefabID, terrainType, areaTypeData,
           entryDirection, exitDirection, mapHoldersDatas, positionX, positionY, terrainID)
};

struct ExitTerrainData {
    TerrainMergeDirection exitDirection = TerrainMergeDirection::None;
    std::string terrainID; // the place that lies there
    RECORD(ExitTerrainData, exitDirection, terrainID)
};

// A place of the map with a tile of its own, as rides over the whole map have it.
struct RouteSaveItemData {
    std::string terrainID;
    std::string terrainPrefabID = {}; // empty until one was chosen
    int rotation = 0;
    std::vector<ExitTerrainData> exitTerrainDatas = {};
    std::vector<MapHoldersData> mapHoldersDatas = {};
    RECORD(RouteSaveItemData, terrainID, terrainPrefabID, rotation, exitTerrainDatas, mapHoldersDatas)

    // One exit a side; a second one is logged and left out.
    void TryAdd(const ExitTerrainData& exit);
    bool IsExitDirectionFree(TerrainMergeDirection side) const; // always, for None
    bool TryGetExitDirectionFor(std::string_view otherTerrainID, TerrainMergeDirection& side) const;
};

class RouteSaveData : public foundation::SaveRecord<RouteSaveData> {
public:
    static constexpr RecordFile file{Slot::RouteSaveData, 2024, "a fresh route save"};

    std::vector<TerrainSelectionData> terrainSelectionDatas;
    std::vector<RouteSaveItemData> routeSaveItemDatas;
    std::vector<TerrainGenSaveData> terrainGenSaveData;
    std::vector<TerrainPrefabSaveData> terrainPrefabSaveData;
    RECORD(RouteSaveData, terrainSelectionDatas, routeSaveItemDatas, terrainGenSaveData, terrainPrefabSaveData)

    // --- How often tiles were used ---

    void TryCreateTerrainSelectionSaveData(const std::vector<engine::Ref<TerrainPrefab>>& terrainPrefabs);
    const TerrainSelectionData* TryGetTerrainSelectionData(std::string_view terrainPrefabID) const;
    void UpdateTerrainSelectionDataWeight(std::string_view terrainPrefabID, int weight);
    // Nothing of what `plan` counts is kept: for a route that nobody rides yet.
    void CountNothing(const std::function<void()>& plan);

    // --- Routes ---

    // Tiles in the order in which they were laid: `isReversed` says that this was from destination to source.
    bool TryGetTerrainGenSaveData(std::string_view source, std::string_view destination, bool& isReversed,
                                  std::vector<TerrainPrefabSaveData>& terrains) const;
    // In place of an earlier route between the two. One with a tile that isn't known is logged and not stored.
    void SaveRoute(const std::string& source, const std::string& destination, const std::vector<TerrainGenData>& route);
    void ForgetRoute(std::string_view source, std::string_view destination); // also the way back

    // Null when no route has it.
    const TerrainPrefabSaveData* TryGetTerrainPrefabSaveData(std::string_view generatedTerrainID) const;

    // --- Places of the map ---

    // The road from a place leaves it through `exitDirection` and leads to another one, or ends there when that is
    // empty. Which tile lies there is said when that place is the current one.
    void SaveRoute(const std::string& currentTerrainID, const std::string& terrainPrefabID,
                   TerrainMergeDirection exitDirection, const std::string& exitTerrainID, int rotation);
    const RouteSaveItemData* TryGetRouteSaveItem(std::string_view terrainID) const;
    void DeleteMapItem(std::string_view terrainID); // forgets which buildings stand there

    // --- Buildings ---

    // On the plots of a tile of a route, or else of a place of the map; null for a tile that no way has.
    const std::vector<MapHoldersData>* TryGetMapHolders(std::string_view tileID) const;
    // False for such a tile: then nothing is kept.
    bool SaveMapHolders(std::string_view tileID, std::vector<MapHoldersData> buildings);

private:
    bool _isKept = true; // what is counted

    RouteSaveItemData& NeedRouteSaveItem(const std::string& terrainID);
    void RemoveRoute(std::string_view source, std::string_view destination);
};

} // namespace world
