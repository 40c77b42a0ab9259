#include "game/world/roads/TerrainExitDirectionsMarker.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/foundation/helpers/CommonFunctions.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"

#include <algorithm>

namespace world {

using engine::Ref;
using engine::SceneObject;
using foundation::GameDebug;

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

void TerrainExitDirectionsMarker::LoadBlockers() {
    UnloadBlockers();
    _loadBlockersCoroutine = StartRoutine(PlaceBlockers());
}

void TerrainExitDirectionsMarker::UnloadBlockers() {
    StopRoutine(_loadBlockersCoroutine);
    foundation::CommonFunctions::DestroyAllChild(GetObject());
}

engine::Routine TerrainExitDirectionsMarker::PlaceBlockers() {
    const std::shared_ptr<engine::ResourceRequest> request = engine::Resources::LoadLater(BLOCKER_PREFAB_PATH);
    co_await request->Done();
    const Ref<SceneObject> blocker = request->resource.As<SceneObject>();
    if (!blocker) {
        GameDebug::LogError("[TerrainExitDirectionsMarker]/LoadBlockersCoroutine]:Failed to load blocker prefab at "
                            "path: Terrain/ExitDirectionBlocker",
                            this);
        co_return;
    }
    for (std::size_t index = 0; index < _blockerPositions.size(); ++index) {
        if (const Ref<SceneObject> place = _blockerPositions[index]) {
            engine::Instantiate(*blocker, place->GetPosition(), place->GetRotation(), &GetObject());
        } else {
            GameDebug::LogError(engine::Format("[{0}] null entry in _blockerPositions at index {1}",
                                               "TerrainExitDirectionsMarker", index),
                                this);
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
