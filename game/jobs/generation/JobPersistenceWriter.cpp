/*
 * Shields the making of job boards from exceptions and stores finished boards. Both public save
 * methods end in one helper, which gets a pointer to the member that it shall replace in the
 * shared record. The record is written only after a board that isn't empty has been put in.
 */
#include "game/jobs/generation/JobPersistenceWriter.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/jobs/records/JobSaveData.h"

using engine::Format;
using foundation::GameDebug;

namespace jobs {

void JobPersistenceWriter::MakeBoard(const char* reportedAs, const std::function<void()>& make) {
    try {
        make();
    } catch (...) {
        // The exception has to be fetched inside this handler; after it, current_exception would
        // no longer give it.
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::ErrorEventArgs::Log(reportedAs, analytics::ErrorSeverity::Critical, std::current_exception()));
        engine::Log::Exception(reportedAs, std::current_exception());
    }
}

static bool TrySave(JobPersistenceWriter::Board jobs, JobPersistenceWriter::Board JobSaveData::* board,
                    const std::string& sourceLabel, const char* boardName, const char* kind) {
    // Checked before anything is assigned, so a refused board neither touches the record nor
    // causes a save.
    if (jobs.empty()) {
        GameDebug::LogWarning(
            Format("[{0}] Generation returned no jobs — keeping previous {1} untouched.", sourceLabel, boardName));
        return false;
    }
    // Logged before the move below, after which the size of jobs could no longer be relied on.
    GameDebug::Log(Format("[{0}] Persisted {1} {2} jobs.", sourceLabel, jobs.size(), kind));
    (*JobSaveData::Instance()).*board = std::move(jobs);
    JobSaveData::Save();
    return true;
}

bool JobPersistenceWriter::TrySaveQuickJobs(Board jobs, const std::string& sourceLabel) {
    return TrySave(std::move(jobs), &JobSaveData::quickJobsData, sourceLabel, "quickJobsData", "quick");
}

bool JobPersistenceWriter::TrySaveContractJobs(Board jobs, const std::string& sourceLabel) {
    return TrySave(std::move(jobs), &JobSaveData::jobLevelDatas, sourceLabel, "jobLevelDatas", "contract");
}

} // namespace jobs
