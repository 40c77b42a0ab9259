/*
 * Works out the raised reward of a boosted job. Resolve applies the chosen rule, and GetReward
 * rounds the result and then holds it above the lower bounds.
 */
#include "game/jobs/economy/AdJobBoostConfig.h"

#include <algorithm>

namespace jobs {

// With an own reward of 1000, a highest of 3000 and the default multipliers, the three rules give
// 1500, 4500 and 6500.
float AdJobBoostConfig::Resolve(float ownReward, float highestOnList) const {
    float reward = ownReward;
    switch (rule) {
    case AdJobRewardMode::MultiplyOwnReward:
        reward = ownReward * multiplier;
        break;
    case AdJobRewardMode::HighestRewardTimes:
        reward = highestOnList * multiplier;
        break;
    case AdJobRewardMode::OwnPlusHighest:
        reward = ownMultiplier * ownReward + multiplier * highestOnList;
        break;
    }
    return reward > 0.0f ? reward : ownReward;
}

float AdJobBoostConfig::GetReward(float ownReward, float highestOnList, JobRewardRounding rounding) const {
    const int reward = JobRewardUtils::ApplyRounding(Resolve(ownReward, highestOnList), rounding);
    // The bounds follow the rounding, so rounding down can't undercut them.
    return std::max(ownReward, static_cast<float>(std::max(reward, minReward)));
}

bool AdJobBoostConfig::IsMisconfigured() const {
    return multiplier <= 0.0f || (rule == AdJobRewardMode::HighestRewardTimes && multiplier <= 1.0f);
}

} // namespace jobs
