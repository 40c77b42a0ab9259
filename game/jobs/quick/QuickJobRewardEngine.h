#pragma once
// QuickJobRewardEngine: what the quick jobs of a new board pay. Lives as long as its board is being made.
//
// Tiered: longer ways pay more, and more for each km. Equal: a few values, drawn once, are dealt to each length, so
// that all of them pay alike.

#include "game/jobs/quick/QuickJobConfigSO.h"

namespace jobs {

class QuickJobRewardEngine {
public:
    QuickJobRewardEngine(const QuickJobConfigSO& config, QuickJobRewardMode mode);

    // One for each ride of this many tiles, in whole hundreds.
    std::vector<int> BuildCategoryRewards(DistanceType category, const std::vector<int>& terrainPerSlot) const;
    int ComputeTieredReward(DistanceType category, int noOfTerrains) const;

    std::string Describe() const; // for the log

private:
    void RollSharedSet();

    const QuickJobConfigSO& _config;
    QuickJobRewardMode _mode;
    std::vector<int> _sharedSet;
};

} // namespace jobs
