/*
 * Offers the unplaced spawn points of a yard, all or one at random, as pointers into the
 * component's own list. Marking one as placed therefore counts for the next call, and resizing the
 * list makes the pointers invalid.
 */
#include "game/world/roads/FactorySpawnPointData.h"

#include "engine/core/Random.h"

namespace world {

COMPONENT_CODE(FactorySpawnPointData)

bool FactorySpawnPointData::TryGetNotPlacedSpawnPointData(std::vector<FactorySpawnPointDataItem*>& free) {
    free.clear();
    for (FactorySpawnPointDataItem& item : factorySpawnPointDataItems) {
        if (!item.placed && item.spawnPoint) {
            free.push_back(&item);
        }
    }
    return !free.empty();
}

FactorySpawnPointDataItem* FactorySpawnPointData::TryGetFactorySpawnData() {
    std::vector<FactorySpawnPointDataItem*> free;
    if (!TryGetNotPlacedSpawnPointData(free)) {
        return nullptr;
    }
    return free[static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(free.size())))];
}

} // namespace world
