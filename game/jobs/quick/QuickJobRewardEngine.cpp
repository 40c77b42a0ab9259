/*
 * Works out one reward for each card of a category. In Tiered mode each reward is computed from
 * the tiles of its ride. In Equal mode the constructor draws a set of values once, and each
 * category is dealt from that same set, so one engine has to serve a whole board for its
 * categories to pay alike.
 */
#include "game/jobs/quick/QuickJobRewardEngine.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using engine::Format;

namespace jobs {

// The shared set is drawn here, before any category asks for it. In Tiered mode it stays empty and
// is never read.
QuickJobRewardEngine::QuickJobRewardEngine(const QuickJobConfigSO& config, QuickJobRewardMode mode)
    : _config(config), _mode(mode) {
    if (mode == QuickJobRewardMode::Equal) {
        RollSharedSet();
    }
}

void QuickJobRewardEngine::RollSharedSet() {
    const QuickJobEqualRewardSettings& settings = _config.equalReward;
    // At least one value is kept, since BuildCategoryRewards divides by the size of the set.
    _sharedSet.resize(static_cast<std::size_t>(std::clamp(settings.sharedValueCount, 1, 100)));
    for (int& value : _sharedSet) {
        value = JobRewardUtils::RandomInclusiveHundreds(settings.rewardMin, settings.rewardMax);
    }
}

std::vector<int> QuickJobRewardEngine::BuildCategoryRewards(DistanceType category,
                                                            const std::vector<int>& terrainPerSlot) const {
    // A shuffled copy, so categories get the same values in another order and the set itself stays
    // as drawn.
    std::vector<int> shared = _sharedSet;
    engine::Random::Shared().Shuffle(shared);
    std::vector<int> rewards;
    for (const int noOfTerrains : terrainPerSlot) {
        // The number of rewards so far is the index of the slot. With 3 values and 5 slots the
        // indexes run 0, 1, 2, 0, 1, so values repeat only after all were dealt.
        rewards.push_back(_mode == QuickJobRewardMode::Equal ? shared[rewards.size() % shared.size()]
                                                             : ComputeTieredReward(category, noOfTerrains));
    }
    return rewards;
}

// Distance pay plus base plus jitter, rounded at the end. With 2 km per tile, 5 tiles make 10 km;
// at a rate of 50 and a multiplier of 1.5 that is 750, and a base of 200 with a jitter of -30
// makes 920 before rounding.
int QuickJobRewardEngine::ComputeTieredReward(DistanceType category, int noOfTerrains) const {
    const QuickJobCategorySettings* settings = _config.TryGetCategory(category);
    if (!settings) {
        foundation::GameDebug::LogWarning(
            Format("[QuickJobRewardEngine] No category settings for {0} — reward 0.", engine::ToText(category)));
        return 0;
    }
    const float km = _config.tieredReward.kmPerTerrain * static_cast<float>(noOfTerrains);
    const float reward = km * _config.GetEffectiveRatePerKm() * _config.GetEffectiveCategoryMultiplier(*settings) +
                         _config.GetEffectiveBaseReward(*settings) +
                         static_cast<float>(_config.tieredReward.RollJitter());
    return JobRewardUtils::ApplyRounding(reward, _config.rounding);
}

std::string QuickJobRewardEngine::Describe() const {
    if (_mode == QuickJobRewardMode::Tiered) {
        const QuickJobTieredRewardSettings& settings = _config.tieredReward;
        return Format("Tiered — {0} km/terrain × {1}/km, jitter {2}..{3}", settings.kmPerTerrain, settings.ratePerKm,
                      settings.jitterMin, settings.jitterMax);
    }
    std::vector<std::string> values;
    std::ranges::transform(_sharedSet, std::back_inserter(values), [](int value) { return std::to_string(value); });
    return "Equal — shared set [" + engine::Join(values, ", ") + "]";
}

} // namespace jobs
