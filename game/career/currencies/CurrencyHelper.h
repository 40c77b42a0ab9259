#pragma once
// CurrencyHelper: checks, spends and grants amounts of money. The balances stand in the player's record and nowhere
// else; each change is saved at once and reported. Screens go through an ICurrencyResolver, which also shows it.

#include "game/career/currencies/ICurrencyResolver.h"

namespace career {

class CurrencyHelper {
public:
    using Items = ICurrencyResolver::Items;

    // 0 for currencies that the player never has.
    static int GetCurrency(ItemBuyValue currency);
    // The balances of the currencies that `items` name.
    static Items GetCurrency(const Items& items);

    // Several amounts of one currency count together.
    static bool CanBuy(const Items& items, ItemBuyValueData& insufficientItem);
    static bool CanBuy(const Items& items);
    // What is missing of each currency, in the order of the items.
    static Items GetDeficitCommodities(const Items& items);
    // The first of these; None and 0 when nothing is missing.
    static void GetDeficitInCommodity(const Items& items, ItemBuyValue& currency, int& amount);

    // Signs don't count: both change a balance by the size of the amount. What the balance doesn't cover isn't taken.
    static void Buy(const Items& items, const ResourceArg& arg);
    static void Add(const Items& items, const ResourceArg& arg);

    // Adds to the first amount of the same currency; a list without that stays as it is.
    static void AddBuyValueDataToList(Items& items, const ItemBuyValueData& item);
    static bool TryGetCurrency(const Items& items, ItemBuyValue currency, int& amount);
    static std::string GetCurrencyString(ItemBuyValue currency) { return std::string(engine::ToText(currency)); }
};

// The wallet without a screen. Resolvers of scenes derive from it and add what they show.
class CurrencyResolver : public ICurrencyResolver {
public:
    using ICurrencyResolver::Add;
    using ICurrencyResolver::Buy;
    using ICurrencyResolver::CanBuy;
    using ICurrencyResolver::TryBuy;

    bool CanBuy(const Items& items, ItemBuyValueData& insufficientItem) override;
    void Buy(const Items& items, const ResourceArg& arg) override;
    bool TryBuy(const Items& items, ItemBuyValueData& insufficientItem, const ResourceArg& arg) override;
    void Add(const Items& items, const ResourceArg& arg, Items& balances) override;
    int GetCommodityAmount(ItemBuyValue currency) override;
    void ResolveDeficitCommodities(const Items& items, Items& deficit) override;
    void InsufficientCash(int cashRequired, const std::string& actionLabel) override;
};

} // namespace career
