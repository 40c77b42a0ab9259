#include "game/menus/garage/BusSlots.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"

using career::ItemBuyValueData;
using company::HeadQuatersLevelUpData;
using engine::Format;
using garage::BusDeals;
using garage::GarageSaveData;

namespace menus {

static int GetRequiredLevel(const company::SlotData& slot) { // of the headquarters
    return HeadQuatersLevelUpData::Get().GetRequiredLevelForVehicleSlot(slot.slot - 1);
}

// Null while the headquarters have no room for it.
static const company::SlotData* FindBusSlotForSale() {
    const company::SlotData* slot = BusDeals::FindNextSlot();
    return slot && company::HeadQuartersSaveData::Instance()->currentLevel >= GetRequiredLevel(*slot) ? slot : nullptr;
}

static std::string TellWhenItOpens(const company::SlotData& slot) {
    const int required = GetRequiredLevel(slot);
    const company::HeadQuartersLevelUpItem* level = HeadQuatersLevelUpData::Get().Find(required);
    std::string text = Format("The next one opens with headquarters level {0}", required);
    if (level) {
        text += Format(", from Master Level {0} on", level->requiredPlayerLevel);
    }
    if (career::PlayerData::Instance()->gameLevel < BusDeals::sellBusEnableLevel) {
        text += Format(". Buses can be sold from Master Level {0} on", BusDeals::sellBusEnableLevel);
    }
    return text + ".";
}

std::string TellOfLastBusSlot() {
    const auto garage = GarageSaveData::Instance();
    if (static_cast<int>(garage->truckSaveDatas.size()) + 1 < garage->noOfTruckCanBuy2) {
        return {};
    }
    const company::SlotData* next = BusDeals::FindNextSlot();
    return "It takes your last free slot. " +
           (!next                  ? "There are no more."
            : FindBusSlotForSale() ? Format("The next one costs {0}.", GetPriceText(next->itemBuyValueData))
                                   : TellWhenItOpens(*next));
}

std::string TellOfBusForDriver() {
    const int buses = static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size());
    if (buses > company::EmployeeSaveData::GetNoOfEmployeesBought() + 1) {
        return {};
    }
    const int price = garage::GarageInfo::Get().truckInfo->GetLowestPrice(garage::BusType::Economy);
    if (GarageSaveData::CanBuy()) {
        return Format("One more bus costs {0} or more.", GetPriceText(ItemBuyValueData::Cash(price)));
    }
    const company::SlotData* slot = FindBusSlotForSale();
    return slot ? Format("One more bus costs {0} or more, with its slot.",
                         GetPriceText(ItemBuyValueData::Cash(price + slot->itemBuyValueData.buyingValue)))
                : "Your garage has no slot for one more bus yet.";
}

} // namespace menus
