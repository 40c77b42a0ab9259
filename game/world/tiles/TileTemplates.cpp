#include "game/world/tiles/TileTemplates.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Scene.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/roads/RoadBlockBuilder.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/building/TileBuilder.h"
#include "game/world/tiles/markers/TerrainGroundPresetContainer.h"
#include "game/world/tiles/markers/TileMarkers.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <stdexcept>

namespace world {

using engine::SceneObject;

COMPONENT_CODE(PlannedTile)

static std::string GetPath(std::string_view name) { return "Tiles/" + std::string(name); }

std::shared_ptr<const TilePlan> TileTemplates::GetPlan(std::string_view name) {
    static std::mutex mutex;
    static std::map<std::string, std::shared_ptr<const TilePlan>, std::less<>> plans;
    const std::scoped_lock lock(mutex);
    if (const auto known = plans.find(name); known != plans.end()) {
        return known->second;
    }
    const TileDescription* description = FindTile(name);
    if (!description) {
        throw std::invalid_argument("There is no tile \"" + std::string(name) + "\".");
    }
    return plans[description->name] = std::make_shared<const TilePlan>(MakeTilePlan(*description));
}

SceneObject& TileTemplates::Prepare(std::string_view name) {
    const engine::Ref<SceneObject> tile = engine::Resources::LoadTemplate(GetPath(name));
    if (!tile) {
        throw std::invalid_argument("There is no template of a tile \"" + std::string(name) + "\".");
    }
    return *tile;
}

// Beaches and deserts are sandy.
static void AddGround(SceneObject& root, const TileDescription& description) {
    const auto lies = [&](TerrainPresetType in) { return std::ranges::count(description.landscapes, in) > 0; };
    const bool isSandy = lies(TerrainPresetType::Coastal) || lies(TerrainPresetType::Dessert);
    root.AddComponent<TerrainGroundPresetContainer>().groundDetectionPreset =
        engine::Resources::Load<GroundDetectionPreset>(isSandy ? "World/Ground/Sand" : "World/Ground/Fields");
}

bool TileTemplates::PrepareAnotherScene() {
    for (const TileDescription& description : GetTileCatalogue()) {
        if (const int scene = GetTileSceneIndex(description.name); !engine::Scenes::IsPrepared(scene)) {
            engine::Scenes::Prepare(scene);
            return true;
        }
    }
    return false;
}

void TileTemplates::Register() {
    for (const TileDescription& description : GetTileCatalogue()) {
        const std::string& name = description.name;
        engine::Resources::RegisterTemplate(GetPath(name), [name](SceneObject& root) {
            auto& tile = root.AddComponent<PlannedTile>();
            tile.plan = GetPlan(name);
            BuildTile(root, *tile.plan);
            AddRoadSet(root, *tile.plan);
            AddRoadBlocks(root, *tile.plan);
            AddYards(root, *tile.plan);
            AddGround(root, tile.plan->description);
            root.AddComponent<SceneAssetModifier>();
        });
        engine::Scenes::Register({.buildIndex = GetTileSceneIndex(name),
                                  .name = "tile-" + name,
                                  .build = [name](auto&) { engine::Instantiate(Prepare(name)).SetName("Tile"); },
                                  .isKept = true});
    }
}

} // namespace world
