#include "game/jobs/rules/JobGenerationInputSO.h"

#include <algorithm>
#include <functional>

namespace jobs {

DATA_ASSET_CODE(JobGenerationInputSO)

float AdJobRewardConfig::Resolve(float adJobReward, float highestRewardOnList) const {
    float reward = adJobReward;
    switch (rule) {
    case AdJobRewardRule::MultiplyOwnReward:
        reward = adJobReward * multiplier;
        break;
    case AdJobRewardRule::HighestRewardTimes:
        reward = highestRewardOnList * multiplier;
        break;
    case AdJobRewardRule::OwnPlusHighest:
        reward = ownMultiplier * adJobReward + multiplier * highestRewardOnList;
        break;
    }
    return reward > 0.0f ? reward : adJobReward;
}

bool AdJobRewardConfig::IsMisconfigured() const {
    switch (rule) {
    case AdJobRewardRule::MultiplyOwnReward:
        return multiplier <= 0.0f;
    case AdJobRewardRule::HighestRewardTimes:
        return multiplier <= 1.0f;
    case AdJobRewardRule::OwnPlusHighest:
        return ownMultiplier <= 0.0f && multiplier <= 0.0f;
    }
    return false;
}

const BusClassValue* JobGenerationInputSO::TryGetBusClassValue(garage::BusType type) const {
    const auto row = std::ranges::find(busClasses, type, &BusClassValue::busType);
    return row != busClasses.end() ? &*row : nullptr;
}

// The first bracket that holds the level.
template <class Bracket>
static const Bracket* Find(const std::vector<Bracket>& brackets, int level) {
    const auto bracket = std::ranges::find_if(brackets, [level](const Bracket& each) {
        return each.minMasterLevel <= level && level <= each.maxMasterLevel;
    });
    return bracket != brackets.end() ? &*bracket : nullptr;
}

bool JobGenerationInputSO::TryGetContractBandPercentages(int masterLevel, float& shortFraction, float& mediumFraction,
                                                         float& longFraction) const {
    const ContractBandBracket* found = Find(contractBandBrackets, masterLevel);
    const ContractBandBracket bracket = found ? *found : ContractBandBracket();
    const auto toShare = [](float percent) { return std::clamp(percent / 100.0f, 0.0f, 1.0f); };
    shortFraction = toShare(bracket.shortPercent);
    mediumFraction = toShare(bracket.mediumPercent);
    longFraction = toShare(bracket.longPercent);
    return found != nullptr;
}

const ContractTierBracket* JobGenerationInputSO::TryGetContractTierCounts(int masterLevel) const {
    return Find(contractTierBrackets, masterLevel);
}

std::string JobGenerationInputSO::GetContractJobTitle(const std::string& jobId) const {
    return contractJobTitles.empty() ? ""
                                     : contractJobTitles[std::hash<std::string>()(jobId) % contractJobTitles.size()];
}

} // namespace jobs
