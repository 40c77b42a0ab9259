#pragma once
// AdJobDecorator: makes a job of a board one that begins after an advertisement, and pays more.

#include "game/jobs/economy/AdJobBoostConfig.h"
#include "game/jobs/records/JobLevelData.h"

namespace jobs {

struct AdJobDecorator {
    using Board = std::vector<JobLevelData>;

    // Chooses by the config among jobs that aren't made by hand, and puts it anywhere behind the first one. False when
    // there is none to choose.
    static bool Apply(Board& cards, const AdJobBoostConfig& config, JobRewardRounding rounding);

    // In its place. What the jobs around it pay counts, too.
    static void MakeAd(JobLevelData& card, const Board& cards, const AdJobBoostConfig& config,
                       JobRewardRounding rounding);
};

} // namespace jobs
