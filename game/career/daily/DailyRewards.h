#pragma once
// Daily rewards: seven gifts, one after the other, at least twelve hours apart. Days without a visit reset nothing.

#include "engine/assets/DataAsset.h"
#include "engine/core/DateTime.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/foundation/saving/SaveRecord.h"
#include "game/ui/rewards/RewardData.h"

#include <vector>

namespace career {

GAME_ENUM(DayIndex, int, None, One, Two, Three, Four, Five, Six, Seven, Collected)

struct DailyRewardItemSO {
    DayIndex dayIndex = DayIndex::None;
    std::vector<ItemBuyValueData> itemBuyValue;
    std::string stickerType; // that all his buses may wear then, as the garage's catalogues call it; most days none
    RECORD(DailyRewardItemSO, dayIndex, itemBuyValue, stickerType)
};

// The data asset "Career/DailyRewards".
class DailyRewardsInfoSO : public engine::DataAsset {
    DATA_ASSET(DailyRewardsInfoSO, DataAsset)

public:
    std::vector<DailyRewardItemSO> dailyRewardItems; // in the order of their days
    FIELDS(dailyRewardItems)

    static const DailyRewardsInfoSO& Get();
    const DailyRewardItemSO* TryGetDailyRewardItemSO(DayIndex day) const; // null when there is none
};

struct DailyRewardSaveData : foundation::SaveRecord<DailyRewardSaveData> {
    static constexpr RecordFile file{Slot::DailyRewardSaveData, 2025, "the first of the seven gifts"};

    DayIndex dayToBeClaimed = DayIndex::One;
    engine::DateTime nextClaimTime = engine::DateTime::FromDate(2000, 1, 1); // UTC
    RECORD(DailyRewardSaveData, dayToBeClaimed, nextClaimTime)

    void Check(foundation::RecordCheck& check);

    static bool IsLastDayYetToBeClaimed(); // a gift is left, now or later
    static engine::TimeSpan GetWait();     // until the next one; not above zero when it can be had
    static bool CanClaim() { return IsLastDayYetToBeClaimed() && GetWait().ticks <= 0; }
    // The cards of what he got. Nothing before its time, as for the second of two taps.
    static std::vector<ui::RewardData> Claim();

    // Takes over what another device of the same player has claimed. Null changes nothing.
    static void ValidateOnlineData(const DailyRewardSaveData* cloudCopy);
};

} // namespace career
