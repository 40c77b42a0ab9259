#pragma once
// ICurrencyResolver: the wallet, for screens and systems that spend and earn without knowing which scene they run in.
//
//   wallet.TrySell<HeadQuartersSaveData>(ItemBuyValueData::Cash(2500), ResourceArg::ItemType("CityBuy"), [] { ... });
//   wallet.Add({ItemBuyValueData::Cash(1000), ItemBuyValueData::Gems(2)}, ResourceArg::ItemType("DailyReward"));
//
// The menu and the ride have resolvers of their own, which also show on their top bars what has changed. They derive
// from CurrencyResolver, which does all but that.

#include "game/career/currencies/Sale.h"
#include "game/career/player/PlayerData.h"

#include <functional>
#include <string>
#include <vector>

namespace career {

class ICurrencyResolver {
public:
    using Items = std::vector<ItemBuyValueData>;

    virtual ~ICurrencyResolver() = default;

    // The one door for all that the player buys. Pays for what `handOver` does, which changes these records besides his
    // own, in one write: nobody pays for what he doesn't get. A player who can't pay is told what he lacks.
    template <class... Records>
    bool TrySell(const ItemBuyValueData& price, const ResourceArg& arg, const std::function<void()>& handOver,
                 const SaleNotes& notes = {}) {
        if (IsRefused(price, arg, notes)) {
            return false;
        }
        InOneWrite([&] {
            PlayerData::InOneWriteWith<Records...>([&] {
                handOver();
                Buy(price, arg);
                TellSold({price, arg, notes}); // what counts for his career is written with it
            });
        });
        return true;
    }

    // --- What it is made of ---

    // When not, `insufficientItem` says what is missing first, and how much of it.
    virtual bool CanBuy(const Items& items, ItemBuyValueData& insufficientItem) = 0;
    // Takes the money. Ask before whether there is enough: nothing is taken of a currency that doesn't suffice.
    virtual void Buy(const Items& items, const ResourceArg& arg) = 0;
    // Both.
    virtual bool TryBuy(const Items& items, ItemBuyValueData& insufficientItem, const ResourceArg& arg) = 0;
    // `balances` are the new ones of the currencies that were added to.
    virtual void Add(const Items& items, const ResourceArg& arg, Items& balances) = 0;

    // What else this wallet's scene writes together with a purchase: the ride, where it stands.
    virtual void InOneWrite(const std::function<void()>& purchase) { purchase(); }

    virtual int GetCommodityAmount(ItemBuyValue currency) = 0;
    // What is missing of each currency. The menu also tells the player.
    virtual void ResolveDeficitCommodities(const Items& items, Items& deficit) = 0;
    // Tells the player that he has too little cash for `actionLabel`, where there is a way to tell him.
    virtual void InsufficientCash(int cashRequired, const std::string& actionLabel) = 0;

    // --- The same for callers who want to know less, or have one amount ---

    bool CanBuy(const Items& items) {
        ItemBuyValueData ignored;
        return CanBuy(items, ignored);
    }
    bool TryBuy(const Items& items, const ResourceArg& arg) {
        ItemBuyValueData ignored;
        return TryBuy(items, ignored, arg);
    }
    void Add(const Items& items, const ResourceArg& arg) {
        Items ignored;
        Add(items, arg, ignored);
    }
    void Buy(const ItemBuyValueData& item, const ResourceArg& arg) { Buy(Items{item}, arg); }
    bool TryBuy(const ItemBuyValueData& item, const ResourceArg& arg) { return TryBuy(Items{item}, arg); }
    void Add(const ItemBuyValueData& item, const ResourceArg& arg) { Add(Items{item}, arg); }
    // The new balance.
    void Add(const ItemBuyValueData& item, const ResourceArg& arg, ItemBuyValueData& balance) {
        Items balances;
        Add(Items{item}, arg, balances);
        balance = balances.empty() ? ItemBuyValueData::Gems(0) : balances.front();
    }

private:
    bool IsRefused(const ItemBuyValueData& price, const ResourceArg& arg, const SaleNotes& notes);
    static void TellSold(const Sale& sale);
};

} // namespace career
