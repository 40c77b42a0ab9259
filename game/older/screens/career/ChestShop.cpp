/*
 * Shows the chests of ChestInfo as cards and opens the chosen one. A card's number is its index in
 * chestSOs, so Describe has to list them in that order for Act to open the right one. What TryOpen
 * returns goes on to today's reward screen.
 */
#include "game/older/screens/career/ChestShop.h"

#include "game/career/currencies/PriceText.h"
#include "game/career/rewards/RandomDrops.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/career/ChestRewardScreen.h"

using career::ChestInfo;
using career::ChestSO;

namespace older {

COMPONENT_CODE(ChestShop)

static const ChestSO& GetChest(int card) { return ChestInfo::Get().chestSOs.at(static_cast<std::size_t>(card)); }

// What may be in it.
static std::vector<OlderFact> GetContents(const ChestSO& chest) {
    // The shares come first, then the random drops, each with its item written as a price.
    std::vector<OlderFact> contents;
    for (const career::PossiblityCurrencyData& share : chest.shares.possibleCurrencyDatas) {
        contents.push_back({"Several times", GetPriceText(share.item)});
    }
    for (const career::RandomRewardData& drop : chest.drops.randomRewardDatas) {
        // A drop rate of 49 reads "With luck", one of 50 "Likely".
        contents.push_back({drop.dropRate < 50 ? "With luck" : "Likely", GetPriceText(drop.item)});
    }
    return contents;
}

OlderView ChestShop::Describe() const {
    // Without a chosen card the number is below zero, and the first chest stands in. An empty list
    // of chests makes at() throw.
    const ChestSO& chest = GetChest(std::max(GetCard(), 0));
    OlderView view{.heading = chest.name, .facts = GetContents(chest), .price = chest.price, .action = "Open"};
    for (const ChestSO& each : ChestInfo::Get().chestSOs) {
        view.cards.push_back({.picture = ui::Icon::Gift, .title = each.name, .note = GetPriceText(each.price)});
    }
    return view;
}

void ChestShop::Act() {
    const career::ChestType chest = GetChest(std::max(GetCard(), 0)).chestType;
    std::vector<ui::RewardData> cards = ChestInfo::Get().TryOpen(chest, *gameflow::MainMenuController::GetInstance());
    // No rewards means that there is nothing to reveal, so the shop stays as it is.
    if (!cards.empty()) {
        menus::ChestRewardScreen::Show(*GetScreenController(),
                                       {.chest = chest, .startFill = 1, .cards = std::move(cards)});
    }
}

} // namespace older
