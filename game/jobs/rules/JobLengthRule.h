#pragma once
// JobLengthRule: whether a ride counts as short, medium or long, by its tiles, and whether its way has a rest stop.
//
// Older boards ask it. Those of today know very long rides, too, and go by the cities between: see JobWays.

#include "game/jobs/JobTypes.h"

namespace jobs {

GAME_ENUM(JobLength, int, Short, Medium, Long)

struct JobLengthRule {
    static JobLength Classify(int noOfTerrains);
    static DistanceType ToDistanceType(JobLength length);
    static bool ShouldHaveRestStop(int noOfTerrains); // drawn for medium rides
};

} // namespace jobs
