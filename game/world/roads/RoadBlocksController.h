#pragma once
// RoadBlocksController: closes the roads of a tile that the route doesn't take. Each RoadBlock below it stands across
// one of them; those of the route's own sides are switched off.

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

#include <span>
#include <vector>

namespace world {

class RoadBlock : public engine::Component {
    COMPONENT(RoadBlock, Component)

public:
    TerrainMergeDirection _direction = TerrainMergeDirection::None; // turns with the tile
    FIELDS(_direction)

    // Whether it is there depends on whether its side is among the open ones.
    void BlockDirections(std::span<const TerrainMergeDirection> open);
};

class RoadBlocksController : public engine::Component {
    COMPONENT(RoadBlocksController, Component)

public:
    engine::Ref<engine::SceneObject> _roadBlocksParent; // above the blocks; found when it isn't set
    FIELDS(_roadBlocksParent)

    // By quarter turns, once a loaded tile.
    void UpdateRoadBlockDirection(int rotationIndex);
    void BlockDirectionsOtherThan(std::span<const TerrainMergeDirection> open);
    std::vector<engine::Ref<RoadBlock>> ResolveRoadBlocks();
};

} // namespace world
