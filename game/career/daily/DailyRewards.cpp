#include "game/career/daily/DailyRewards.h"

#include "engine/assets/Resources.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/time/SteadyClock.h"
#include "game/ui/Icons.h"
#include "game/ui/badges/NotificationDataSO.h"

#include <algorithm>

using foundation::SteadyClock;

namespace career {

DATA_ASSET_CODE(DailyRewardsInfoSO)

static constexpr double hoursBetween = 12.0;

const DailyRewardsInfoSO& DailyRewardsInfoSO::Get() {
    return *engine::Resources::Load<DailyRewardsInfoSO>("Career/DailyRewards");
}

const DailyRewardItemSO* DailyRewardsInfoSO::TryGetDailyRewardItemSO(DayIndex day) const {
    const auto row = std::ranges::find(dailyRewardItems, day, &DailyRewardItemSO::dayIndex);
    return row != dailyRewardItems.end() ? &*row : nullptr;
}

void DailyRewardSaveData::Check(foundation::RecordCheck& check) {
    check.Member("dayToBeClaimed", dayToBeClaimed, DayIndex::One);
    if (dayToBeClaimed == DayIndex::None) {
        dayToBeClaimed = DayIndex::One;
        check.Report("dayToBeClaimed", "None", "One");
    }
    SteadyClock::Check(check, "nextClaimTime", nextClaimTime, hoursBetween);
}

bool DailyRewardSaveData::IsLastDayYetToBeClaimed() {
    const auto& days = DailyRewardsInfoSO::Get().dailyRewardItems;
    return !days.empty() && days.back().dayIndex >= Instance()->dayToBeClaimed;
}

engine::TimeSpan DailyRewardSaveData::GetWait() { return Instance()->nextClaimTime - SteadyClock::GetUtcNow(); }

std::vector<ui::RewardData> DailyRewardSaveData::Claim() {
    const DailyRewardItemSO* gift = DailyRewardsInfoSO::Get().TryGetDailyRewardItemSO(Instance()->dayToBeClaimed);
    if (!gift || !CanClaim()) {
        return {};
    }
    const auto goOn = [](PlayerData&) {
        InOneWrite([] {
            const auto record = Instance();
            record->dayToBeClaimed = static_cast<DayIndex>(static_cast<int>(record->dayToBeClaimed) + 1);
            if (IsLastDayYetToBeClaimed()) {
                record->nextClaimTime = SteadyClock::GetUtcNow().AddHours(hoursBetween);
            }
        });
        MilestoneManager::OnTaskCompleted.Raise(TaskType::ClaimDailyReward, 1);
    };
    Credited credited =
        CreditReward({.amounts = gift->itemBuyValue, .arg = ResourceArg::ItemType("DailyReward"), .alongside = goOn});
    if (!gift->stickerType.empty()) {
        credited.cards.push_back({.rewardType = ui::RewardType::Category,
                                  .rewardName = "Festival sticker",
                                  .rewardDescription = "For all your buses: Customize, Sticker",
                                  .rewardIcon = ui::GetIcon(ui::Icon::Star)});
    }
    const ItemBuyValueData first = gift->itemBuyValue.empty() ? ItemBuyValueData::Cash(0) : gift->itemBuyValue.front();
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RewardGrantedEventArgs{.rewardSource = "daily",
                                          .rewardType = first.itemBuyValue == ItemBuyValue::Gems ? "gem" : "cash",
                                          .rewardAmount = static_cast<double>(first.buyingValue),
                                          .result = "claimed"});
    engine::Resources::Load<ui::NotificationDataSO>("Badges/DailyReward")->SetCount(0);
    return std::move(credited.cards);
}

void DailyRewardSaveData::ValidateOnlineData(const DailyRewardSaveData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    Load();
    const auto own = Instance();
    own->dayToBeClaimed = std::max(own->dayToBeClaimed, cloudCopy->dayToBeClaimed);
    own->nextClaimTime = std::max(own->nextClaimTime, cloudCopy->nextClaimTime);
    Save();
}

} // namespace career
