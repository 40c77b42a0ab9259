#pragma once
// TestTerrainRouteGeneration: plans a route over places of the map and lays it, without a ride around it.

#include "game/world/routes/TerrainRouteGenerator.h"
#include "game/world/streaming/FindCurrentTerrain.h"

namespace world {

class TestTerrainRouteGeneration : public engine::Component {
    COMPONENT(TestTerrainRouteGeneration, Component)

public:
    TerrainRouteGenerator::Places path; // from the source to the destination
    bool loadTerrainScenes = true;      // else only the first tile comes
    int noOfTerrains = 5;
    bool useSaveData = false;
    bool useConnectingHighwayLogic = false;
    bool useRestStop = false;
    engine::Ref<CustomBounds> target;
    std::vector<TerrainGenData> terrainGenData; // the last route
    engine::Ref<TerrainRouteGenerator> terrainRouteGenerator;
    engine::Ref<RouteGenTerrainLoader> routeGenTerrainLoader;
    engine::Ref<FindCurrentTerrain> findCurrentTerrain;
    engine::Ref<TerrainItemInfo> terrainItemInfo;
    FIELDS(path, loadTerrainScenes, noOfTerrains, useSaveData, useConnectingHighwayLogic, useRestStop, target,
           terrainGenData, terrainRouteGenerator, routeGenTerrainLoader, findCurrentTerrain, terrainItemInfo)

private:
    engine::Routine WhenStarted();
    void TestGenerateTerrainGenData();
};

} // namespace world
