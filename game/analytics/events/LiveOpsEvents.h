#pragma once
// Reports about remote settings, experiments, groups of players, and how they found the game.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct ExperimentAssignedEventArgs {
    std::string experimentId = {};
    std::string variant = {};
    std::string flagType = {};
    int masterLevel = 0;
    int sessionNumber = 0;

    RECORD(ExperimentAssignedEventArgs, experimentId, variant, flagType, masterLevel, sessionNumber)
};

struct SegmentSnapshotEventArgs {
    std::string lifecycleStage = {};
    std::string engagementTier = {};
    std::string monetizationSegment = {};
    std::string riskState = {};
    bool holdout = false;
    std::string changedAxes = {};
    int activityPct = 0;

    RECORD(SegmentSnapshotEventArgs, lifecycleStage, engagementTier, monetizationSegment, riskState, holdout,
           changedAxes, activityPct)
};

struct SegmentChangedEventArgs {
    std::string axis = {};
    std::string fromLabel = {};
    std::string toLabel = {};

    RECORD(SegmentChangedEventArgs, axis, fromLabel, toLabel)
};

struct RcRuleErrorEventArgs {
    std::string rcKey = {}; // of the remote setting
    std::string rule = {};
    std::string error = {};

    RECORD(RcRuleErrorEventArgs, rcKey, rule, error)
};

struct AttributionReceivedEventArgs {
    std::string source = {}; // "pull" or "callback"
    int code = 0;            // 0 for success
    std::string keys = {};   // joined by ","
    std::string network = {};
    std::string matchedKey = {};

    RECORD(AttributionReceivedEventArgs, source, code, keys, network, matchedKey)
};

// Something that is true of the player until it changes: how many buses he has, which quality he plays with.
struct UserPropertyEventArgs {
    std::string name = {};
    std::string value = {}; // empty when it is no longer known

    RECORD(UserPropertyEventArgs, name, value)
};

} // namespace analytics
