#pragma once
// The kinds of jobs.

#include "engine/core/Enum.h"

namespace jobs {

// Quick: one ride for another company, in its bus or one's own. Freight: a contract.
GAME_ENUM(JobType, int, Quick, Freight)

GAME_ENUM(DistanceType, int, Short, Medium, Long, VeryLong)

} // namespace jobs
