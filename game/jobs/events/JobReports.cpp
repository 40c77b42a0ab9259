/*
 * Sends job events to analytics as flat lists of names, each headed by the game mode; the start of
 * a job goes out as two such events, first the bus, then the distance.
 */
#include "game/jobs/events/JobReports.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/jobs/records/JobLevelData.h"

namespace jobs {

void ReportJob(const std::string& mode, std::vector<std::string> names) {
    names.insert(names.begin(), {"GameMode", mode});
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(std::move(names)));
}

void ReportJobStart(const std::string& mode, const JobLevelData& job, garage::VehicleID bus) {
    ReportJob(mode, {"Truck", std::string(engine::ToText(bus))});
    // Only VeryLong is spelled by hand, with a space; other lengths go out as ToText gives them.
    ReportJob(mode,
              {"Distance", job.distanceType == DistanceType::VeryLong ? "Very Long"
                                                                      : std::string(engine::ToText(job.distanceType))});
}

} // namespace jobs
