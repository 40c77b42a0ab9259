#include "game/world/tiles/markers/WaypointItem.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace world {

COMPONENT_CODE(WaypointItem)
COMPONENT_CODE(WaypointItemReference)

const WaypointItemData* WaypointItem::GetPoint(WaypointRole role) const {
    const auto point = std::find_if(waypointItemDatas.begin(), waypointItemDatas.end(),
                                    [&](const WaypointItemData& each) { return each.role == role; });
    return point == waypointItemDatas.end() ? nullptr : &*point;
}

std::vector<const WaypointItemData*> WaypointItem::GetPoints(WaypointRole role) const {
    std::vector<const WaypointItemData*> points;
    for (const WaypointItemData& each : waypointItemDatas) {
        if (each.role == role) {
            points.push_back(&each);
        }
    }
    return points;
}

engine::Vector3 WaypointItem::GetWorldPosition(const WaypointItemData& point) const {
    return GetObject().TransformPoint(point.position);
}

std::vector<engine::Ref<WaypointItem>> WaypointItemReference::GetWaypointItems(WaypointItemType type) const {
    std::vector<engine::Ref<WaypointItem>> items;
    for (const engine::Ref<WaypointItem>& item : waypointItems) {
        if (item && item->waypointItemType == type) {
            items.push_back(item);
        }
    }
    return items;
}

bool WaypointItemReference::HasWaypointItemType(WaypointItemType type) const { return !GetWaypointItems(type).empty(); }

} // namespace world
