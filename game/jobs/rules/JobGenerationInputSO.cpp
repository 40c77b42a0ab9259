/*
 * Reads the tables that shape the contract board: the shares of short, medium and long rides, and
 * the counts by class, both by the player's level. Titles are picked by a hash of the job's id, so
 * none needs to be stored.
 */
#include "game/jobs/rules/JobGenerationInputSO.h"

#include "engine/core/StableHash.h"

#include <algorithm>

namespace jobs {

DATA_ASSET_CODE(JobGenerationInputSO)

// The first bracket that holds the level.
template <class Bracket>
static const Bracket* Find(const std::vector<Bracket>& brackets, int level) {
    // Both ends count, and where brackets overlap the earlier one wins.
    const auto bracket = std::ranges::find_if(brackets, [level](const Bracket& each) {
        return each.minMasterLevel <= level && level <= each.maxMasterLevel;
    });
    return bracket != brackets.end() ? &*bracket : nullptr;
}

bool JobGenerationInputSO::TryGetContractBandPercentages(int masterLevel, float& shortFraction, float& mediumFraction,
                                                         float& longFraction) const {
    const ContractBandBracket* found = Find(contractBandBrackets, masterLevel);
    // The default bracket has zero percentages, so the three outputs are set even when false is
    // returned.
    const ContractBandBracket bracket = found ? *found : ContractBandBracket();
    // Each share is clamped by itself and the sum isn't evened out: 50, 30 and 30 give 0.5, 0.3
    // and 0.3.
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
    // The remainder depends on the number of titles, so adding or removing one can rename existing
    // contracts.
    return contractJobTitles.empty() ? "" : contractJobTitles[engine::StableHash(jobId) % contractJobTitles.size()];
}

} // namespace jobs
