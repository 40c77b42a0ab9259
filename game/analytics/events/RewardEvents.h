/*
 * Holds the data for reports on milestones, live events, spins and granted rewards.
 * EventCatalogue::Describe turns a record into parameters and fills in some texts that were left
 * empty.
 */
#pragma once
// Reports about milestones, gifts and live events.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct MilestoneReachedEventArgs {
    std::string milestoneId = {};
    // An empty status is reported as "completed"; in MilestoneClaimedEventArgs below, which has
    // the same fields, it becomes "claimed".
    std::string status = {};
    double rewardAmount = 0.0;
    std::string rewardType = {};

    RECORD(MilestoneReachedEventArgs, milestoneId, status, rewardAmount, rewardType)
};

struct MilestoneClaimedEventArgs {
    std::string milestoneId = {};
    std::string status = {};
    double rewardAmount = 0.0;
    std::string rewardType = {};

    RECORD(MilestoneClaimedEventArgs, milestoneId, status, rewardAmount, rewardType)
};

struct LiveEventEnterEventArgs {
    std::string eventId = {};

    RECORD(LiveEventEnterEventArgs, eventId)
};

struct LiveEventLevelUpEventArgs {
    std::string eventId = {};
    int eventLevel = 0;

    RECORD(LiveEventLevelUpEventArgs, eventId, eventLevel)
};

struct SpinInitiatedEventArgs {
    std::string spinNumber = {};
    std::string action = {};
    std::string day = {};

    RECORD(SpinInitiatedEventArgs, spinNumber, action, day)
};

struct RewardGrantedEventArgs {
    std::string rewardSource = {};
    std::string rewardType = {};
    double rewardAmount = 0.0;
    std::string result = {};

    RECORD(RewardGrantedEventArgs, rewardSource, rewardType, rewardAmount, result)
};

struct RewardNodeReachedEventArgs {
    std::string day = {};
    // Not reported from here: the catalogue leaves this field out, so the record itself adds only
    // the day.
    int daysSinceInstall = 0;

    RECORD(RewardNodeReachedEventArgs, day, daysSinceInstall)
};

} // namespace analytics
