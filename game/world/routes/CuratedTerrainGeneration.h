#pragma once
// CuratedTerrainGeneration: rides whose tiles were chosen by hand. A level lists them in order, and has its route as
// soon as it is loaded.
//
// To add one, write a file in content/World/Curated and name it in content/World/CuratedRoutes.json. The console
// command "ride.curated NUMBER" drives it.

#include "engine/assets/DataAsset.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/routes/RouteLoadTypeData.h"

#include <string_view>
#include <vector>

namespace world {

struct CuratedTerrainGenerationData {
    TerrainPrefabID terrainPrefabID = TerrainPrefabID::None;
    // The side of the tile before on which this one lies. The first tile has that of the second one: the way out.
    TerrainMergeDirection direction = TerrainMergeDirection::None;
    AreaTypeData areaTypeData;
    TerrainID terrainID = TerrainID::None;
    RECORD(CuratedTerrainGenerationData, terrainPrefabID, direction, areaTypeData, terrainID)
};

class CuratedTerrainGenerationSO : public engine::DataAsset {
    DATA_ASSET(CuratedTerrainGenerationSO, DataAsset)

public:
    std::vector<CuratedTerrainGenerationData> curatedTerrainGenerationDatas;
    int levelReward = 0;
    bool needToVisitRestStop = false;
    bool needToSpawnFromDepot = false;
    bool isRoadClear = false; // no breakdowns, barricades or police on it
    int indexData = -1;       // by which jobs name the level
    FIELDS(curatedTerrainGenerationDatas, levelReward, needToVisitRestStop, needToSpawnFromDepot, isRoadClear,
           indexData)

    RouteLoadTypeData routeLoadTypeData; // made at run time, by CurateTerrain

    // False for a level whose tiles don't fit together, or no longer exist: nobody can ride it.
    bool TryGetRouteLoadTypeData(RouteLoadTypeData& data) const;
    // Null when there is none.
    const TerrainGenData* TryGetTerrainGenData(std::string_view generatedTerrainID) const;

protected:
    void WhenLoaded() override;
};

class CuratedTerrainGenerationInfo : public engine::DataAsset {
    DATA_ASSET(CuratedTerrainGenerationInfo, DataAsset)

public:
    std::vector<engine::Ref<CuratedTerrainGenerationSO>> curatedTerrainGenerationSOs;
    FIELDS(curatedTerrainGenerationSOs)

    static engine::Ref<CuratedTerrainGenerationInfo> Load();

    // The first one of this index. A missing one is logged: whoever asked plans a route instead.
    bool TryGetCuratedTerrainGenerationSOByIndexData(int indexData,
                                                     engine::Ref<CuratedTerrainGenerationSO>& level) const;
};

class CuratedTerrainGeneration {
public:
    explicit CuratedTerrainGeneration(const TerrainPrefabInfo& terrainPrefabInfo)
        : _terrainPrefabInfo(terrainPrefabInfo) {}

    // Makes the level's route anew. What is wrong is logged, and the route ends before it.
    void CurateTerrain(CuratedTerrainGenerationSO& level) const;

private:
    using Route = std::vector<TerrainGenData>;

    static bool IsColliding(TerrainCell position, const Route& route);
    bool TryAddTile(const CuratedTerrainGenerationSO& level, std::size_t index, Route& route) const;

    const TerrainPrefabInfo& _terrainPrefabInfo;
};

} // namespace world
