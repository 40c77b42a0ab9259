#include "game/jobs/records/JobSaveData.h"

#include <algorithm>
#include <cmath>

using garage::CustomizationType;
using garage::VehicleID;

namespace jobs {

// A job that no ride could be made of; the board gets another one for it.
static bool IsBroken(const JobLevelData& job) {
    constexpr float highestReward = 1e7f; // cash that no ride comes near to
    const auto isKnown = [](auto value) { return !engine::ToText(value).empty(); };
    return job.id.empty() || job.sourceID == world::TerrainID::None || job.destinationID == world::TerrainID::None ||
           job.sourceID == job.destinationID || !isKnown(job.sourceID) || !isKnown(job.destinationID) ||
           !isKnown(job.quickJobTruck) || !isKnown(job.distanceType) || job.noOfTerrains < 1 || job.xpCount < 0 ||
           !(job.reward >= 0.0f && job.reward <= highestReward) || !std::isfinite(job.durationInSeconds) ||
           !std::isfinite(job.distanceInMeters);
}

void JobSaveData::Check(foundation::RecordCheck& check) {
    for (std::vector<JobLevelData>* board : {&jobLevelDatas, &quickJobsData}) {
        if (const std::size_t broken = std::erase_if(*board, &IsBroken); broken > 0) {
            check.Report("the number of impossible jobs", std::to_string(broken), "0");
        }
    }
    check.Member("prefferdState", prefferdState, world::StateID::Maharashtra);
    check.Range("prefferdDistance_Km", prefferdDistance_Km, 0.0f);
}

void JobSaveData::SetRefreshTimerToForceRefreshJobs() {
    Instance()->refreshTime = engine::WallClock::GetNow().AddMinutes(-10);
    Save();
}

void JobSaveData::RemoveJob(std::string_view jobID) {
    auto& board = Instance()->jobLevelDatas;
    const auto last = std::find_if(board.rbegin(), board.rend(), [&](const auto& job) { return job.id == jobID; });
    if (last != board.rend()) {
        board.erase(std::next(last).base());
        Save();
    }
}

template <class Condition>
static QuickJobBusAndSkinSaveData* FindPair(Condition&& condition) {
    auto& pairs = JobSaveData::Instance()->quickJobsBusAndSkinSaveData;
    const auto pair = std::ranges::find_if(pairs, condition);
    return pair != pairs.end() ? &*pair : nullptr;
}

QuickJobBusAndSkinSaveData* JobSaveData::TryGetQuickJobSkinAndVehicleData() {
    return FindPair([](const auto& pair) { return !pair.isPlayed && !pair.isJobCreated; });
}

QuickJobBusAndSkinSaveData* JobSaveData::TryGetQuickJobSkinAndVehicleData(VehicleID vehicle, CustomizationType livery) {
    return FindPair([&](const auto& pair) { return pair.vehicleID == vehicle && pair.customizationType == livery; });
}

} // namespace jobs
