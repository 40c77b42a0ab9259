#include "game/world/roads/FactorySpawnPointData.h"

#include "engine/core/Random.h"

namespace world {

COMPONENT_CODE(FactorySpawnPointData)

std::vector<FactorySpawnPointDataItem*> FactorySpawnPointData::GetNotPlacedSpawnPointData() {
    std::vector<FactorySpawnPointDataItem*> free;
    for (FactorySpawnPointDataItem& item : factorySpawnPointDataItems) {
        if (!item.placed && item.spawnPoint) {
            free.push_back(&item);
        }
    }
    return free;
}

FactorySpawnPointDataItem* FactorySpawnPointData::TryGetFactorySpawnData() {
    const std::vector<FactorySpawnPointDataItem*> free = GetNotPlacedSpawnPointData();
    return free.empty()
               ? nullptr
               : free[static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(free.size())))];
}

} // namespace world
