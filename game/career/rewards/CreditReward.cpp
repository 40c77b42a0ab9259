#include "game/career/rewards/CreditReward.h"

#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/levels/LevelSystemSO.h"

namespace career {

bool CreditReward(const Reward& reward) {
    LevelSystemSO& levels = LevelSystemSO::Get();
    ExpAddEventData gained;
    PlayerData::InOneWrite([&] {
        if (reward.alongside) {
            reward.alongside(*PlayerData::Instance());
        }
        CurrencyHelper::Add(reward.amounts, reward.arg);
        if (reward.experience != 0) {
            gained = levels.GainExp(reward.experience, reward.experienceSource);
        }
    });
    if (reward.experience != 0) {
        levels.Announce(gained, reward.openLevelupScreen); // what it opens finds everything written
    }
    return gained.isLevelUp;
}

} // namespace career
