/*
 * Keeps the one shared record of the job boards, reached through Instance(). Check throws out
 * impossible jobs and mends the preferences; the static calls find or remove contracts and look up
 * pairs of bus and livery. Changes to the record are saved at once, while AskToReplace writes to
 * stored settings alone, under keys that TakenJobs names.
 */
#include "game/jobs/records/JobSaveData.h"

#include "engine/core/StoredSettings.h"
#include "game/jobs/records/TakenJobs.h"

#include <algorithm>
#include <functional>

using garage::CustomizationType;
using garage::VehicleID;

namespace jobs {

// The board gets another job for each.
void JobSaveData::Check(foundation::RecordCheck& check) {
    for (std::vector<JobLevelData>* board : {&jobLevelDatas, &quickJobsData}) {
        if (const std::size_t broken = std::erase_if(*board, std::not_fn(&JobLevelData::IsPossible)); broken > 0) {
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
    // Searches from the back, so of two jobs with one id the later goes. A reverse iterator's base
    // lies one place behind its element: for a match at index 1, last.base() is index 2 and
    // std::next(last).base() is index 1.
    const auto last = std::find_if(board.rbegin(), board.rend(), [&](const auto& job) { return job.id == jobID; });
    if (last != board.rend()) {
        board.erase(std::next(last).base());
        Save();
    }
}

bool JobSaveData::IsOnBoard(std::string_view jobID) {
    return std::ranges::any_of(Instance()->jobLevelDatas, [&](const auto& job) { return job.id == jobID; });
}

void JobSaveData::AskToReplace(const JobLevelData& job) {
    engine::StoredSettings::SetText(TakenJobs::contract, job.id);
    engine::StoredSettings::SetInt(TakenJobs::boardToFill, static_cast<int>(job.jobType));
    engine::StoredSettings::Save();
}

// Points into the vector itself: changes through it reach the record but still need a Save, and
// adding pairs may invalidate it.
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
