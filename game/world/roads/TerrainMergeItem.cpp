#include "game/world/roads/TerrainMergeItem.h"

namespace world {

using engine::Vector3;

COMPONENT_CODE(TerrainMergeItem)
COMPONENT_CODE(ZelTerrainMergeItem)

std::vector<Vector3> ZelTerrainMergeItem::GetExitPositions() const {
    const Vector3 end = GetObject().GetPosition();
    std::vector<Vector3> positions;
    for (const engine::Ref<engine::SceneObject>& place : outPostions) {
        if (place) {
            positions.push_back(place->GetPosition());
        }
    }
    for (const Vector3 waypoint : outWaypointData) {
        if ((waypoint - end).SquareLength() <= MaxBakedExitDistance * MaxBakedExitDistance) {
            positions.push_back(waypoint);
        }
    }
    positions.push_back(end);
    return positions;
}

} // namespace world
