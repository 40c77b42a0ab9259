/*
 * Keeps a handful of balances in plain fields and answers price questions from them. Every look at
 * a balance goes through FindBalance, which turns a currency into a pointer to its field, or null
 * for one that isn't held. FindDeficit compares prices with those balances, and both CanBuy and
 * ResolveDeficitCommodities build on it; TryBuy is CanBuy followed by Buy. Purchases and additions
 * change only these fields, while GiveToPlayer is the one way from here into the player's record.
 */
#include "game/devtools/testground/menus/CurrencyResolverTester.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/menu/MainMenuController.h"

#include <algorithm>

using career::ItemBuyValue;
using career::ItemBuyValueData;
using career::PlayerData;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(CurrencyResolverTester)

void CurrencyResolverTester::GiveToPlayer() const {
    // Sets the four values within one write. Skill points aren't among them: they stay in this
    // wallet.
    PlayerData::InOneWrite([this] {
        const auto player = PlayerData::Instance();
        player->cash = cash;
        player->gems = gems;
        player->keys = keys;
        player->gameLevel = std::max(gameLevel, 1); // he begins at 1
    });
    // Comes after the write, so that the bar shows the new amounts.
    gameflow::MainMenuController::GetInstance()->UpdateTopBar(false);
}

// Gives the field's address, so that Buy and Add can change it in place. The pointer is good only
// as long as this component lives.
int* CurrencyResolverTester::FindBalance(ItemBuyValue currency) {
    switch (currency) {
    case ItemBuyValue::Cash:
        return &cash;
    case ItemBuyValue::Gems:
        return &gems;
    case ItemBuyValue::SkillPoint:
        return &skillPoints;
    case ItemBuyValue::Key:
        return &keys;
    default:
        return nullptr;
    }
}

int CurrencyResolverTester::GetCommodityAmount(ItemBuyValue currency) {
    const int* balance = FindBalance(currency);
    return balance ? *balance : 0;
}

// Lists what is missing, in the order of the prices: 250 cash asked and 100 held gives 150 cash. A
// price equal to the balance is met. A currency that isn't held counts as 0, so its whole price is
// missing.
static CurrencyResolverTester::Items FindDeficit(CurrencyResolverTester& wallet,
                                                 const CurrencyResolverTester::Items& items) {
    CurrencyResolverTester::Items deficit;
    for (const ItemBuyValueData& item : items) {
        const int held = wallet.GetCommodityAmount(item.itemBuyValue);
        if (held < item.buyingValue) {
            deficit.push_back({item.buyingValue - held, item.itemBuyValue});
        }
    }
    return deficit;
}

bool CurrencyResolverTester::CanBuy(const Items& items, ItemBuyValueData& insufficientItem) {
    const Items deficit = FindDeficit(*this, items);
    // Set in both cases, so the caller never reads an old value: the first shortage if there is
    // one, else 0 gems.
    insufficientItem = deficit.empty() ? ItemBuyValueData::Gems(0) : deficit.front();
    return deficit.empty();
}

void CurrencyResolverTester::Buy(const Items& items, const career::ResourceArg& /*arg*/) {
    for (const ItemBuyValueData& item : items) {
        // A price in a currency that isn't held is passed over without a word.
        if (int* balance = FindBalance(item.itemBuyValue)) {
            *balance -= item.buyingValue;
        }
    }
}

bool CurrencyResolverTester::TryBuy(const Items& items, ItemBuyValueData& insufficientItem,
                                    const career::ResourceArg& arg) {
    // All prices are checked before the first is taken, so a refusal leaves every balance as it
    // was.
    if (!CanBuy(items, insufficientItem)) {
        return false;
    }
    Buy(items, arg);
    return true;
}

void CurrencyResolverTester::Add(const Items& items, const career::ResourceArg& /*arg*/, Items& balances) {
    for (const ItemBuyValueData& item : items) {
        if (int* balance = FindBalance(item.itemBuyValue)) {
            *balance += item.buyingValue;
            // Reports the new balance, not the amount added: 10 and then 20 cash on top of 100
            // give 110 and 130. Entries are appended to what the caller's list holds, and
            // currencies that aren't held get none.
            balances.push_back({*balance, item.itemBuyValue});
        }
    }
}

// Replaces what was in the caller's list and writes it to the log. It makes up for nothing: no
// balance changes.
void CurrencyResolverTester::ResolveDeficitCommodities(const Items& items, Items& deficit) {
    deficit = FindDeficit(*this, items);
    std::string text = "The deficit commodities are ";
    for (const ItemBuyValueData& item : deficit) {
        text += "\n" + std::string(engine::ToText(item.itemBuyValue)) + " " + std::to_string(item.buyingValue);
    }
    GameDebug::Log(text);
}

void CurrencyResolverTester::InsufficientCash(int /*cashRequired*/, const std::string& /*actionLabel*/) {
    GameDebug::Log("Insufficient cash");
}

} // namespace devtools
