#pragma once
// JobPersistenceWriter: puts a finished board into the record. An empty one never takes the place of the one before.

#include "game/jobs/records/JobLevelData.h"

namespace jobs {

struct JobPersistenceWriter {
    using Board = std::vector<JobLevelData>;

    // The label names who made the board, for the log.
    static bool TrySaveQuickJobs(Board jobs, const std::string& sourceLabel);
    static bool TrySaveContractJobs(Board jobs, const std::string& sourceLabel);
};

} // namespace jobs
