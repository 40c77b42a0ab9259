#pragma once
// Reports about advertisements.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct AdNoFillEventArgs {
    std::string adType = {};
    std::string adContext = {};

    RECORD(AdNoFillEventArgs, adType, adContext)
};

struct AdImpressionEventArgs {
    std::string adNetwork = {};
    std::string adFormat = {};
    std::string adPlacement = {};
    double value = 0.0;         // dollars
    std::string precision = {}; // how exact the value is
    int masterLevel = 0;
    std::string routeType = {};
    std::string jobId = {};
    std::string gameMode = {};

    RECORD(AdImpressionEventArgs, adNetwork, adFormat, adPlacement, value, precision, masterLevel, routeType, jobId,
           gameMode)
};

struct AdRewardClaimedEventArgs {
    std::string placement = {};
    int masterLevel = 0;
    int rideNum = 0;
    bool forced = false;
    std::string routeType = {};
    std::string jobId = {};
    std::string gameMode = {};

    RECORD(AdRewardClaimedEventArgs, placement, masterLevel, rideNum, forced, routeType, jobId, gameMode)
};

struct AdDeclinedEventArgs {
    std::string placement = {};
    int masterLevel = 0;
    int rideNum = 0;
    bool forced = false;
    std::string routeType = {};
    std::string jobId = {};
    std::string gameMode = {};

    RECORD(AdDeclinedEventArgs, placement, masterLevel, rideNum, forced, routeType, jobId, gameMode)
};

struct AdsClickedEventArgs {
    std::string adContext = {};
    int masterLevel = 0;
    int rideNum = 0;
    std::string routeType = {};
    std::string jobId = {};

    RECORD(AdsClickedEventArgs, adContext, masterLevel, rideNum, routeType, jobId)
};

struct AdClosedEventArgs {
    float durationSec = 0.0f;
    std::string adFormat = {};
    std::string adPlacement = {};
    bool completed = false;
    std::string closePath = {};

    RECORD(AdClosedEventArgs, durationSec, adFormat, adPlacement, completed, closePath)
};

struct FreelaoaderDetectedEventArgs {
    int masterLevel = 0;
    int rideNum = 0;
    std::string interstitialPlacement = {};

    RECORD(FreelaoaderDetectedEventArgs, masterLevel, rideNum, interstitialPlacement)
};

struct InterstitialSuppressedEventArgs {
    std::string placement = {};
    std::string reason = {};

    RECORD(InterstitialSuppressedEventArgs, placement, reason)
};

} // namespace analytics
