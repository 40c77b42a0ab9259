/*
 * Brings rewards to whole hundreds, by rounding or at random.
 */
#include "game/jobs/economy/JobRewardUtils.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace jobs {

static int ToReward(float hundreds) {
    constexpr float most = 1e7f; // a thousand million
    // The limit comes before the cast, since a float too large for an int has no defined result
    // there.
    return static_cast<int>(std::clamp(hundreds, 0.0f, most)) * 100;
}

int JobRewardUtils::ApplyRounding(float reward, JobRewardRounding rounding) {
    return rounding == JobRewardRounding::Nearest ? RoundToNearestHundreds(reward) : TruncateToHundreds(reward);
}

int JobRewardUtils::TruncateToHundreds(float reward) { return ToReward(std::floor(reward / 100.0f)); }

// In the default rounding mode halves go to the even hundred: 250 becomes 200, but 350 becomes
// 400.
int JobRewardUtils::RoundToNearestHundreds(float reward) { return ToReward(std::nearbyint(reward / 100.0f)); }

// The ends may come in either order; 1180 and 1540 become 12 and 15 hundreds.
int JobRewardUtils::RandomInclusiveHundreds(int min, int max) {
    const int lowest = engine::RoundToInt(static_cast<float>(std::min(min, max)) / 100.0f);
    const int highest = engine::RoundToInt(static_cast<float>(std::max(min, max)) / 100.0f);
    return engine::Random::Shared().Range(lowest, highest + 1) * 100;
}

} // namespace jobs
