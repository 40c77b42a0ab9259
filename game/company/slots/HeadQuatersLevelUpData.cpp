#include "game/company/slots/HeadQuatersLevelUpData.h"

#include "engine/assets/Resources.h"
#include "game/career/player/PlayerData.h"

#include <algorithm>

namespace company {

DATA_ASSET_CODE(HeadQuatersLevelUpData)

bool HeadQuartersLevelUpItem::IsOpen() const {
    return static_cast<float>(career::PlayerData::Instance()->gameLevel) >= requiredPlayerLevel;
}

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

static int Sum(const std::vector<HeadQuartersLevelUpItem>& items, std::int32_t HeadQuartersLevelUpItem::* added) {
    int slots = 0;
    for (const HeadQuartersLevelUpItem& item : items) {
        slots += item.*added;
    }
    return slots;
}

int HeadQuatersLevelUpData::GetTotalVehicleSlots() const {
    return Sum(headQuartersLevelUpItems, &HeadQuartersLevelUpItem::vehicleSlot);
}

int HeadQuatersLevelUpData::GetTotalDriversSlots() const {
    return Sum(headQuartersLevelUpItems, &HeadQuartersLevelUpItem::driverSlot);
}

} // namespace company
