#include "game/devtools/testground/roads/WorldTesters.h"

#include "engine/render/DebugLines.h"
#include "game/foundation/logging/GameDebug.h"

using namespace engine;
using foundation::GameDebug;
using foundation::GridClient;
using foundation::SpatialGridManager;
using world::CuratedTerrainGeneration;
using world::CuratedTerrainGenerationSO;
using world::TerrainPrefabInfo;

namespace devtools {

COMPONENT_CODE(CuratedTerrainGenerationTester)
COMPONENT_CODE(AITestController)

// --- Tiles in a row ---

void CuratedTerrainGenerationTester::Curate() {
    CuratedTerrainGeneration(*TerrainPrefabInfo::Load()).CurateTerrain(*curatedTerrainGenerationSO);
}

void CuratedTerrainGenerationTester::CurateAll() {
    for (const Ref<CuratedTerrainGenerationSO>& level :
         world::CuratedTerrainGenerationInfo::Load()->curatedTerrainGenerationSOs) {
        CuratedTerrainGeneration(*TerrainPrefabInfo::Load()).CurateTerrain(*level);
    }
}

Routine CuratedTerrainGenerationTester::WhenStarted() {
    Curate();
    world::RouteLoadTypeData route;
    if (!curatedTerrainGenerationSO->TryGetRouteLoadTypeData(route)) {
        GameDebug::LogError("Its tiles don't fit together.", &*curatedTerrainGenerationSO);
        co_return;
    }
    const Ref<world::RouteGenTerrainLoader> loader = GetComponent<world::RouteGenTerrainLoader>();
    loader->terrainPrefabInfo = TerrainPrefabInfo::Load();
    loader->Initialize({.target = {}, .terrainGenDatas = *route.terrainGenData});
    for (const world::BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
        co_await Seconds(1);
        tile.additiveSceneBounds->LoadSceneIfPossible();
    }
}

// --- Neighbours ---

void AITestController::WhenStarted() { GetComponent<SpatialGridManager>()->Initialize({_target}); }

void AITestController::DeleteTarget() {
    if (_target) {
        GetComponent<SpatialGridManager>()->RemoveClient(*_target);
        _target->GetObject().Destroy();
        _target = nullptr;
    }
}

void AITestController::AddNewTarget() {
    if (!_target) {
        GameDebug::LogError("Target is null, couldn't add new target", this);
        return;
    }
    GetComponent<SpatialGridManager>()->AddClient(*_target);
}

void AITestController::EachFrame() {
    if (!_target) {
        return;
    }
    for (const Ref<GridClient>& near : _target->nearByClients) {
        if (near) {
            DebugLines::Add(_target->GetObject().GetPosition(), near->GetObject().GetPosition(),
                            Color::FromHex(0x30C050));
        }
    }
}

} // namespace devtools
