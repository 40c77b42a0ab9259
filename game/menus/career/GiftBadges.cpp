#include "game/menus/career/GiftBadges.h"

#include "engine/assets/Resources.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/player/PlayerData.h"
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

void RefreshGiftBadges() {
    const auto gift = Resources::Load<NotificationDataSO>("Badges/DailyReward");
    Mark(*gift, career::DailyRewardSaveData::CanClaim());
    if (const int count = gift->hasNotification ? 1 : 0; gift->count != count) {
        gift->SetCount(count);
    }
    Mark(*Resources::Load<NotificationDataSO>("Badges/Store"), career::Store::HasFreeItem());
    Mark(*Resources::Load<NotificationDataSO>("Badges/Drivers"),
         std::ranges::any_of(company::EmployeeSaveData::Instance()->employeeSaveDatas,
                             &company::EmployeeSaveItem::HasFinished));
    const auto wheel = Resources::Load<NotificationDataSO>("Badges/LuckySpin");
    career::PrizeWheel::RefreshDailySpins(wheel);
    Mark(*wheel, career::PlayerData::Instance()->remainingSpinCount >= career::PrizeWheel::spinsADay);
}

} // namespace menus
