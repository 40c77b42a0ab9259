#include "game/company/slots/CommonSlotSO.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace company {

DATA_ASSET_CODE(CommonSlotSO)

const CommonSlotSO& CommonSlotSO::GetBusSlots() { return *engine::Resources::Load<CommonSlotSO>("Company/BusSlots"); }
const CommonSlotSO& CommonSlotSO::GetDriverSlots() {
    return *engine::Resources::Load<CommonSlotSO>("Company/DriverSlots");
}

const SlotData* CommonSlotSO::Find(int slot) const {
    const auto data = std::ranges::find(slotDatas, slot, &SlotData::slot);
    return data != slotDatas.end() ? &*data : nullptr;
}

} // namespace company
