#pragma once
// TerrainGenData: one tile of a route: which tile lies in which cell, how the route runs through it, and for which
// place of the map it stands.

#include "game/world/regions/AreaTypeData.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/routes/TerrainPrefab.h"

#include <memory>
#include <span>
#include <string>

namespace world {

struct TerrainGenData {
    std::shared_ptr<const TerrainPrefabData> terrainPrefabData; // none until it was chosen
    TerrainCell position;
    TerrainType terrainType = TerrainType::None;
    std::string generatedTerrainID; // the tile's own, within its route: "Chennai,Vellore,2"
    std::string terrainID;          // the place's: the name of a TerrainID
    TerrainMergeDirection exitDirection = TerrainMergeDirection::None;  // None on the last tile
    TerrainMergeDirection entryDirection = TerrainMergeDirection::None; // None on the first one
    ConnectingRoadType exitConnectingType = ConnectingRoadType::None;   // None is any
    ConnectingRoadType entyConnectingType = ConnectingRoadType::None;
    AreaTypeData areaTypeData;
    bool loadTerrainInitially = false;
    bool hasRestStop = false;
    RECORD(TerrainGenData, terrainPrefabData, position, terrainType, generatedTerrainID, terrainID, exitDirection,
           entryDirection, exitConnectingType, entyConnectingType, areaTypeData, loadTerrainInitially, hasRestStop)

    // Chooses among the tiles that fit here the one that was used least, and counts its use. A tile for which there is
    // none is logged and keeps what it has.
    bool TryAddTerrainPrefabData(const TerrainPrefabVariants& variants);
    // Those of the kind that is wanted here, with roads where the route comes and goes.
    TerrainPrefabVariants GetFitting(const TerrainPrefabVariants& variants) const;

    static bool HasMergeData(std::span<const TerrainMergeData> mergeDatas, TerrainMergeDirection direction,
                             ConnectingRoadType connectingType);

    // Which tile lies where, and how it is turned: to find out later whether the route is still the same.
    std::string GetLayout() const;

    void SwapTerrainEntryExitDirections() { std::swap(exitDirection, entryDirection); }
    std::string ToString() const;
};

} // namespace world
