#pragma once
// ContractJobConfigSO: what the board of contracts is made of, by the best class of buses that the player owns: the
// data asset "Jobs/ContractBoard".

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/economy/AdJobBoostConfig.h"
#include "game/jobs/generation/JobBandTable.h"

#include <vector>

namespace jobs {

// How often a contract for this class has which length.
struct ContractClassBandWeights {
    garage::BusType busType = garage::BusType::Economy;
    float shortPercent = 25.0f;
    float mediumPercent = 25.0f;
    float longPercent = 25.0f;
    float veryLongPercent = 25.0f;
    RECORD(ContractClassBandWeights, busType, shortPercent, mediumPercent, longPercent, veryLongPercent)

    float GetTotal() const { return shortPercent + mediumPercent + longPercent + veryLongPercent; }
    DistanceType RollBand() const;
};

// How many contracts there are for each class.
struct ContractJobLoadBand {
    garage::BusType highestOwnedClass = garage::BusType::Economy;
    std::int32_t economyCount = 0;
    std::int32_t comfortCount = 0;
    std::int32_t premiumCount = 0;
    std::int32_t luxuryCount = 0;
    RECORD(ContractJobLoadBand, highestOwnedClass, economyCount, comfortCount, premiumCount, luxuryCount)

    int GetTotal() const { return economyCount + comfortCount + premiumCount + luxuryCount; }
    int GetCount(garage::BusType busType) const;
};

class ContractJobConfigSO : public engine::DataAsset {
    DATA_ASSET(ContractJobConfigSO, DataAsset)

public:
    std::int32_t boardSchemaVersion = 6; // a board that was made under another one is made anew
    std::int32_t minTerrains = 3;        // tiles of any ride
    std::int32_t maxTerrains = 12;
    JobBandTable bandTable;
    JobRewardRounding rounding = JobRewardRounding::Floor;
    std::int32_t playableJobTarget = 4;           // that the player can drive at once
    std::int32_t minUnlockedRequirementCount = 4; // whose bus he has, at least
    std::vector<ContractClassBandWeights> classBandWeights;
    std::vector<ContractJobLoadBand> jobLoadBands;
    float rewardMultiplierMin = 0.8f; // drawn for each contract
    float rewardMultiplierMax = 1.2f;
    bool filterByStatePermits = false; // only from states whose permit the player has
    std::int32_t adJobCount = 2;
    AdJobBoostConfig adReward{.rule = AdJobRewardMode::OwnPlusHighest};
    FIELDS(boardSchemaVersion, minTerrains, maxTerrains, bandTable, rounding, playableJobTarget,
           minUnlockedRequirementCount, classBandWeights, jobLoadBands, rewardMultiplierMin, rewardMultiplierMax,
           filterByStatePermits, adJobCount, adReward)

    static ContractJobConfigSO& Get();

    int GetEffectiveAdJobCount() const; // may be set from afar
    DistanceType RollBandForClass(garage::BusType busType) const;
    const ContractJobLoadBand* TryGetTierCounts(garage::BusType highestOwnedClass) const; // or null
    // The class with the most contracts, the higher one of two. False when there are none.
    bool TryGetDominantClass(garage::BusType highestOwnedClass, garage::BusType& dominant) const;
    float GetRandomRewardMultiplier() const;

    // What is wrong with the asset. A board is only made when nothing is.
    std::vector<std::string> Validate() const;
};

} // namespace jobs
