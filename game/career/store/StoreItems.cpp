#include "game/career/store/StoreItems.h"

#include "engine/assets/Resources.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/time/SteadyClock.h"

#include <algorithm>

using engine::TimeSpan;
using foundation::SteadyClock;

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

static std::vector<ui::RewardData> Give(const StoreItemSO& item,
                                        const std::function<void(PlayerData&)>& alongside = {}) {
    ItemBuyValueData given;
    return StoreItemSO::TryGetItemGivenItemData(item, given)
               ? CreditReward({.amounts = {given},
                               .arg = ResourceArg::ItemTypeAndID("StoreBuy", item.purchaseId),
                               .alongside = alongside})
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
    return Give(item, [&item](PlayerData& player) {
        std::erase_if(player.freeItems, [&item](const auto& one) { return one.purchaseId == item.purchaseId; });
        player.freeItems.push_back({item.purchaseId, SteadyClock::GetUtcNow()});
    });
}

TimeSpan Store::GetWait(const StoreItemSO& item) {
    const auto& taken = PlayerData::Instance()->freeItems;
    const auto last = std::ranges::find(taken, item.purchaseId, &FreeItemSaveData::purchaseId);
    return last != taken.end()
               ? std::max(last->takenAt - SteadyClock::GetUtcNow().AddHours(-item.refreshTime), TimeSpan())
               : TimeSpan();
}

bool Store::HasFreeItem() {
    return std::ranges::any_of(StoreItemInfoSO::Get()._storeItems, [](const StoreItemSO& item) {
        return item.purchaseItemType == StoreProductItemEnum::WatchAds && GetWait(item).ticks == 0;
    });
}

} // namespace career
