#include "game/menus/garage/BusSlots.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"

using career::ItemBuyValueData;
using career::PlayerData;
using career::SkillTreeInfoSO;
using career::SkillTreeSO;
using company::HeadQuartersLevelUpItem;
using engine::Format;
using garage::BusDeals;
using garage::GarageSaveData;

namespace menus {

// Null while the headquarters have no room for it.
static const company::SlotData* FindBusSlotForSale() {
    return BusDeals::FindLevelForNextSlot() ? nullptr : BusDeals::FindNextSlot();
}

// A skill opens one, too: null unless it does so sooner.
static const SkillTreeSO* FindSkillFor(const HeadQuartersLevelUpItem& level) {
    if (level.IsOpen()) {
        return nullptr;
    }
    const auto& skills = SkillTreeInfoSO::Get();
    for (const career::SkillTreeLevelGroupSO& group : skills.skillTreeLevelGroupSOs) {
        for (const SkillTreeSO& skill : group._skillTreeItems) {
            if (skill.GetSkillTree() == career::TypeOfSkillTree::Trucks_Count &&
                !career::SkillTreeData::IsBought(skill.skillTreeId)) {
                return group._level < level.requiredPlayerLevel ? &skill : nullptr;
            }
        }
    }
    return nullptr;
}

static std::string TellWhenItOpens(const HeadQuartersLevelUpItem& level) {
    std::string text = Format("The next one opens with headquarters level {0}, from Master Level {1} on", level.level,
                              level.requiredPlayerLevel);
    if (const SkillTreeSO* skill = FindSkillFor(level)) {
        text += Format(", or with a skill for {0}, from Master Level {1} on", GetPriceText(skill->itemBuyValueData),
                       SkillTreeInfoSO::Get().GetRequiredLevel(*skill));
    }
    if (PlayerData::Instance()->gameLevel < BusDeals::sellBusEnableLevel) {
        text += Format(". Buses can be sold from Master Level {0} on", BusDeals::sellBusEnableLevel);
    }
    return text + ".";
}

std::string TellOfLastBusSlot() {
    if (GarageSaveData::Instance()->currentlyOwnedTruckCount + 1 < GarageSaveData::GetNumberOfSlots()) {
        return {};
    }
    const HeadQuartersLevelUpItem* level = BusDeals::FindLevelForNextSlot();
    const company::SlotData* next = BusDeals::FindNextSlot();
    return "It takes your last free slot. " +
           (level  ? TellWhenItOpens(*level)
            : next ? Format("The next one costs {0}.", GetPriceText(next->itemBuyValueData))
                   : "There are no more.");
}

std::string TellOfSlotAfterNext() {
    const HeadQuartersLevelUpItem* level = BusDeals::FindLevelForNextSlot(1);
    return level ? TellWhenItOpens(*level) : "";
}

std::string TellOfMissingBusSlot() {
    const HeadQuartersLevelUpItem* level = BusDeals::FindLevelForMissingSlot();
    if (!level) {
        return {};
    }
    if (const SkillTreeSO* skill = FindSkillFor(*level)) {
        return skill->IsOpen()
                   ? Format("Next slot: a skill for {0}", GetPriceText(skill->itemBuyValueData))
                   : Format("Next slot: Master Level {0} (skill)", SkillTreeInfoSO::Get().GetRequiredLevel(*skill));
    }
    return level->IsOpen() ? Format("Next slot: HQ level {0}", level->level)
                           : Format("Next slot: Master Level {0}", level->requiredPlayerLevel);
}

bool IsMissingBusSlotSkill() {
    const HeadQuartersLevelUpItem* level = BusDeals::FindLevelForMissingSlot();
    const SkillTreeSO* skill = level ? FindSkillFor(*level) : nullptr;
    return skill && skill->IsOpen();
}

static std::string TellOfOneMoreBus() {
    const int price = garage::GarageInfo::Get().truckInfo->GetLowestPrice(garage::BusType::Economy);
    if (GarageSaveData::CanBuy()) {
        return Format("One more bus costs {0} or more.", GetPriceText(ItemBuyValueData::Cash(price)));
    }
    const company::SlotData* slot = FindBusSlotForSale();
    return slot ? Format("One more bus costs {0} or more, with its slot.",
                         GetPriceText(ItemBuyValueData::Cash(price + slot->itemBuyValueData.buyingValue)))
                : "Your garage is full. " + TellOfMissingBusSlot();
}

std::string TellOfBusForDriver() {
    const auto drivers = std::ssize(company::EmployeeSaveData::Instance()->employeeSaveDatas); // for one trip, too
    const auto free = GarageSaveData::Instance()->currentlyOwnedTruckCount - drivers;
    if (free > 1) {
        return {};
    }
    return (free == 1 ? "Your last free bus would leave with the driver.\n" : "You have no free bus for a driver.\n") +
           TellOfOneMoreBus();
}

} // namespace menus
