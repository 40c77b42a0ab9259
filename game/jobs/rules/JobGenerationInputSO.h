#pragma once
// JobGenerationInputSO: what the board of contracts is made of, by the player's level: the data asset "Jobs/Contracts".

#include "engine/assets/DataAsset.h"
#include "game/foundation/structures/MinMax.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/economy/AdJobBoostConfig.h"

#include <string>
#include <vector>

namespace jobs {

// What the jobs of a class pay that has no price table.
struct BusClassValue {
    garage::BusType busType = garage::BusType::None;
    float classValue = 0.0f;
    foundation::MinMax<float> minMaxRouteDemandValue;
    float quickJobPercentage = 0.0f;
    RECORD(BusClassValue, busType, classValue, minMaxRouteDemandValue, quickJobPercentage)
};

// Of contracts, in percent, from one level to another, both included.
struct ContractBandBracket {
    std::int32_t minMasterLevel = 1;
    std::int32_t maxMasterLevel = 1;
    float shortPercent = 0.0f;
    float mediumPercent = 0.0f;
    float longPercent = 0.0f;
    RECORD(ContractBandBracket, minMasterLevel, maxMasterLevel, shortPercent, mediumPercent, longPercent)
};

// How many contracts there are for each class.
struct ContractTierBracket {
    std::int32_t minMasterLevel = 1;
    std::int32_t maxMasterLevel = 1;
    std::int32_t economyCount = 0;
    std::int32_t comfortCount = 0;
    std::int32_t premiumCount = 0;
    std::int32_t luxuryCount = 0;
    RECORD(ContractTierBracket, minMasterLevel, maxMasterLevel, economyCount, comfortCount, premiumCount, luxuryCount)
};

class JobGenerationInputSO : public engine::DataAsset {
    DATA_ASSET(JobGenerationInputSO, DataAsset)

public:
    foundation::MinMax<std::int32_t> quickJobMinMaxTerrain; // tiles
    std::int32_t quickJobSearchDepth = 4;                   // cities passed
    foundation::MinMax<std::int32_t> contractJobMinMaxTerrain;
    std::int32_t contractJobCount = 5;
    std::vector<BusClassValue> busClasses;
    foundation::MinMax<float> rewardMultiplier; // drawn for each contract
    AdJobBoostConfig contractAdReward{.pick = AdJobPickMode::HighestReward};
    std::vector<ContractBandBracket> contractBandBrackets;
    std::vector<ContractTierBracket> contractTierBrackets;
    std::vector<std::string> contractJobTitles;
    FIELDS(quickJobMinMaxTerrain, quickJobSearchDepth, contractJobMinMaxTerrain, contractJobCount, busClasses,
           rewardMultiplier, contractAdReward, contractBandBrackets, contractTierBrackets, contractJobTitles)

    const BusClassValue* TryGetBusClassValue(garage::BusType type) const; // or null

    // Shares of 1; all 0 and false for a level without a bracket.
    bool TryGetContractBandPercentages(int masterLevel, float& shortFraction, float& mediumFraction,
                                       float& longFraction) const;
    // Null for a level without a bracket.
    const ContractTierBracket* TryGetContractTierCounts(int masterLevel) const;

    // What a contract is called, as "Weekend Special": the same each time.
    std::string GetContractJobTitle(const std::string& jobId) const;
};

} // namespace jobs
