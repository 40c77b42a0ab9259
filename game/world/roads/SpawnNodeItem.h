#pragma once
// SpawnNodeItem: a place of a tile where buses begin or end a ride: a stand, a depot, or a stretch of road.

#include "game/world/map/NodeItem.h"

namespace world {

class SpawnNodeItem : public engine::Component {
    COMPONENT(SpawnNodeItem, Component)

public:
    engine::Ref<NodeItem> _nodeItem;
    bool canConnectOppositeWaypoint = true;
    bool isFactory = true;
    bool isDepot = false;
    engine::Ref<engine::SceneObject> _spawnPoint; // where the bus is put
    FIELDS(_nodeItem, canConnectOppositeWaypoint, isFactory, isDepot, _spawnPoint)

    // Beside it on the same object.
    engine::Ref<NodeItem> GetNodeItem();
};

} // namespace world
