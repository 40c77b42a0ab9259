#include "game/menus/career/GiftBadges.h"

#include "engine/assets/Resources.h"
#include "engine/core/Guarded.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/player/PlayerData.h"
#include "game/career/skills/SkillTree.h"
#include "game/career/store/StoreItems.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/ui/badges/NotificationDataSO.h"

#include <algorithm>

using engine::Resources;
using ui::NotificationDataSO;

namespace menus {

static void Mark(NotificationDataSO& badge, bool hasNews) {
    if (badge.hasNotification != hasNews) { // each change is written to the disk
        badge.SetHasNotification(hasNews);
    }
}

static void MarkGift() {
    const auto gift = Resources::Load<NotificationDataSO>("Badges/DailyReward");
    Mark(*gift, career::DailyRewardSaveData::CanClaim());
    if (const int count = gift->hasNotification ? 1 : 0; gift->count != count) {
        gift->SetCount(count);
    }
}

static void MarkStore() { Mark(*Resources::Load<NotificationDataSO>("Badges/Store"), career::Store::HasFreeItem()); }

static void MarkDrivers() {
    Mark(*Resources::Load<NotificationDataSO>("Badges/Drivers"),
         std::ranges::any_of(company::EmployeeSaveData::Instance()->employeeSaveDatas,
                             &company::EmployeeSaveItem::HasFinished));
}

static bool CanBeLit(const career::SkillTreeSO& skill) {
    return !career::SkillTreeData::IsBought(skill.skillTreeId) && skill.IsDependencyItemBought() && skill.IsOpen() &&
           career::CurrencyHelper::CanBuy({skill.itemBuyValueData});
}

static void MarkSkills() {
    const auto& groups = career::SkillTreeInfoSO::Get().skillTreeLevelGroupSOs;
    Mark(*Resources::Load<NotificationDataSO>("Badges/Skills"), std::ranges::any_of(groups, [](const auto& group) {
        return std::ranges::any_of(group._skillTreeItems, &CanBeLit);
    }));
}

static void MarkWheel() {
    const auto wheel = Resources::Load<NotificationDataSO>("Badges/LuckySpin");
    career::PrizeWheel::RefreshDailySpins(wheel);
    Mark(*wheel, career::PlayerData::Instance()->remainingSpinCount >= career::PrizeWheel::spinsADay);
}

void RefreshGiftBadges() {
    for (void (*mark)() : {&MarkGift, &MarkStore, &MarkDrivers, &MarkSkills, &MarkWheel}) {
        engine::Guarded("a badge of the home screen", mark);
    }
}

} // namespace menus
