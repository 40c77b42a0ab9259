#pragma once
// TerrainExitDirectionsMarker: says for a place beside the road, as a rest stop, on which ways through the tile one
// passes it.

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

#include <vector>

namespace world {

class TerrainExitDirectionsMarker : public engine::Component {
    COMPONENT(TerrainExitDirectionsMarker, Component)

public:
    std::vector<TerrainMergeDirection> _entryDirections;
    std::vector<TerrainMergeDirection> _exitDirections;
    FIELDS(_entryDirections, _exitDirections)

    const std::vector<TerrainMergeDirection>& GetExitDirections() const { return _exitDirections; }

    bool HasExitDirection(TerrainMergeDirection exitDirection, TerrainMergeDirection entryDirection) const;
    // Turns the sides with the tile, by quarter turns.
    void UpdateExitDirections(int index);
};

// On the top object of a tile: turns all markers below it.
class TerrainExitDirectionMarkerReference : public engine::Component {
    COMPONENT(TerrainExitDirectionMarkerReference, Component)

public:
    void UpdateRotation(int index);
};

} // namespace world
