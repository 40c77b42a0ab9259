#include "game/menus/career/GiftBadges.h"

#include "engine/assets/Resources.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/player/PlayerData.h"
#include "game/career/store/StoreItems.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/ui/badges/NotificationDataSO.h"

using engine::Resources;
using ui::NotificationDataSO;

namespace menus {

void RefreshGiftBadges() {
    Resources::Load<NotificationDataSO>("Badges/DailyReward")
        ->SetHasNotification(career::DailyRewardSaveData::CanClaim());
    Resources::Load<NotificationDataSO>("Badges/Store")->SetHasNotification(career::Store::HasFreeItem());
    const auto wheel = Resources::Load<NotificationDataSO>("Badges/LuckySpin");
    career::PrizeWheel::RefreshDailySpins(wheel);
    wheel->SetHasNotification(career::PlayerData::Instance()->remainingSpinCount >= career::PrizeWheel::spinsADay);
}

} // namespace menus
