#include "game/career/store/StoreItems.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/time/WrongClock.h"

#include <algorithm>

using engine::StoredSettings;
using engine::TimeSpan;
using engine::WallClock;

namespace career {

DATA_ASSET_CODE(StoreItemInfoSO)

const StoreItemInfoSO& StoreItemInfoSO::Get() { return *engine::Resources::Load<StoreItemInfoSO>("Career/Store"); }

static bool TryGetAmount(StoreProductItemEnum type, std::int32_t value, ItemBuyValueData& amount) {
    switch (type) {
    case StoreProductItemEnum::Gems:
        amount = ItemBuyValueData::Gems(value);
        return true;
    case StoreProductItemEnum::Cash:
        amount = ItemBuyValueData::Cash(value);
        return true;
    case StoreProductItemEnum::Key:
        amount = ItemBuyValueData::Key(value);
        return true;
    default:
        amount = {};
        return false;
    }
}

bool StoreItemSO::TryGetItemPurchaseItemData(const StoreItemSO& item, ItemBuyValueData& price) {
    return TryGetAmount(item.purchaseItemType, static_cast<std::int32_t>(item.buyingValue), price);
}

bool StoreItemSO::TryGetItemGivenItemData(const StoreItemSO& item, ItemBuyValueData& given) {
    return TryGetAmount(item.givenItemType, item.itemQuantity, given);
}

static std::vector<ui::RewardData> Give(const StoreItemSO& item) {
    ItemBuyValueData given;
    return StoreItemSO::TryGetItemGivenItemData(item, given)
               ? CreditReward({.amounts = {given}, .arg = ResourceArg::ItemTypeAndID("StoreBuy", item.purchaseId)})
                     .cards
               : std::vector<ui::RewardData>();
}

std::vector<ui::RewardData> Store::Buy(const StoreItemSO& item, ICurrencyResolver& wallet,
                                       const std::function<void()>& explain) {
    std::vector<ui::RewardData> cards;
    ItemBuyValueData price;
    if (StoreItemSO::TryGetItemPurchaseItemData(item, price)) {
        wallet.TrySell(price, ResourceArg::ItemTypeAndID("StoreBuy", item.purchaseId), [&] { cards = Give(item); },
                       {.context = "store", .explain = explain});
    }
    return cards;
}

// --- For an advertisement ---

std::vector<ui::RewardData> Store::TakeFree(const StoreItemSO& item) {
    if (item.purchaseItemType != StoreProductItemEnum::WatchAds || GetWait(item).ticks > 0) {
        return {};
    }
    StoredSettings::SetText(item.purchaseId, WallClock::GetNow().ToIsoText());
    StoredSettings::Save();
    return Give(item);
}

TimeSpan Store::GetWait(const StoreItemSO& item) {
    engine::DateTime watched;
    if (!engine::DateTime::TryParse(StoredSettings::GetText(item.purchaseId), watched) ||
        foundation::IsFromWrongClock(watched)) {
        return {};
    }
    const TimeSpan left = watched - WallClock::GetNow().AddHours(-item.refreshTime);
    return left.ticks > 0 ? left : TimeSpan();
}

bool Store::HasFreeItem() {
    return std::ranges::any_of(StoreItemInfoSO::Get()._storeItems, [](const StoreItemSO& item) {
        return item.purchaseItemType == StoreProductItemEnum::WatchAds && GetWait(item).ticks == 0;
    });
}

} // namespace career
