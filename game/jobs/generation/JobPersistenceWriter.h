#pragma once
// JobPersistenceWriter: puts a finished board into the record. An empty one never takes the place of the one before,
// nor does one that couldn't be made.

#include "game/jobs/records/JobLevelData.h"

#include <functional>

namespace jobs {

struct JobPersistenceWriter {
    using Board = std::vector<JobLevelData>;

    // Whatever goes wrong is reported by that name, and the menu opens all the same.
    static void MakeBoard(const char* reportedAs, const std::function<void()>& make);

    // The label names who made the board, for the log.
    static bool TrySaveQuickJobs(Board jobs, const std::string& sourceLabel);
    static bool TrySaveContractJobs(Board jobs, const std::string& sourceLabel);
};

} // namespace jobs
