#pragma once
// LevelRewards: what a master level brings, and the tickets on which it stands.
//
//   for (const Level_RewardData& reward : GetLevelRewards(reached - 1, reached)) {
//       AddRewardTicket(row, reward);
//   }

#include "engine/ui/Image.h"
#include "game/career/player/AvatarID.h"
#include "game/garage/VehicleIds.h"
#include "game/ui/rewards/RewardCards.h"

#include <string>
#include <vector>

namespace menus {

struct Level_RewardData {
    ui::RewardType rewardType = ui::RewardType::Cash; // or Category; of chests also Gem and Consumable, which is a key
    std::string rewardName = {};
    std::string rewardDescription = {};
    engine::Ref<engine::Sprite> rewardIcon = {};
    std::vector<garage::VehicleID> trucks = {}; // each model of a class
    std::vector<career::AvatarID> faces = {};   // that the player may choose from then on
    bool isNew = false;
};

// Cash for the levels completed between the two, then classes of buses, and whatever else opens. Twice the last level
// is what that pays when it is completed once more.
std::vector<Level_RewardData> GetLevelRewards(int prevLevel, int nexLevel);

// A coloured stage with what it is, a line to tear off, and its name.
engine::SceneObject& AddRewardTicket(engine::SceneObject& row, const Level_RewardData& reward);

} // namespace menus
