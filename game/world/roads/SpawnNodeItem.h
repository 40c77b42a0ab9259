#pragma once
// SpawnNodeItem: a place of a tile where buses begin or end a ride: a stand, a depot, or a stretch of road.

#include "engine/scene/Component.h"

namespace world {

class SpawnNodeItem : public engine::Component {
    COMPONENT(SpawnNodeItem, Component)

public:
    bool canConnectOppositeWaypoint = true;
    bool isFactory = true;
    bool isDepot = false;
    engine::Ref<engine::SceneObject> _spawnPoint; // where the bus is put
    FIELDS(canConnectOppositeWaypoint, isFactory, isDepot, _spawnPoint)
};

} // namespace world
