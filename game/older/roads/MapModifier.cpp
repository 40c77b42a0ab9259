/*
 * Gives a tile its holders and modifiers, and sets them to work. Add makes the holders from the
 * tile's plan and attaches the modifiers; Init then sees to ground, rails and signals directly,
 * and starts routines for buildings, props and trees that run side by side over several frames.
 * The two helpers at the end give such routines a layer to build in and turn the boxes of what
 * they placed into a collider.
 */
#include "game/older/roads/MapModifier.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StableHash.h"
#include "engine/physics/StaticTile.h"
#include "engine/scene/Background.h"
#include "game/foundation/Layers.h"
#include "game/older/roads/FactoryModifer.h"
#include "game/older/roads/GameObjectModifier.h"
#include "game/older/roads/PropsModifier.h"
#include "game/older/roads/SignalModifier.h"
#include "game/older/roads/TileLooks.h"
#include "game/world/dressing/TreeModifier.h"
#include "game/world/tiles/TileTemplates.h"

using engine::Ref;
using engine::SceneObject;

namespace older {

COMPONENT_CODE(MapModifier)

MapModifier& MapModifier::Add(SceneObject& tile) {
    const world::TilePlan& plan = *tile.GetComponent<world::PlannedTile>()->plan;
    SceneObject& holders = tile.AddChild("Holders");
    SceneObject& buildings = holders.AddChild("Buildings");
    SceneObject& props = holders.AddChild("Props");
    GameObjectModifier::AddHolders(buildings, plan);
    PropsModifier::AddHolders(props, plan);
    FactoryModifer::AddMarks(tile, plan);
    // The reference goes on before the modifiers: GameObjectModifier requires it and reads its
    // holders from it.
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

// None when the tile lacks it.
template <class Modifier>
static Ref<Modifier> FindModifier(const SceneObject& tile) {
    const Ref<Modifier> modifier = tile.GetComponent<Modifier>();
    // The caller gets an empty reference and passes over that kind, so the rest of the tile is
    // still dressed.
    if (!modifier) {
        engine::Log::Error(engine::Format("[MapModifier/Init]:{0} not assigned yet", Modifier::GetStaticType().name));
    }
    return modifier;
}

void MapModifier::Init(const MapModifierInput& input) {
    const SceneObject& tile = GetObject();
    if (const auto ground = FindModifier<TerrainModifier>(tile)) {
        ground->Initialize(input.data->terrainTextures);
    }
    if (const auto rails = FindModifier<MapItemMeshModifier>(tile)) {
        rails->Initialize(input.data->meshes);
    }
    if (const auto signals = FindModifier<SignalModifier>(tile)) {
        signals->Initialize();
    }
    if (FindModifier<GameObjectModifier>(tile)) {
        // Goes through CreateBuildings so that the event follows the last building and its
        // colliders. Listeners should be added before Init, and without a GameObjectModifier the
        // event isn't raised.
        StartRoutine(CreateBuildings(input));
    }
    if (const auto props = FindModifier<PropsModifier>(tile)) {
        props->StartRoutine(props->Initialize(input));
    }
    StartRoutine(PlantTrees(input));
}

engine::Routine MapModifier::CreateBuildings(MapModifierInput input) {
    co_await GetComponent<GameObjectModifier>()->Initialize(std::move(input));
    OnBuildingsCreated.Raise(*this);
}

engine::Routine MapModifier::PlantTrees(MapModifierInput input) {
    SceneObject& layer = AddLayer(GetObject(), "Trees");
    const std::shared_ptr<const world::TilePlan> plan = GetComponent<world::PlannedTile>()->plan;
    // Seeded with the tile's id, so that the same plan and data give the same trees when the tile
    // comes back.
    world::TilePlacer placer(layer, engine::StableHash(input.generatedTerrainID));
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
    // The tile may have been taken away while the shapes were made in the background; then they
    // are dropped.
    if (layer) {
        layer->AddComponent<engine::StaticTile>().SetShapes(shapes);
    }
}

} // namespace older
