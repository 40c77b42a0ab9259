#pragma once
// TakenJobs: what is left to do on the job boards when a job was taken. It is noted in stored settings, so that the
// next menu puts another job in its place, also when the game ended in between.

#include <string>

namespace jobs {

struct TakenJobs {
    // Ids of the jobs that were taken.
    static constexpr const char* contract = "FreightJobID";
    static constexpr const char* quickJob = "QuickJobID";
    // The JobType of the board that lacks one, or of that which is to be refreshed.
    static constexpr const char* boardToFill = "RemoveJob";
    static constexpr const char* boardToRefresh = "RefreshJob";

    // Gives an id and forgets it; empty when none was noted.
    static std::string TakeId(const char* setting);
};

} // namespace jobs
