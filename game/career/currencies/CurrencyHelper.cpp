#include "game/career/currencies/CurrencyHelper.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

using analytics::CurrencyFlowEventArgs;
using analytics::ResourceEventArgs;
using analytics::ResourceFlowType;

namespace career {

using Items = CurrencyHelper::Items;

static std::int32_t ToAmount(std::int64_t amount) {
    return static_cast<std::int32_t>(std::min<std::int64_t>(amount, std::numeric_limits<std::int32_t>::max()));
}

int CurrencyHelper::GetCurrency(ItemBuyValue currency) {
    const auto player = PlayerData::Instance();
    switch (currency) {
    case ItemBuyValue::Gems:
        return player->gems;
    case ItemBuyValue::Cash:
        return player->cash;
    case ItemBuyValue::SkillPoint:
        return player->skillPoints;
    case ItemBuyValue::Key:
        return player->keys;
    default:
        return 0;
    }
}

Items CurrencyHelper::GetCurrency(const Items& items) {
    Items balances;
    for (const ItemBuyValueData& item : items) {
        balances.push_back({GetCurrency(item.itemBuyValue), item.itemBuyValue});
    }
    return balances;
}

// --- Is there enough? ---

Items CurrencyHelper::GetDeficitCommodities(const Items& items) {
    struct Sum {
        ItemBuyValue currency;
        std::int64_t amount;
    };

    std::vector<Sum> sums;
    for (const ItemBuyValueData& item : items) {
        const auto sum = std::ranges::find(sums, item.itemBuyValue, &Sum::currency);
        if (sum != sums.end()) {
            sum->amount += item.buyingValue;
        } else {
            sums.push_back({item.itemBuyValue, item.buyingValue});
        }
    }
    Items deficit;
    for (const Sum& sum : sums) {
        const std::int64_t missing = sum.amount - GetCurrency(sum.currency);
        if (missing > 0) {
            deficit.push_back({ToAmount(missing), sum.currency});
        }
    }
    return deficit;
}

bool CurrencyHelper::CanBuy(const Items& items, ItemBuyValueData& insufficientItem) {
    const Items deficit = GetDeficitCommodities(items);
    insufficientItem = deficit.empty() ? ItemBuyValueData::Gems(0) : deficit.front();
    return deficit.empty();
}

bool CurrencyHelper::CanBuy(const Items& items) { return GetDeficitCommodities(items).empty(); }

void CurrencyHelper::GetDeficitInCommodity(const Items& items, ItemBuyValue& currency, int& amount) {
    const Items deficit = GetDeficitCommodities(items);
    currency = deficit.empty() ? ItemBuyValue::None : deficit.front().itemBuyValue;
    amount = deficit.empty() ? 0 : deficit.front().buyingValue;
}

// --- Money that comes and goes ---

static void Report(const ItemBuyValueData& item, bool isEarned, const ResourceArg& arg) {
    auto& manager = analytics::AnalyticsManagerWrapper::GetInstance();
    const std::string currency = CurrencyHelper::GetCurrencyString(item.itemBuyValue);
    const float amount = std::abs(static_cast<float>(item.buyingValue));
    manager.LogEvent(ResourceEventArgs::Log(isEarned ? ResourceFlowType::Source : ResourceFlowType::Sink, currency,
                                            amount, arg.itemType, arg.itemID));
    manager.LogEvent(CurrencyFlowEventArgs{.isEarned = isEarned,
                                           .currencyType = currency,
                                           .amount = amount,
                                           .itemType = arg.itemType,
                                           .itemId = arg.itemID,
                                           .masterLevel = PlayerData::Instance()->gameLevel});
}

void CurrencyHelper::Buy(const Items& items, const ResourceArg& arg) {
    PlayerData::InOneWrite([&] {
        for (const ItemBuyValueData& item : items) {
            const int before = GetCurrency(item.itemBuyValue);
            PlayerData::UpdateCurrency(item, false);
            const int taken = before - GetCurrency(item.itemBuyValue);
            if (taken == 0) {
                continue; // what wasn't paid isn't booked either
            }
            if (item.itemBuyValue == ItemBuyValue::Cash) {
                PlayerStatsData::UpdateMoneyEarned(static_cast<float>(taken));
            }
            Report(item, false, arg);
        }
    });
}

void CurrencyHelper::Add(const Items& items, const ResourceArg& arg) {
    PlayerData::InOneWrite([&] {
        for (const ItemBuyValueData& item : items) {
            PlayerData::UpdateCurrency(item, true);
            Report(item, true, arg);
        }
    });
}

// --- Lists of amounts ---

void CurrencyHelper::AddBuyValueDataToList(Items& items, const ItemBuyValueData& item) {
    const auto found = std::ranges::find(items, item.itemBuyValue, &ItemBuyValueData::itemBuyValue);
    if (found != items.end()) {
        found->buyingValue = ToAmount(std::int64_t(found->buyingValue) + item.buyingValue);
    }
}

bool CurrencyHelper::TryGetCurrency(const Items& items, ItemBuyValue currency, int& amount) {
    const auto found = std::ranges::find(items, currency, &ItemBuyValueData::itemBuyValue);
    amount = found != items.end() ? found->buyingValue : 0;
    return found != items.end();
}

// --- The wallet without a screen ---

bool CurrencyResolver::CanBuy(const Items& items, ItemBuyValueData& insufficientItem) {
    return CurrencyHelper::CanBuy(items, insufficientItem);
}

void CurrencyResolver::Buy(const Items& items, const ResourceArg& arg) { CurrencyHelper::Buy(items, arg); }

bool CurrencyResolver::TryBuy(const Items& items, ItemBuyValueData& insufficientItem, const ResourceArg& arg) {
    if (!CanBuy(items, insufficientItem)) {
        return false;
    }
    Buy(items, arg);
    return true;
}

void CurrencyResolver::Add(const Items& items, const ResourceArg& arg, Items& balances) {
    CurrencyHelper::Add(items, arg);
    balances = CurrencyHelper::GetCurrency(items);
}

int CurrencyResolver::GetCommodityAmount(ItemBuyValue currency) { return CurrencyHelper::GetCurrency(currency); }

void CurrencyResolver::ResolveDeficitCommodities(const Items& items, Items& deficit) {
    deficit = CurrencyHelper::GetDeficitCommodities(items);
}

void CurrencyResolver::InsufficientCash(int /*cashRequired*/, const std::string& /*actionLabel*/) {}

} // namespace career
