#pragma once
// StoreItems: what the store sells: one currency for another, and a little of it for an advertisement every few hours.

#include "engine/assets/DataAsset.h"
#include "engine/core/DateTime.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/ui/rewards/RewardData.h"

#include <string>
#include <vector>

namespace career {

// What an item gives, and how it is paid.
GAME_ENUM(StoreProductItemEnum, int, Gems = 1, Cash = 2, WatchAds = 3, Key = 4)

struct StoreItemSO {
    std::int32_t itemQuantity = 0;
    float buyingValue = 0.0f;
    std::string purchaseId; // for reports; the player's record remembers by it when he last got a free one
    std::string titleName;
    StoreProductItemEnum givenItemType = StoreProductItemEnum::Cash;
    StoreProductItemEnum purchaseItemType = StoreProductItemEnum::Gems;
    std::int32_t refreshTime = 4; // hours between two advertisements
    RECORD(StoreItemSO, itemQuantity, buyingValue, purchaseId, titleName, givenItemType, purchaseItemType, refreshTime)

    // False for an item that takes an advertisement.
    static bool TryGetItemPurchaseItemData(const StoreItemSO& item, ItemBuyValueData& price);
    static bool TryGetItemGivenItemData(const StoreItemSO& item, ItemBuyValueData& given);
};

// The data asset "Career/Store".
class StoreItemInfoSO : public engine::DataAsset {
    DATA_ASSET(StoreItemInfoSO, DataAsset)

public:
    std::vector<StoreItemSO> _storeItems;
    FIELDS(_storeItems)

    static const StoreItemInfoSO& Get();
};

class Store {
public:
    // Both give the cards of what the player got. None when he couldn't pay, or the item isn't ready.
    static std::vector<ui::RewardData> Buy(const StoreItemSO& item, ICurrencyResolver& wallet,
                                           const std::function<void()>& explain);
    static std::vector<ui::RewardData> TakeFree(const StoreItemSO& item); // once the advertisement was seen

    static engine::TimeSpan GetWait(const StoreItemSO& item); // until it is ready again; zero when it is
    static bool HasFreeItem();
};

} // namespace career
