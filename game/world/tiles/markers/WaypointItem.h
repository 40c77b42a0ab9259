#pragma once
// WaypointItem: the way into a yard, its places to stop, and the way out. Each yard of a tile has one.

#include "engine/scene/Component.h"
#include "game/world/ids/MapItemTypes.h"

#include <vector>

namespace world {

GAME_ENUM(StopBehaviourMode, int, TimedWait, WaitForGoSignalThenReverseExit, TimedWaitThenReverseExit)

// How buses that drive by themselves behave at a point.
struct WaypointPointConfig {
    WaypointRole role = WaypointRole::Normal;
    bool IsAssigned = false;
    std::vector<int> stopSlotWaypointIndexes;
    int nextWaypointIndex = -1;
    StopBehaviourMode stopBehaviourMode = StopBehaviourMode::TimedWait;
    float timedWaitMin = 5.0f; // seconds
    float timedWaitMax = 10.0f;
    int maxPassengers = 4;
    int maxCapacity = 1;
    float spawnThreshold = 0.5f;
    RECORD(WaypointPointConfig, role, IsAssigned, stopSlotWaypointIndexes, nextWaypointIndex, stopBehaviourMode,
           timedWaitMin, timedWaitMax, maxPassengers, maxCapacity, spawnThreshold)
};

struct WaypointItemData {
    engine::Vector3 position; // seen from the item's object, so that it moves with the tile; zero is none
    int waypointIndex = 0;    // in the tile's net of lanes
    WaypointRole role = WaypointRole::Normal;
    WaypointPointConfig pointConfig;
    RECORD(WaypointItemData, position, waypointIndex, role, pointConfig)
};

class WaypointItem : public engine::Component {
    COMPONENT(WaypointItem, Component)

public:
    WaypointItemType waypointItemType = WaypointItemType::Factory;
    std::vector<WaypointItemData> waypointItemDatas;
    FIELDS(waypointItemType, waypointItemDatas)

    // The first point with this role; null when there is none.
    const WaypointItemData* GetPoint(WaypointRole role) const;
    std::vector<const WaypointItemData*> GetPoints(WaypointRole role) const;

    // Where the point lies in the world.
    engine::Vector3 GetWorldPosition(const WaypointItemData& point) const;
};

// On the root of a tile: all its yards.
class WaypointItemReference : public engine::Component {
    COMPONENT(WaypointItemReference, Component)

public:
    std::vector<engine::Ref<WaypointItem>> waypointItems;
    FIELDS(waypointItems)

    bool HasWaypointItemType(WaypointItemType type) const;
    std::vector<engine::Ref<WaypointItem>> GetWaypointItems(WaypointItemType type) const;
};

} // namespace world
