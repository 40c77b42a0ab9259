#pragma once
// ZelTerrainMergeItem: the end of a road at a tile's edge, and the places by which traffic comes and goes there.

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

#include <vector>

namespace world {

class TerrainMergeItem : public engine::Component {
    COMPONENT(TerrainMergeItem, Component)

public:
    TerrainMergeDirection mergeDirection = TerrainMergeDirection::None; // turns with the tile
    int nearestOutWaypointIndex = -1;                                   // in the tile's net of lanes
    int nearestInWaypointIndex = -1;
    FIELDS(mergeDirection, nearestOutWaypointIndex, nearestInWaypointIndex)
};

class ZelTerrainMergeItem : public TerrainMergeItem {
    COMPONENT(ZelTerrainMergeItem, TerrainMergeItem)

public:
    static constexpr float MaxBakedExitDistance = 30.0f; // metres

    // In the world; the tile's RoadSetData moves them with it.
    std::vector<engine::Vector3> inWaypointData;
    std::vector<engine::Vector3> outWaypointData;
    std::vector<engine::Ref<engine::SceneObject>> outPostions;
    FIELDS(inWaypointData, outWaypointData, outPostions)

    // Where the route leaves the tile here, the best place first. The last one is the road's end itself.
    std::vector<engine::Vector3> GetExitPositions() const;
};

} // namespace world
