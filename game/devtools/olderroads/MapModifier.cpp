/*
 * Prepares a map tile for its modifiers and then sets them going. Add builds holder objects from
 * the tile's plan and attaches the components; Init, which needs them in place, hands them their
 * parts of the input. Ground, rails and signals start with plain calls, while buildings, props and
 * trees run as routines that can go on after Init has returned. Planting ends with colliders,
 * whose shapes are built in the background and put on the tree layer if it still exists.
 */
#include "game/devtools/olderroads/MapModifier.h"

#include "engine/core/Log.h"
#include "engine/physics/StaticTile.h"
#include "engine/scene/Background.h"
#include "game/devtools/olderroads/FactoryModifer.h"
#include "game/devtools/olderroads/GameObjectModifier.h"
#include "game/devtools/olderroads/PropsModifier.h"
#include "game/devtools/olderroads/SignalModifier.h"
#include "game/devtools/olderroads/TileLooks.h"
#include "game/foundation/Layers.h"
#include "game/world/dressing/TreeModifier.h"
#include "game/world/tiles/TileTemplates.h"

using engine::Ref;
using engine::SceneObject;

namespace devtools {

COMPONENT_CODE(MapModifier)

MapModifier& MapModifier::Add(SceneObject& tile) {
    // The tile must carry a PlannedTile with a plan before this call, since both pointers are
    // followed unchecked.
    const world::TilePlan& plan = *tile.GetComponent<world::PlannedTile>()->plan;
    SceneObject& holders = tile.AddChild("Holders");
    SceneObject& buildings = holders.AddChild("Buildings");
    SceneObject& props = holders.AddChild("Props");
    GameObjectModifier::AddHolders(buildings, plan);
    PropsModifier::AddHolders(props, plan);
    FactoryModifer::AddMarks(tile, plan);
    auto& reference = tile.AddComponent<world::MapItemHolderReference>();
    reference._buildingHolder = {&buildings};
    reference._propsHolder = {&props};
    tile.AddComponent<TerrainModifier>();
    tile.AddComponent<GameObjectModifier>();
    tile.AddComponent<PropsModifier>();
    tile.AddComponent<MapItemMeshModifier>();
    tile.AddComponent<SignalModifier>();
    return tile.AddComponent<MapModifier>();
}

void MapModifier::Init(const MapModifierInput& input) {
    // Modifier appears in no parameter and can't be deduced, so the calls below name it through
    // operator(). A modifier that isn't on the tile is logged and passed over, and the rest still
    // start.
    const auto begin = [this]<class Modifier>(const char* name, auto start) {
        if (const Ref<Modifier> modifier = GetComponent<Modifier>()) {
            start(*modifier);
        } else {
            engine::Log::Error(std::string("[MapModifier/Init]:") + name + " not assigned yet");
        }
    };
    begin.operator()<TerrainModifier>("TerrainModifier",
                                      [&](TerrainModifier& ground) { ground.Initialize(input.data->terrainTextures); });
    begin.operator()<MapItemMeshModifier>("MapItemMeshModifier",
                                          [&](MapItemMeshModifier& rails) { rails.Initialize(input.data->meshes); });
    begin.operator()<SignalModifier>("SignalModifier", [](SignalModifier& signals) { signals.Initialize(); });
    // The routine runs on this component and not on the modifier, because CreateBuildings raises
    // OnBuildingsCreated here once the modifier has finished.
    begin.operator()<GameObjectModifier>("GameObjectModifier",
                                         [&](GameObjectModifier&) { StartRoutine(CreateBuildings(input)); });
    begin.operator()<PropsModifier>("PropsModifier",
                                    [&](PropsModifier& props) { props.StartRoutine(props.Initialize(input)); });
    StartRoutine(PlantTrees(input));
}

// The input is taken by value so that the routine holds its own copy when Init has returned and
// the caller's reference is gone.
engine::Routine MapModifier::CreateBuildings(MapModifierInput input) {
    co_await GetComponent<GameObjectModifier>()->Initialize(std::move(input));
    OnBuildingsCreated.Raise(*this);
}

engine::Routine MapModifier::PlantTrees(MapModifierInput input) {
    SceneObject& layer = AddLayer(GetObject(), "Trees");
    // Holding the shared pointer keeps the plan, and with it the list the loop walks, alive across
    // the waits.
    const std::shared_ptr<const world::TilePlan> plan = GetComponent<world::PlannedTile>()->plan;
    world::TilePlacer placer(layer, world::StableHash(input.generatedTerrainID));
    world::TreeModifier trees(placer, *input.data);
    for (const world::PlantSpot& spot : plan->plants) {
        trees.PlaceTree(spot);
        co_await engine::TimeLeft();
    }
    co_await AddColliders(&layer, placer.TakeBoxes());
}

SceneObject& AddLayer(SceneObject& tile, const char* name) {
    SceneObject& layer = tile.AddChild(name);
    layer.SetLayer(static_cast<int>(foundation::Layer::Environment));
    return layer;
}

engine::Task<> AddColliders(Ref<SceneObject> layer, std::vector<engine::StaticBox> boxes) {
    const auto shapes = co_await engine::InBackground(
        [boxes = std::move(boxes)] { return std::make_shared<const engine::StaticShapes>(boxes, nullptr); });
    // The tile can be removed while the shapes are being built, so the reference is tested again
    // after the wait.
    if (layer) {
        layer->AddComponent<engine::StaticTile>().SetShapes(shapes);
    }
}

} // namespace devtools
