#pragma once
// MapModifier: dresses a tile that lies there bare, as older versions did. The tile has holders, which mark where
// something may stand. Each modifier fills those of its kind, all at the same time, and the nearest to the player
// first.
//
//   MapModifier::Add(tile).Init({"Salem", inputs.TryGetModifierInputData("Salem"), bus});
//
// What stands on a plot is written into the route record, and is there again when the tile is dressed the next time.

#include "engine/physics/StaticShapes.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "game/world/content/GOModifierInputGenerator.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace older {

struct MapModifierInput {
    std::string generatedTerrainID;
    std::shared_ptr<const world::GOModifierInputData> data; // with what the tile is dressed
    engine::Ref<engine::SceneObject> player;                // none begins in the tile's middle
    world::ResourceID resourceID = world::ResourceID::None; // a bus stand for the town; None leaves it its own
    bool randomizeFactoryLocation = true;                   // in any of its yards, else in the first one
};

class MapModifier : public engine::Component {
    COMPONENT(MapModifier, Component)

public:
    // With all modifiers, and the holders that follow from the tile's plan.
    static MapModifier& Add(engine::SceneObject& tile);

    engine::Event<MapModifier&> OnBuildingsCreated;

    // Modifiers that the tile lacks are logged.
    void Init(const MapModifierInput& input);

private:
    engine::Routine CreateBuildings(MapModifierInput input);
    engine::Routine PlantTrees(MapModifierInput input);
};

// --- For modifiers ---

// A child of the tile for what one of them puts there.
engine::SceneObject& AddLayer(engine::SceneObject& tile, const char* name);
// One collider for all of it.
engine::Task<> AddColliders(engine::Ref<engine::SceneObject> layer, std::vector<engine::StaticBox> boxes);

template <class Holder>
void SortByDistance(std::vector<engine::Ref<Holder>>& holders, const engine::SceneObject& tile,
                    const MapModifierInput& input) {
    const engine::Vector3 from = (input.player ? *input.player : tile).GetPosition();
    std::ranges::stable_sort(holders, {}, [from](const engine::Ref<Holder>& holder) {
        return (holder->GetObject().GetPosition() - from).SquareLength();
    });
}

} // namespace older
