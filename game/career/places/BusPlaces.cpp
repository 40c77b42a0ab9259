/*
 * Looks up depots and factories by id, and picks random ones. Both tables share the templates Find
 * and PickAny, and differ in the getter and the error text they pass.
 */
#include "game/career/places/BusPlaces.h"

#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using engine::Ref;

namespace career {

DATA_ASSET_CODE(DepotItemSO)
DATA_ASSET_CODE(DepotInfo)
DATA_ASSET_CODE(FactoryItemSO)
DATA_ASSET_CODE(FactoryInfo)

template <class Item>
static bool Find(const std::vector<Ref<Item>>& items, world::FactoryID (Item::*getId)() const, world::FactoryID id,
                 Ref<Item>& found, const std::string& complaint) {
    // Empty references are skipped before the getter is called on them. If two items share an id,
    // the first in the list wins.
    const auto item =
        std::ranges::find_if(items, [&](const Ref<Item>& each) { return each && ((*each).*getId)() == id; });
    // Written on a miss too, so the caller's old reference doesn't survive a failed search.
    found = item != items.end() ? *item : nullptr;
    if (!found) {
        foundation::GameDebug::LogError(complaint + std::string(engine::ToText(id)));
    }
    return found != nullptr;
}

template <class Item>
static Ref<Item> PickAny(const std::vector<Ref<Item>>& items) {
    // The size is passed as the end, so Range must exclude it: three items need an index of 0, 1
    // or 2.
    return items.empty() ? nullptr : items[engine::Random::Shared().Range(0, static_cast<int>(items.size()))];
}

bool DepotInfo::TryGetDepot(world::FactoryID id, Ref<DepotItemSO>& depot) const {
    return Find(depotDatas, &DepotItemSO::GetDepotID, id, depot,
                "[DepotInfo/TryGetDepot]: No Depot SO matching with enum : ");
}

Ref<DepotItemSO> DepotInfo::GetRandomDepotSO() const { return PickAny(depotDatas); }

bool FactoryInfo::TryGetFactory(world::FactoryID id, Ref<FactoryItemSO>& factory) const {
    return Find(factoryDatas, &FactoryItemSO::GetFactoryID, id, factory,
                "[FactoryInfo/TryGetFactory]: No Factory SO matching with enum : ");
}

Ref<FactoryItemSO> FactoryInfo::GetRandomFactorySO() const { return PickAny(factoryDatas); }

} // namespace career
