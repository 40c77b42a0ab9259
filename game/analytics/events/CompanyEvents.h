#pragma once
// Reports about drivers and the jobs that they do.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct DriverHiredEventArgs {
    std::string driverId = {};
    int starTier = 0;
    std::string hireMethod = {};
    int cost = 0;

    RECORD(DriverHiredEventArgs, driverId, starTier, hireMethod, cost)
};

struct ActiveJobStartedEventArgs {
    std::string driverId = {};
    std::string busId = {};
    std::string routeSegment = {};

    RECORD(ActiveJobStartedEventArgs, driverId, busId, routeSegment)
};

struct ActiveJobCollectedEventArgs {
    std::string driverId = {};
    int earnings = 0;
    int dispatchMinutes = 0;

    RECORD(ActiveJobCollectedEventArgs, driverId, earnings, dispatchMinutes)
};

} // namespace analytics
