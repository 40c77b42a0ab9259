#include "game/world/streaming/TestTerrainRouteGeneration.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

namespace world {

using engine::Log;

COMPONENT_CODE(TestTerrainRouteGeneration)

engine::Routine TestTerrainRouteGeneration::WhenStarted() {
    TestGenerateTerrainGenData();
    for (const TerrainGenData& tile : terrainGenData) {
        routeGenTerrainLoader->PrepareTile(tile);
    }
    co_await engine::NextFrame();
    routeGenTerrainLoader->Initialize({target, terrainGenData});
    if (findCurrentTerrain) {
        findCurrentTerrain->Initialize(routeGenTerrainLoader, terrainItemInfo);
        routeGenTerrainLoader->InitializePlayerPosition(findCurrentTerrain);
    }
    if (loadTerrainScenes) {
        routeGenTerrainLoader->StartCheckingForBoundsIntersection();
    }
}

void TestTerrainRouteGeneration::TestGenerateTerrainGenData() {
    terrainGenData.clear();
    if (!terrainRouteGenerator) {
        Log::Error("[TestTerrainRouteGeneration]: terrainRouteGenerator is not assigned!");
        return;
    }
    if (path.size() < 2) {
        Log::Error("[TestTerrainRouteGeneration]: path needs at least a source and a destination TerrainItem!");
        return;
    }
    terrainRouteGenerator->Init();
    const TerrainRouteGenErrorCode code = terrainRouteGenerator->TryGenerateTerrainGenData(
        path, noOfTerrains, terrainGenData, useSaveData, useConnectingHighwayLogic, useRestStop);
    if (code != TerrainRouteGenErrorCode::None) {
        Log::Error(engine::Format("TerrainRouteGenErrorCode is {0}", code));
    } else {
        Log::Info("Path Generated!");
    }
    // A route that was ridden before keeps its length, also the other way round.
    TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(terrainGenData, noOfTerrains, !useSaveData);
}

} // namespace world
