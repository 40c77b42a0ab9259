#pragma once

#include "game/garage/VehicleIds.h"

#include <string>
#include <vector>

namespace jobs {

struct JobLevelData;

// Reports that a job begins, in which bus and how far. `mode` is "QuickJobMode", "JobMode" for contracts, or
// "EmployeeMode" for those that a driver takes.
void ReportJobStart(const std::string& mode, const JobLevelData& job, garage::VehicleID bus);
// What else is to be known of it: {"Weather", "Clear"}.
void ReportJob(const std::string& mode, std::vector<std::string> names);

} // namespace jobs
