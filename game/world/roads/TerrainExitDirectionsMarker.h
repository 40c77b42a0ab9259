#pragma once
// TerrainExitDirectionsMarker: says for a place beside the road, as a rest stop, on which ways through the tile one
// passes it. It can have the side roads around it closed.

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

#include <vector>

namespace world {

class TerrainExitDirectionsMarker : public engine::Component {
    COMPONENT(TerrainExitDirectionsMarker, Component)

public:
    static constexpr const char* BLOCKER_PREFAB_PATH = "Terrain/ExitDirectionBlocker";

    std::vector<TerrainMergeDirection> _entryDirections;
    std::vector<TerrainMergeDirection> _exitDirections;
    std::vector<engine::Ref<engine::SceneObject>> _blockerPositions;
    FIELDS(_entryDirections, _exitDirections, _blockerPositions)

    const std::vector<TerrainMergeDirection>& GetExitDirections() const { return _exitDirections; }
    int GetBlockerPositionCount() const { return static_cast<int>(_blockerPositions.size()); }

    bool HasExitDirection(TerrainMergeDirection exitDirection, TerrainMergeDirection entryDirection) const;
    // Turns the sides with the tile, by quarter turns.
    void UpdateExitDirections(int index);

    // The blockers become children of this object, which has no others.
    void LoadBlockers();
    void UnloadBlockers();

private:
    engine::Routine PlaceBlockers();

    engine::RoutineRef _loadBlockersCoroutine;
};

// On the top object of a tile: turns all markers below it.
class TerrainExitDirectionMarkerReference : public engine::Component {
    COMPONENT(TerrainExitDirectionMarkerReference, Component)

public:
    void UpdateRotation(int index);
};

} // namespace world
