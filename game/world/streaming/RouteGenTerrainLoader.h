#pragma once
// RouteGenTerrainLoader: keeps the tiles of the route around the bus loaded. Each tile has a box in its cell of the
// grid from the start. The tile that the bus is on and the next one are loaded once a target touches their boxes, also
// when the driver had turned back and comes again. A tile that no target touches goes 10 s later, but not the one that
// the bus was on last: a player who drives far into the fields finds his road again.
//
//   loader.Initialize({&busBounds, route}, control);   // lays the boxes; the route's first tile begins to load
//   loader.InitializePlayerPosition(whereTheBusIs);
//   loader.StartCheckingForBoundsIntersection();       // the others follow as the bus comes near
//
// It begins one load or unload at a time. After each, the control is asked whether to go on: the ride first dresses
// what has come.

#include "game/world/routes/TerrainGenData.h"
#include "game/world/streaming/ITerrainLoader.h"
#include "game/world/streaming/RouteLooks.h"

#include <string_view>
#include <vector>

namespace world {

class ITerrainLoadControl {
public:
    virtual bool AllowTerrainLoadOperations() = 0;

protected:
    ~ITerrainLoadControl() = default;
};

class IPlayerPositionHelper {
public:
    // On which tile of the route the player is; -1 when that isn't known.
    virtual int GetTerrainIDIndex() = 0;

protected:
    ~IPlayerPositionHelper() = default;
};

struct RouteGenTerrainInput {
    engine::Ref<CustomBounds> target;
    std::vector<TerrainGenData> terrainGenDatas;
    TownYards sourceYards = {ResourceID::None, ResourceID::None}; // of the first and the last tile; None is as ever
    TownYards destinationYards = sourceYards;
};

GAME_ENUM(TerrainLoadOperationWaitState, int, None, AdditiveSceneLoading, ExternalPermissionNeeded)

class RouteGenTerrainLoader : public engine::Component, public ITerrainLoader {
    COMPONENT(RouteGenTerrainLoader, Component)

public:
    engine::Ref<TerrainPrefabInfo> terrainPrefabInfo;
    FIELDS(terrainPrefabInfo)

    engine::Event<> OnTerrainLoading; // a tile that is to be there from the start begins to load
    // A tile has come, or can't, and no other is on its way. Before OnTerrainLoad.
    engine::Event<> OnTerrainLoadingCompleted;

    // Builds what copies of the tile are made from, unless it stands already: longer than a frame, so before the ride.
    void PrepareTile(const TerrainGenData& tile) const;

    void Initialize(const RouteGenTerrainInput& input, engine::Ref<ITerrainLoadControl> control = {});
    void InitializePlayerPosition(engine::Ref<IPlayerPositionHelper> helper) { playerPositionHelper = helper; }
    void StartCheckingForBoundsIntersection() { _checkForBoundsIntersection = true; }

    void UpdateTargets(engine::Ref<CustomBounds> target); // adds it, once

    const std::vector<BoundsAndTerrainInfo>& GetBoundsAndTerrainInfos() const override {
        return _boundsAndTerrainInfos;
    }
    // Null when there is none.
    const BoundsAndTerrainInfo* TryGetBoundsAndTerrainInfo(std::string_view generatedTerrainID) const;
    bool TryGetExitDirectionFor(std::string_view generatedTerrainID, TerrainMergeDirection& direction) const;
    std::shared_ptr<const GOModifierInputData> TryGetModifierInputData(
        std::string_view generatedTerrainID) const override {
        return _modifierInputs.TryGetModifierInputData(generatedTerrainID);
    }

private:
    void WhenDestroyed();
    void EachFrame();
    void LoadBounds(const TerrainGenData& tile);
    void PrepareDressing(const RouteGenTerrainInput& input);
    void CheckTiles(const CustomBounds& target, int playerIndex);

    void PlaceScene(engine::Scene& scene, AdditiveSceneBounds& bounds);
    engine::Task<engine::Pieces> DressScene(engine::Scene& scene, const AssignedTerrainInfo& info);
    void FinishLoad(engine::Scene& scene, AdditiveSceneBounds& bounds);
    void PrepareUnload(engine::Scene& scene, AdditiveSceneBounds& bounds);
    void AskForPermission();
    void ReportWhenNoneIsOnItsWay();

    std::vector<engine::Ref<CustomBounds>> _targets;
    std::vector<BoundsAndTerrainInfo> _boundsAndTerrainInfos;
    RouteLooks _looks;
    GOModifierInputGenerator _modifierInputs;
    TerrainLoadOperationWaitState _terrainLoadOperationWaitState = TerrainLoadOperationWaitState::None;
    engine::Ref<ITerrainLoadControl> _terrainLoadControl;
    engine::Ref<IPlayerPositionHelper> playerPositionHelper;
    bool _checkForBoundsIntersection = false;
};

} // namespace world
