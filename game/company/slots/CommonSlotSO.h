#pragma once
// CommonSlotSO: what the company's room for buses or for drivers costs, slot by slot: the data assets
// "Company/BusSlots" and "Company/DriverSlots".

#include "engine/assets/DataAsset.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/ui/widgets/PlayerLevelLock.h"

#include <vector>

namespace company {

struct SlotData : ui::IRequiredPlayerLevel {
    std::int32_t slot = 0; // counted from 1
    career::ItemBuyValueData itemBuyValueData;
    std::int32_t requiredLevel = 1;
    RECORD(SlotData, slot, itemBuyValueData, requiredLevel)

    int GetRequiredLevel() const override { return requiredLevel; }
};

class CommonSlotSO : public engine::DataAsset {
    DATA_ASSET(CommonSlotSO, DataAsset)

public:
    std::vector<SlotData> slotDatas;
    FIELDS(slotDatas)

    static const CommonSlotSO& GetBusSlots();
    static const CommonSlotSO& GetDriverSlots();

    const SlotData* Find(int slot) const; // null when it can't be bought
};

} // namespace company
