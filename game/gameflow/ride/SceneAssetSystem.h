#pragma once
// SceneAssetSystem: sees to it that a tile which has come is dressed, and hands it to the rest of the ride when it is.
// With the first tile the ride begins.

#include "game/gameflow/ride/RideSystem.h"

#include <set>
#include <string>

namespace gameflow {

class SceneAssetSystem : public RideSystem {
    COMPONENT(SceneAssetSystem, RideSystem)

public:
    void BeginSceneAssetAssembly(world::RoadSetData& roads, world::AssignedTerrainInfo& info);
    // Something is missing on a tile. Before there is a bus the ride can't begin without it.
    void ReportAssemblyAbort(const std::string& what);
    void ReleaseSceneAssetsFor(const std::string& generatedTerrainID);

    bool IsAssembled(const std::string& generatedTerrainID) const {
        return _assembledTerrainIds.contains(generatedTerrainID);
    }
    engine::Ref<world::RoadSetData> GetFirstTerrain() const { return _firstTerrain; }

    engine::Event<> OnFirstTerrainReady;
    engine::Event<const std::string& /*generatedTerrainID*/> OnAssembled;
    engine::Event<const std::string& /*what is missing*/> OnAborted;

private:
    static void ApplyCityTierRules(world::RoadSetData& roads, const world::AssignedTerrainInfo& info);
    void HandOver(world::RoadSetData& roads, world::AssignedTerrainInfo& info);

    std::set<std::string> _assembledTerrainIds;
    engine::Ref<world::RoadSetData> _firstTerrain;
};

} // namespace gameflow
