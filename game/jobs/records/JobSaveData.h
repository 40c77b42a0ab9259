#pragma once
// JobSaveData: the record of the two job boards, and of what the player has done with them.
//
//   for (const JobLevelData& job : JobSaveData::Instance()->quickJobsData) ...

#include "engine/core/DateTime.h"
#include "game/foundation/saving/SaveRecord.h"
#include "game/jobs/records/JobLevelData.h"

#include <string_view>
#include <vector>

namespace jobs {

// A bus in a livery, as quick jobs lend it. Free while neither is set.
struct QuickJobBusAndSkinSaveData {
    garage::VehicleID vehicleID = garage::VehicleID::None;
    garage::CustomizationType customizationType = garage::CustomizationType::None;
    bool isPlayed = false;
    bool isJobCreated = false; // a job on the board lends it
    RECORD(QuickJobBusAndSkinSaveData, vehicleID, customizationType, isPlayed, isJobCreated)
};

struct JobSaveData : foundation::SaveRecord<JobSaveData> {
    static constexpr RecordFile file{Slot::JobSaveData, 2024, "empty job boards"};

    std::vector<JobLevelData> jobLevelDatas; // contracts
    std::vector<JobLevelData> quickJobsData;
    std::vector<QuickJobBusAndSkinSaveData> quickJobsBusAndSkinSaveData;
    std::vector<std::int32_t> finishedCuratedJob;               // routes made by hand that were ridden to their end
    world::StateID prefferdState = world::StateID::Maharashtra; // of the headquarters
    float prefferdDistance_Km = 200.0f;
    engine::DateTime refreshTime;
    RECORD(JobSaveData, jobLevelDatas, quickJobsData, quickJobsBusAndSkinSaveData, finishedCuratedJob, prefferdState,
           prefferdDistance_Km, refreshTime)

    void Check(foundation::RecordCheck& check);

    // Makes the boards look ten minutes older than now.
    static void SetRefreshTimerToForceRefreshJobs();
    // Takes a contract off its board: the last one with this id.
    static void RemoveJob(std::string_view jobID);
    static bool IsOnBoard(std::string_view jobID); // as a contract
    // Somebody drives it: the next menu puts another one in its place, or fills the whole board if it is no longer
    // there.
    static void AskToReplace(const JobLevelData& job);

    // The first free pair, or the first one of this bus and livery. Null when there is none; good until the next load.
    static QuickJobBusAndSkinSaveData* TryGetQuickJobSkinAndVehicleData();
    static QuickJobBusAndSkinSaveData* TryGetQuickJobSkinAndVehicleData(garage::VehicleID vehicle,
                                                                        garage::CustomizationType livery);
};

} // namespace jobs
