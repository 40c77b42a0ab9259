#include "game/world/roads/RoadBlocksController.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"

#include <algorithm>

namespace world {

using engine::Ref;
using engine::SceneObject;
using foundation::GameDebug;

COMPONENT_CODE(RoadBlock)
COMPONENT_CODE(RoadBlocksController)

void RoadBlock::BlockDirections(std::span<const TerrainMergeDirection> open) {
    GetObject().SetActive(std::ranges::find(open, _direction) == open.end());
}

void RoadBlocksController::UpdateRoadBlockDirection(int rotationIndex) {
    for (const Ref<RoadBlock>& block : ResolveRoadBlocks()) {
        block->_direction = TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(block->_direction, rotationIndex);
    }
}

void RoadBlocksController::BlockDirectionsOtherThan(std::span<const TerrainMergeDirection> open) {
    if (open.empty()) {
        GameDebug::LogError("[RoadBlocksController/BlockDirections]: No directions passed to block!", this);
        return;
    }
    for (const Ref<RoadBlock>& block : ResolveRoadBlocks()) {
        block->BlockDirections(open);
    }
}

std::vector<Ref<RoadBlock>> RoadBlocksController::ResolveRoadBlocks() {
    SceneObject& parent = _roadBlocksParent ? *_roadBlocksParent : GetObject();
    std::vector<Ref<RoadBlock>> blocks = parent.GetComponentsInChildren<RoadBlock>(true);
    if (blocks.empty()) {
        GameDebug::LogWarning("[RoadBlocksController] No streamed RoadBlock components were found.", this);
    }
    return blocks;
}

} // namespace world
