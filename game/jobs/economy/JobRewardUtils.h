#pragma once
// JobRewardUtils: rewards of jobs are paid in hundreds.

#include "engine/core/Enum.h"

namespace jobs {

GAME_ENUM(JobRewardRounding, int, Floor, Nearest)

struct JobRewardUtils {
    // Never below 0.
    static int ApplyRounding(float reward, JobRewardRounding rounding);
    static int TruncateToHundreds(float reward);
    static int RoundToNearestHundreds(float reward);

    static int RandomInclusiveHundreds(int min, int max); // the ends rounded, too
};

} // namespace jobs
