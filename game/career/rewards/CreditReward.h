#pragma once
// CreditReward: pays out what belongs together. Money, experience, levels and whatever else the player's record keeps
// of it are written at once: when the game is killed at any moment, all of it is there after the next start, or
// nothing.
//
//   CreditReward({.amounts = {ItemBuyValueData::Cash(pay)},
//                 .experience = 10,
//                 .arg = ResourceArg::ItemTypeAndID("JobFinish", "QuickJob"),
//                 .alongside = [](PlayerData& player) { ++player.noOfTripFinishCount; }});

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/player/PlayerData.h"

#include <functional>

namespace career {

struct Reward {
    ICurrencyResolver::Items amounts = {};
    int experience = 0;
    ResourceArg arg = {};                            // what the money is for, in reports
    std::string experienceSource = "RideComplete";   // the same for the experience
    std::function<void(PlayerData&)> alongside = {}; // what else changes in the record
    bool openLevelupScreen = false;                  // else the menu shows it when it opens
};

// Returns whether a level was gained.
bool CreditReward(const Reward& reward);

} // namespace career
