#pragma once
// JobGenerationInputSO: what the board of contracts is made of by the player's level, and what contracts are called:
// the data asset "Jobs/Contracts".

#include "engine/assets/DataAsset.h"

#include <string>
#include <vector>

namespace jobs {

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
    std::vector<ContractBandBracket> contractBandBrackets;
    std::vector<ContractTierBracket> contractTierBrackets;
    std::vector<std::string> contractJobTitles;
    FIELDS(contractBandBrackets, contractTierBrackets, contractJobTitles)

    // Shares of 1; all 0 and false for a level without a bracket.
    bool TryGetContractBandPercentages(int masterLevel, float& shortFraction, float& mediumFraction,
                                       float& longFraction) const;
    // Null for a level without a bracket.
    const ContractTierBracket* TryGetContractTierCounts(int masterLevel) const;

    // What a contract is called, as "Weekend Special": the same each time.
    std::string GetContractJobTitle(const std::string& jobId) const;
};

} // namespace jobs
