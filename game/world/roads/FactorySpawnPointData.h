#pragma once
// FactorySpawnPointData: the places of a yard where rides put a bus, beside its SpawnNodeItem. Each is given once.

#include "engine/scene/Component.h"

#include <vector>

namespace world {

struct FactorySpawnPointDataItem {
    engine::Ref<engine::SceneObject> spawnPoint;
    bool placed = false;
    RECORD(FactorySpawnPointDataItem, spawnPoint, placed)
};

class FactorySpawnPointData : public engine::Component {
    COMPONENT(FactorySpawnPointData, Component)

public:
    std::vector<FactorySpawnPointDataItem> factorySpawnPointDataItems;
    FIELDS(factorySpawnPointDataItems)

    // Any of those that are free, which the caller marks as placed; null when there is none.
    FactorySpawnPointDataItem* TryGetFactorySpawnData();
    // All of those, in their order. False when there is none.
    bool TryGetNotPlacedSpawnPointData(std::vector<FactorySpawnPointDataItem*>& free);
};

} // namespace world
