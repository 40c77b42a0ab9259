#pragma once
// CurrencyResolverTester: a small wallet of its own, for screens and systems that are given one. Nothing of it is kept.
// Screens of the menu ask the menu's wallet: for those GiveToPlayer writes the same amounts into his record.

#include "engine/scene/Component.h"
#include "game/career/currencies/ICurrencyResolver.h"

namespace devtools {

class CurrencyResolverTester : public engine::Component, public career::ICurrencyResolver {
    COMPONENT(CurrencyResolverTester, Component)

public:
    int cash = 100;
    int gems = 1;
    int gameLevel = 0; // the player's
    int skillPoints = 8;
    int keys = 2;
    FIELDS(cash, gems, gameLevel, skillPoints, keys)

    void GiveToPlayer() const;

    using ICurrencyResolver::Add;
    using ICurrencyResolver::Buy;
    using ICurrencyResolver::CanBuy;
    using ICurrencyResolver::TryBuy;
    // Each price is compared by itself.
    bool CanBuy(const Items& items, career::ItemBuyValueData& insufficientItem) override;
    // Without asking: a balance may fall below 0.
    void Buy(const Items& items, const career::ResourceArg& arg) override;
    bool TryBuy(const Items& items, career::ItemBuyValueData& insufficientItem,
                const career::ResourceArg& arg) override;
    void Add(const Items& items, const career::ResourceArg& arg, Items& balances) override;
    int GetCommodityAmount(career::ItemBuyValue currency) override; // 0 of those that it doesn't hold
    void ResolveDeficitCommodities(const Items& items, Items& deficit) override;
    void InsufficientCash(int cashRequired, const std::string& actionLabel) override;

private:
    int* FindBalance(career::ItemBuyValue currency); // null when it doesn't hold any
};

} // namespace devtools
