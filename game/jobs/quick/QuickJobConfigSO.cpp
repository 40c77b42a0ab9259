#include "game/jobs/quick/QuickJobConfigSO.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "game/jobs/records/JobLevelData.h"

#include <algorithm>

using engine::Random;
using engine::RoundToInt;

namespace jobs {

DATA_ASSET_CODE(QuickJobConfigSO)

int QuickJobTieredRewardSettings::RollJitter() const {
    const int lowest = std::min(jitterMin, jitterMax);
    const int step = std::max(jitterStep, 1);
    const int count = (std::max(jitterMin, jitterMax) - lowest) / step + 1;
    return lowest + step * Random::Shared().Range(0, count);
}

int QuickJobConfigSO::GetTotalCardCount() const {
    int total = 0;
    for (const QuickJobCategorySettings& category : categories) {
        total += std::max(category.cardCount, 0);
    }
    return total;
}

const QuickJobCategorySettings* QuickJobConfigSO::TryGetCategory(DistanceType category) const {
    const auto found = std::ranges::find(categories, category, &QuickJobCategorySettings::category);
    return found != categories.end() ? &*found : nullptr;
}

bool QuickJobConfigSO::IsInBand(DistanceType category, int noOfTerrains) const {
    const JobBandEntry* band = bandTable.TryGetBand(category);
    return band && band->Contains(noOfTerrains);
}

int QuickJobConfigSO::ComputeTieredReward(DistanceType category, int noOfTerrains) const {
    const QuickJobCategorySettings* settings = TryGetCategory(category);
    if (!settings) {
        return 0;
    }
    const float wayPay = tieredReward.kmPerTerrain * static_cast<float>(noOfTerrains) * tieredReward.ratePerKm *
                         settings->tieredMultiplier;
    const float reward =
        static_cast<float>(settings->tieredBaseReward) + wayPay + static_cast<float>(tieredReward.RollJitter());
    return std::max(0, RoundToInt(reward / 100.0f) * 100);
}

float QuickJobConfigSO::RollFinishTimeSeconds(DistanceType category) const {
    const QuickJobCategorySettings* settings = TryGetCategory(category);
    if (!settings) {
        return 0.0f;
    }
    const float buffer = std::abs(settings->finishTimeBufferMinutes);
    return std::max(60.0f, (settings->finishTimeBaseMinutes + Random::Shared().Range(-buffer, buffer)) * 60.0f);
}

void QuickJobConfigSO::RollLoanerStartState(JobLevelData& card) const {
    card.quickJobStartCondition = RollPercent(startConditionPercent);
    card.quickJobStartCleanliness = RollPercent(startCleanlinessPercent);
}

float QuickJobConfigSO::RollPercent(const foundation::MinMax<float>& range) {
    const int lowest = std::clamp(RoundToInt(std::min(range.minValue, range.maxValue)), 1, 100);
    const int highest = std::clamp(RoundToInt(std::max(range.minValue, range.maxValue)), 1, 100);
    return static_cast<float>(Random::Shared().Range(lowest, highest + 1));
}

} // namespace jobs
