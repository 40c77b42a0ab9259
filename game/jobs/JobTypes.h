#pragma once
// The kinds of jobs.

#include "engine/core/Enum.h"

namespace jobs {

// Quick: one ride for another company, in its bus. Freight: a contract, driven in a bus of one's own.
GAME_ENUM(JobType, int, Quick, Freight)

// What keeps a job closed.
GAME_ENUM(JobState, int, Unlocked, MasterLvlLocked, StatePermitNotBought, AllowedBusNotBought)

// The bands by which quick jobs are sorted and paid: see QuickJobConfigSO.
GAME_ENUM(DistanceType, int, Short, Medium, Long, VeryLong)

} // namespace jobs
