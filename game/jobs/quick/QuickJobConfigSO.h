#pragma once
// QuickJobConfigSO: how many quick jobs there are of each length, what they pay, and what state the lent buses are in:
// the data asset "Jobs/QuickJobs".

#include "engine/assets/DataAsset.h"
#include "game/foundation/structures/MinMax.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/generation/JobBandTable.h"

#include <vector>

namespace jobs {

struct JobLevelData;

struct QuickJobCategorySettings {
    DistanceType category = DistanceType::Short;
    std::int32_t cardCount = 4;
    float finishTimeBaseMinutes = 8.0f; // that a ride may take, give or take the buffer
    float finishTimeBufferMinutes = 3.0f;
    std::int32_t tieredBaseReward = 2000;
    float tieredMultiplier = 1.0f;
    RECORD(QuickJobCategorySettings, category, cardCount, finishTimeBaseMinutes, finishTimeBufferMinutes,
           tieredBaseReward, tieredMultiplier)
};

// Pay is the category's base, plus the way's length in km at this rate and the category's multiplier, plus a jitter.
struct QuickJobTieredRewardSettings {
    float kmPerTerrain = 75.0f;
    float ratePerKm = 5.6f;
    std::int32_t jitterMin = -400;
    std::int32_t jitterMax = 400;
    std::int32_t jitterStep = 100;
    RECORD(QuickJobTieredRewardSettings, kmPerTerrain, ratePerKm, jitterMin, jitterMax, jitterStep)

    int RollJitter() const;
};

// How often a bus of this class is lent.
struct QuickJobBusWeight {
    garage::BusType busType = garage::BusType::None;
    float weight = 1.0f;
    RECORD(QuickJobBusWeight, busType, weight)
};

class QuickJobConfigSO : public engine::DataAsset {
    DATA_ASSET(QuickJobConfigSO, DataAsset)

public:
    JobBandTable bandTable;
    std::vector<QuickJobCategorySettings> categories; // in the board's order
    QuickJobTieredRewardSettings tieredReward;
    std::vector<QuickJobBusWeight> busTypeWeights;
    foundation::MinMax<float> startConditionPercent{60.0f, 80.0f};
    foundation::MinMax<float> startCleanlinessPercent{60.0f, 80.0f};
    FIELDS(bandTable, categories, tieredReward, busTypeWeights, startConditionPercent, startCleanlinessPercent)

    int GetTotalCardCount() const;
    const QuickJobCategorySettings* TryGetCategory(DistanceType category) const; // or null
    bool IsInBand(DistanceType category, int noOfTerrains) const;

    int ComputeTieredReward(DistanceType category, int noOfTerrains) const; // whole hundreds
    float RollFinishTimeSeconds(DistanceType category) const;               // at least a minute
    void RollLoanerStartState(JobLevelData& card) const;
    static float RollPercent(const foundation::MinMax<float>& range); // 1..100
};

} // namespace jobs
