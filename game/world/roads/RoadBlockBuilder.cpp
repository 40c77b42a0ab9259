#include "game/world/roads/RoadBlockBuilder.h"

#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

using engine::Quaternion;
using engine::SceneObject;

static constexpr float inset = 14.0f;   // metres from the tile's edge
static constexpr float spacing = 2.07f; // from one barrier to the next

static const ModelAsset& GetBarrier() {
    static const ModelAsset barrier = ModelAsset::Make("Barrier", BuildBarrier(), GetTownMaterial(), {60, 150, 400});
    return barrier;
}

// On both carriageways, from the median to the end of the asphalt.
static void AddRow(SceneObject& block, const TilePlan& plan, const PlannedExit& exit) {
    const PlannedRoad& road = plan.GetRoad(exit.road);
    const float distance = exit.isAtEnd ? road.curve.GetLength() - inset : inset;
    const CurvePoint point = road.curve.At(distance);
    const Quaternion across = Quaternion::LookRotation({point.forward.x, 0.0f, point.forward.y});
    const RoadSection& section = road.road.section;
    for (float place = section.median + 0.5f * spacing; place < section.GetEdge(); place += spacing) {
        GetBarrier().Place(block, plan.Lift(point.Beside(place)), across);
        GetBarrier().Place(block, plan.Lift(point.Beside(-place)), across);
    }
}

void AddRoadBlocks(SceneObject& tile, const TilePlan& plan) {
    if (plan.exits.empty()) {
        return;
    }
    SceneObject& parent = tile.AddChild("Road Blocks");
    tile.AddComponent<RoadBlocksController>()._roadBlocksParent = &parent;
    for (const PlannedExit& exit : plan.exits) {
        SceneObject& block = parent.AddChild(std::string(engine::ToText(exit.side)));
        block.AddComponent<RoadBlock>()._direction = exit.side;
        AddRow(block, plan, exit);
        block.SetActive(false);
    }
}

} // namespace world
