#pragma once
// CreditReward: the one door for all that the player is given. Money, experience, levels, things and whatever else is
// kept of it are written at once: when the game is killed at any moment, all of it is there after the next start, or
// nothing.
//
//   CreditReward({.amounts = {ItemBuyValueData::Cash(pay)},
//                 .experience = 10,
//                 .arg = ResourceArg::ItemTypeAndID("JobFinish", "QuickJob"),
//                 .alongside = [](PlayerData& player) { ++player.noOfTripFinishCount; }});
//
//   const Credited day = CreditReward({.amounts = row.amounts, .things = {{GiftKind::HomeState}}});
//   ShowReward(*GetScreenController(), day.cards); // the player collects what he has already

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/Gifts.h"

#include <functional>

namespace ui {
class CanvasScreenControllerSO;
}

namespace career {

struct Reward {
    ICurrencyResolver::Items amounts = {};
    int experience = 0;
    std::vector<Gift> things = {};
    ResourceArg arg = {};                          // what the money is for, in reports
    std::string experienceSource = "RideComplete"; // the same for the experience
    // What else changes: that it has been claimed. Another record than the player's takes part with its InOneWrite.
    std::function<void(PlayerData&)> alongside = {};
    bool openLevelupScreen = false; // else the menu shows it when it opens
};

struct Credited {
    bool isLevelUp = false;
    std::vector<ui::RewardData> cards = {}; // amounts, then things; what he couldn't have has none
};

Credited CreditReward(const Reward& reward);

// The card of an amount that he has already. `before` is what he had without it.
ui::RewardData MakeMoneyCard(const ItemBuyValueData& amount, int before);

// Opens the screen on which the player collects them. Coins fly to the top bar from there.
void ShowReward(ui::CanvasScreenControllerSO& screens, std::vector<ui::RewardData> cards);
// Without that screen: they fly from what the player has touched.
void FlyReward(std::vector<ui::RewardData> cards, engine::SceneObject& origin);

} // namespace career
