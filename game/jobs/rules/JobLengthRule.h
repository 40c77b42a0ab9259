#pragma once
// JobLengthRule: whether a ride counts as short, medium or long, by its tiles, and whether its way has a rest stop.
//
// Contracts go by it. Quick jobs have bands of their own, which know very long rides, too: see QuickJobConfigSO.

#include "game/jobs/JobTypes.h"

namespace jobs {

GAME_ENUM(JobLength, int, Short, Medium, Long)

struct JobLengthRule {
    static JobLength Classify(int noOfTerrains);
    static DistanceType ToDistanceType(JobLength length);
    static bool ShouldHaveRestStop(int noOfTerrains); // drawn for medium rides
};

} // namespace jobs
