#pragma once
// HeadQuatersLevelUpData: the levels of the headquarters: what each costs, and how many slots for buses and drivers it
// opens. The data asset "Company/HeadQuarters".

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"

#include <string>
#include <vector>

namespace company {

struct HeadQuartersLevelUpItem {
    std::string hqName;
    engine::Ref<engine::Sprite> hqIcon;
    std::int32_t level = 1;
    std::int32_t vehicleSlot = 0; // that this level adds
    std::int32_t driverSlot = 0;
    float levelUpPrice = 0.0f; // cash
    float requiredPlayerLevel = 1.0f;
    RECORD(HeadQuartersLevelUpItem, hqName, hqIcon, level, vehicleSlot, driverSlot, levelUpPrice, requiredPlayerLevel)

    bool IsOpen() const; // the player's level is high enough: now it only costs cash
};

class HeadQuatersLevelUpData : public engine::DataAsset {
    DATA_ASSET(HeadQuatersLevelUpData, DataAsset)

public:
    std::vector<HeadQuartersLevelUpItem> headQuartersLevelUpItems; // by level
    FIELDS(headQuartersLevelUpItems)

    static const HeadQuatersLevelUpData& Get();

    const HeadQuartersLevelUpItem* Find(int level) const;    // null beyond the last one
    int GetRequiredLevelForVehicleSlot(int slotIndex) const; // counted from 0; -1 when no level opens it
    int GetRequiredLevelForDriverSlot(int slotIndex) const;  // the same
    int GetTotalVehicleSlots() const;
    int GetTotalDriversSlots() const;
};

} // namespace company
