#include "game/company/slots/HeadQuatersLevelUpData.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace company {

DATA_ASSET_CODE(HeadQuatersLevelUpData)

const HeadQuatersLevelUpData& HeadQuatersLevelUpData::Get() {
    return *engine::Resources::Load<HeadQuatersLevelUpData>("Company/HeadQuarters");
}

const HeadQuartersLevelUpItem* HeadQuatersLevelUpData::Find(int level) const {
    const auto item = std::ranges::find(headQuartersLevelUpItems, level, &HeadQuartersLevelUpItem::level);
    return item != headQuartersLevelUpItems.end() ? &*item : nullptr;
}

static int FindLevel(const std::vector<HeadQuartersLevelUpItem>& items, std::int32_t HeadQuartersLevelUpItem::* added,
                     int slotIndex) {
    int slots = 0;
    for (const HeadQuartersLevelUpItem& item : items) {
        slots += item.*added;
        if (slotIndex < slots) {
            return item.level;
        }
    }
    return -1;
}

int HeadQuatersLevelUpData::GetRequiredLevelForVehicleSlot(int slotIndex) const {
    return FindLevel(headQuartersLevelUpItems, &HeadQuartersLevelUpItem::vehicleSlot, slotIndex);
}

int HeadQuatersLevelUpData::GetRequiredLevelForDriverSlot(int slotIndex) const {
    return FindLevel(headQuartersLevelUpItems, &HeadQuartersLevelUpItem::driverSlot, slotIndex);
}

int HeadQuatersLevelUpData::GetTotalVehicleSlots() const {
    int slots = 0;
    for (const HeadQuartersLevelUpItem& item : headQuartersLevelUpItems) {
        slots += item.vehicleSlot;
    }
    return slots;
}

} // namespace company
