#pragma once
// AdJobBoostConfig: which job of a board pays more for an advertisement, and how much more.

#include "engine/core/Fields.h"
#include "game/jobs/economy/JobRewardUtils.h"

namespace jobs {

GAME_ENUM(AdJobPickMode, int, LowestReward, HighestReward)
GAME_ENUM(AdJobRewardMode, int, MultiplyOwnReward, HighestRewardTimes, OwnPlusHighest)

struct AdJobBoostConfig {
    AdJobPickMode pick = AdJobPickMode::LowestReward;
    AdJobRewardMode rule = AdJobRewardMode::MultiplyOwnReward;
    float multiplier = 1.5f;    // of its own reward, or else of the highest one on the list
    float ownMultiplier = 2.0f; // of its own reward, for OwnPlusHighest
    std::int32_t minReward = 0; // cash
    RECORD(AdJobBoostConfig, pick, rule, multiplier, ownMultiplier, minReward)

    // Never nothing: then the job keeps its own reward.
    float Resolve(float ownReward, float highestOnList) const;
    // In hundreds, and never less than the job paid before.
    float GetReward(float ownReward, float highestOnList, JobRewardRounding rounding) const;
    bool IsMisconfigured() const; // it couldn't pay more
};

} // namespace jobs
