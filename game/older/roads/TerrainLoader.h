#pragma once
// TerrainLoader: the older way to lay roads. There is no route beforehand: it walks along places of the map, chooses a
// tile for each (TileLaying.h), and keeps those around its targets loaded: the one that the first target is on, and its
// neighbours on the way. Until the first one has come, a loading screen covers the picture.
//
//   loader.Initialize(map.GetFullRoute(), &busBounds, {});
//   loader.SetUpdateBool();

#include "game/older/roads/TileLaying.h"
#include "game/older/roads/TileStream.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/streaming/RouteLooks.h"

#include <memory>
#include <vector>

namespace older {

class TerrainAdDisplayManager;
class TerrainLoadingUI;

class TerrainLoader : public TileStream {
    COMPONENT(TerrainLoader, TileStream)

public:
    engine::Ref<TerrainLoadingUI> terrainLoadingUI;               // none shows the tile as it comes
    engine::Ref<TerrainAdDisplayManager> terrainAdDisplayManager; // none never interrupts the player
    FIELDS(terrainLoadingUI, terrainAdDisplayManager)

    engine::Event<> OnTerrainLoading;          // the first tile begins to load
    engine::Event<> OnTerrainLoadingCompleted; // none is on its way any more

    // The first tile begins to load at once.
    void Initialize(const world::NodePath& nodeItems, engine::Ref<world::CustomBounds> target,
                    const TerrainLoaderInput& input);
    // Tiles of an author's choice; they follow the targets at once.
    void PredefinedBounds(world::RouteInfo& map, const std::vector<FirstLevelRouteItem>& items);
    void SetUpdateBool() { _canUpdate = true; }

    void UpdateTarget(engine::Ref<world::CustomBounds> target) { _targets.push_back(target); }
    void RemoveTargets(engine::Ref<world::CustomBounds> target) { std::erase(_targets, target); }

    std::shared_ptr<const world::GOModifierInputData> TryGetModifierInputData(
        std::string_view generatedTerrainID) const override {
        return _modifierInputs.TryGetModifierInputData(generatedTerrainID);
    }
    // None when no tile lies there.
    world::TerrainMergeDirection GetExitDirectionFor(world::TerrainID place) const;

protected:
    void HandlePlaced(world::TerrainRoot& root, const world::AssignedTerrainInfo& tile) override {
        _looks.NameBoards(root.GetObject(), tile);
    }
    void HandleChange() override;

private:
    void Begin(const TileLaying::Tiles& tiles);
    void EachFrame();
    void CheckTiles();
    void FindCurrentTile();
    bool IsTouched(const world::AdditiveSceneBounds& box) const;

    std::vector<engine::Ref<world::CustomBounds>> _targets;
    world::GOModifierInputGenerator _modifierInputs;
    world::RouteLooks _looks;
    TerrainLoaderInput _input;
    int _currentActiveBound = 0; // the tile that the first target is on
    bool _canUpdate = false;
};

} // namespace older
