#include "game/world/roads/TerrainExitDirectionsMarker.h"

#include "game/world/routes/TerrainMergeDirectionsHelper.h"

#include <algorithm>

namespace world {

using engine::Ref;

COMPONENT_CODE(TerrainExitDirectionsMarker)
COMPONENT_CODE(TerrainExitDirectionMarkerReference)

bool TerrainExitDirectionsMarker::HasExitDirection(TerrainMergeDirection exitDirection,
                                                   TerrainMergeDirection entryDirection) const {
    const auto contains = [](const auto& sides, TerrainMergeDirection side) {
        return std::ranges::find(sides, side) != sides.end();
    };
    return contains(_entryDirections, entryDirection) && contains(_exitDirections, exitDirection);
}

void TerrainExitDirectionsMarker::UpdateExitDirections(int index) {
    for (std::vector<TerrainMergeDirection>* sides : {&_exitDirections, &_entryDirections}) {
        for (TerrainMergeDirection& side : *sides) {
            side = TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(side, index);
        }
    }
}

void TerrainExitDirectionMarkerReference::UpdateRotation(int index) {
    for (const Ref<TerrainExitDirectionsMarker>& marker :
         GetObject().GetComponentsInChildren<TerrainExitDirectionsMarker>()) {
        marker->UpdateExitDirections(index);
    }
}

} // namespace world
