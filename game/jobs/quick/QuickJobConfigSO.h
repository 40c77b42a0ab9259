#pragma once
// QuickJobConfigSO: how many quick jobs there are of each length, what they pay, and what state the lent buses are in:
// the data asset "Jobs/QuickJobs". Some of it may be set from afar: the Effective operations know.

#include "engine/assets/DataAsset.h"
#include "game/foundation/structures/MinMax.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/economy/AdJobBoostConfig.h"
#include "game/jobs/quick/QuickJobOverrides.h"

#include <optional>
#include <vector>

namespace jobs {

struct JobLevelData;

// Equal: jobs of all lengths share a few values; only simulations play it.
GAME_ENUM(QuickJobRewardMode, int, Equal, Tiered)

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

struct QuickJobEqualRewardSettings {
    std::int32_t sharedValueCount = 4;
    std::int32_t rewardMin = 6000;
    std::int32_t rewardMax = 9900;
    AdJobBoostConfig adReward{.rule = AdJobRewardMode::OwnPlusHighest, .minReward = 10'000};
    RECORD(QuickJobEqualRewardSettings, sharedValueCount, rewardMin, rewardMax, adReward)
};

// Pay is the category's base, plus the way's length in km at this rate and the category's multiplier, plus a jitter.
struct QuickJobTieredRewardSettings {
    float kmPerTerrain = 75.0f;
    float ratePerKm = 5.6f;
    std::int32_t yardStartBonus = 0; // for the minutes that it takes
    std::int32_t restStopBonus = 0;
    std::int32_t jitterMin = -400;
    std::int32_t jitterMax = 400;
    std::int32_t jitterStep = 100;
    AdJobBoostConfig adReward{.rule = AdJobRewardMode::OwnPlusHighest};
    RECORD(QuickJobTieredRewardSettings, kmPerTerrain, ratePerKm, yardStartBonus, restStopBonus, jitterMin, jitterMax,
           jitterStep, adReward)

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
    JobRewardRounding rounding = JobRewardRounding::Nearest;
    std::vector<QuickJobCategorySettings> categories; // in the board's order
    std::int32_t adsPerCategory = 1;
    std::int32_t maxExtensionCardCount = 4; // curated jobs on a board
    std::int32_t minTerrains = 3;           // tiles of any ride
    std::int32_t maxTerrains = 12;
    QuickJobEqualRewardSettings equalReward;
    QuickJobTieredRewardSettings tieredReward;
    std::vector<QuickJobBusWeight> busTypeWeights;
    foundation::MinMax<float> startConditionPercent{60.0f, 80.0f};
    foundation::MinMax<float> startCleanlinessPercent{60.0f, 80.0f};
    FIELDS(bandTable, rounding, categories, adsPerCategory, maxExtensionCardCount, minTerrains, maxTerrains,
           equalReward, tieredReward, busTypeWeights, startConditionPercent, startCleanlinessPercent)

    int GetTotalCardCount() const;
    const QuickJobCategorySettings* TryGetCategory(DistanceType category) const; // or null
    const AdJobBoostConfig& GetAdRewardFor(QuickJobRewardMode mode) const;

    float RollFinishTimeSeconds(DistanceType category) const; // at least a minute
    void RollLoanerStartState(JobLevelData& card) const;
    static float RollPercent(const foundation::MinMax<float>& range); // 1..100

    // What is wrong with the asset itself. A board is only made when nothing is.
    std::vector<std::string> Validate() const;

    // --- What is set from afar ---

    void ResolveBandOverride();
    void ResolveRewardOverride();

    const JobBandTable& GetBandTable() const { return _remoteBandTable ? *_remoteBandTable : bandTable; }
    // Changes with all that a stored board was made of.
    std::string GetBandSignature() const;
    void StoreActiveVariants() const;
    // A table from afar brings its own limits.
    int GetEffectiveMinTerrains() const;
    int GetEffectiveMaxTerrains() const;
    float GetEffectiveBaseReward(const QuickJobCategorySettings& settings) const;
    float GetEffectiveRatePerKm() const;
    float GetEffectiveCategoryMultiplier(const QuickJobCategorySettings& settings) const;
    int GetEffectiveYardStartBonus() const;
    int GetEffectiveRestStopBonus() const;
    int GetEffectiveAdsPerCategory() const;

private:
    std::optional<JobBandTable> _remoteBandTable;
    std::string _remoteBandVariant = "control";
    std::string _remoteRestStopVariant = "control";
    std::string _remoteDepotVariant = "control";
    std::optional<float> _remoteBaseReward;
    std::optional<float> _remoteKmMultiplier;
    std::optional<float> _remoteCategoryMultiplier;
    std::optional<float> _remoteYardStartBonus;
    std::optional<float> _remoteRestStopBonus;
    std::optional<float> _remoteAdsPerCategory;
};

} // namespace jobs
