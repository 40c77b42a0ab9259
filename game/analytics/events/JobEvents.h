/*
 * Holds the data of two job-board reports, which EventCatalogue::Describe turns into named
 * parameters.
 */
#pragma once
// Reports about the job boards.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct AdJobOfferedEventArgs {
    int curatedJobId = 0;
    std::string visibleWindowIds = {};
    int positionInWindow = 0;
    std::string jobBoard = {};
    // An empty surface is reported as "board".
    std::string surface = {};

    RECORD(AdJobOfferedEventArgs, curatedJobId, visibleWindowIds, positionInWindow, jobBoard, surface)
};

struct PremiumJobUpsellEventArgs {
    std::string action = {};
    // The catalogue also reports premiumReward minus regularReward, as extra_reward.
    int premiumReward = 0;
    int regularReward = 0;
    bool sameCategory = false;
    std::string category = {};

    RECORD(PremiumJobUpsellEventArgs, action, premiumReward, regularReward, sameCategory, category)
};

} // namespace analytics
