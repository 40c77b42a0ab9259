#include "game/gameflow/ride/SceneAssetSystem.h"

#include "game/gameflow/GameManager.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/tiles/markers/CityTierVisibility.h"

using namespace engine;
using world::AssignedTerrainInfo;
using world::RoadSetData;

namespace gameflow {

COMPONENT_CODE(SceneAssetSystem)

void SceneAssetSystem::BeginSceneAssetAssembly(RoadSetData& roads, AssignedTerrainInfo& info) {
    roads.ModifyTerrainMergeItemRotation(info.rotation);
    roads.ModifyRoadBlockAndRoadDirectionBoard(info.rotation);
    HandOver(roads, info);
}

// What only some kinds of towns have, as billboards.
void SceneAssetSystem::ApplyCityTierRules(RoadSetData& roads, const AssignedTerrainInfo& info) {
    for (const auto& each : roads.GetObject().GetComponentsInChildren<world::CityTierVisibility>(true)) {
        each->Apply(info.terrainType);
    }
}

void SceneAssetSystem::HandOver(RoadSetData& roads, AssignedTerrainInfo& info) {
    OnAssembled.Raise(info.generatedTerrainID);
    if (!_assembledTerrainIds.insert(info.generatedTerrainID).second) {
        return;
    }
    roads.InitializeReferences();
    ApplyCityTierRules(roads, info);
    if (!_firstTerrain) {
        _firstTerrain = &roads;
        GetRide().SetPhase(BootPhase::FirstTerrain);
        OnFirstTerrainReady.Raise();
    }
    GetRide().TileReady(roads, info);
}

void SceneAssetSystem::ReportAssemblyAbort(const std::string& what) {
    if (GetRide().GetPhase() < BootPhase::PlayerSpawned) {
        GetRide().Fail(what);
    } else {
        GetRide().Degrade(what);
    }
    OnAborted.Raise(what);
}

void SceneAssetSystem::ReleaseSceneAssetsFor(const std::string& generatedTerrainID) {
    _assembledTerrainIds.erase(generatedTerrainID);
}

} // namespace gameflow
