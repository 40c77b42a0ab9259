#include "game/jobs/contracts/ContractJobConfigSO.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/structures/WeightedRandom.h"
#include "game/services/remote/ABTestingManager.h"

#include <algorithm>
#include <array>

using engine::Format;
using engine::Random;
using engine::ToText;
using garage::BusType;

namespace jobs {

DATA_ASSET_CODE(ContractJobConfigSO)

static constexpr std::array classes{BusType::Economy, BusType::Comfort, BusType::Premium, BusType::Luxury};

DistanceType ContractClassBandWeights::RollBand() const {
    const std::vector<std::pair<DistanceType, float>> weights{{DistanceType::Short, shortPercent},
                                                              {DistanceType::Medium, mediumPercent},
                                                              {DistanceType::Long, longPercent},
                                                              {DistanceType::VeryLong, veryLongPercent}};
    auto drawn = weights.front();
    foundation::WeightedRandom::TryPick(weights, [](const auto& row) { return row.second; }, drawn);
    return drawn.first;
}

int ContractJobLoadBand::GetCount(BusType busType) const {
    switch (busType) {
    case BusType::Economy:
        return economyCount;
    case BusType::Comfort:
        return comfortCount;
    case BusType::Premium:
        return premiumCount;
    case BusType::Luxury:
        return luxuryCount;
    default:
        return 0;
    }
}

ContractJobConfigSO& ContractJobConfigSO::Get() {
    return *engine::Resources::Load<ContractJobConfigSO>("Jobs/ContractBoard");
}

int ContractJobConfigSO::GetEffectiveAdJobCount() const {
    constexpr int most = 100;
    std::string text;
    services::ABTestingManager::Instance().TryGetValue("contract_job_ad_count", text, "");
    engine::Json count;
    std::string error;
    const bool isCount = engine::Json::TryParse(text, count, error) && count.IsInteger() && count.AsInteger() >= 0;
    return isCount ? static_cast<int>(std::min<std::int64_t>(count.AsInteger(), most)) : adJobCount;
}

DistanceType ContractJobConfigSO::RollBandForClass(BusType busType) const {
    const auto row = std::ranges::find(classBandWeights, busType, &ContractClassBandWeights::busType);
    if (row == classBandWeights.end()) {
        foundation::GameDebug::LogWarning(Format(
            "[ContractJobConfigSO] No classBandWeights row for {0} — defaulting its band to Short. Fix the table.",
            ToText(busType)));
        return DistanceType::Short;
    }
    return row->RollBand();
}

const ContractJobLoadBand* ContractJobConfigSO::TryGetTierCounts(BusType highestOwnedClass) const {
    const auto row = std::ranges::find(jobLoadBands, highestOwnedClass, &ContractJobLoadBand::highestOwnedClass);
    return row != jobLoadBands.end() ? &*row : nullptr;
}

bool ContractJobConfigSO::TryGetDominantClass(BusType highestOwnedClass, BusType& dominant) const {
    dominant = BusType::Economy;
    int most = 0;
    if (const ContractJobLoadBand* row = TryGetTierCounts(highestOwnedClass)) {
        for (const BusType busType : classes) {
            if (const int count = row->GetCount(busType); count >= std::max(most, 1)) {
                dominant = busType;
                most = count;
            }
        }
    }
    return most > 0;
}

float ContractJobConfigSO::GetRandomRewardMultiplier() const {
    return Random::Shared().Range(rewardMultiplierMin, rewardMultiplierMax);
}

// --- For authors ---

std::vector<std::string> ContractJobConfigSO::Validate() const {
    std::vector<std::string> problems;
    const auto needsThat = [&problems](bool isRight, std::string otherwise) {
        if (!isRight) {
            problems.push_back(std::move(otherwise));
        }
    };
    needsThat(minTerrains >= 1 && maxTerrains >= minTerrains,
              Format("Terrain clamp invalid: min={0} max={1}.", minTerrains, maxTerrains));
    std::ranges::move(bandTable.Validate("bandTable"), std::back_inserter(problems));
    for (const auto band : engine::EnumValues<DistanceType>()) {
        const JobBandEntry* entry = bandTable.TryGetBand(band);
        needsThat(entry, Format("bandTable has no {0} band, but classBandWeights can roll it.", ToText(band)));
        needsThat(!entry || (entry->minTerrains >= minTerrains && entry->minTerrains <= maxTerrains),
                  Format("Band {0} starts outside the terrain clamp {1}..{2} — that band can never be produced.",
                         ToText(band), minTerrains, maxTerrains));
    }
    needsThat(playableJobTarget >= 1, "playableJobTarget must be > 0.");
    for (const BusType busType : classes) {
        const auto name = ToText(busType);
        const auto weights = std::ranges::count(classBandWeights, busType, &ContractClassBandWeights::busType);
        const auto loads = std::ranges::count(jobLoadBands, busType, &ContractJobLoadBand::highestOwnedClass);
        needsThat(weights == 1, Format("classBandWeights must list {0} once, not {1} times.", name, weights));
        needsThat(loads == 1, Format("jobLoadBands must list {0} once, not {1} times.", name, loads));
    }
    for (const ContractClassBandWeights& row : classBandWeights) {
        needsThat(row.GetTotal() > 0, Format("classBandWeights[{0}] has zero total weight — it can never roll a band.",
                                             ToText(row.busType)));
    }
    for (const ContractJobLoadBand& row : jobLoadBands) {
        const int total = row.GetTotal();
        needsThat(total > 0 && total == jobLoadBands.front().GetTotal(),
                  Format("jobLoadBands[{0}] totals {1} — every band should build the same board size.",
                         ToText(row.highestOwnedClass), total));
    }
    needsThat(rewardMultiplierMin > 0 && rewardMultiplierMax >= rewardMultiplierMin,
              Format("Reward multiplier range invalid: {0}..{1}.", rewardMultiplierMin, rewardMultiplierMax));
    needsThat(adJobCount >= 0, "adJobCount must be >= 0.");
    needsThat(!adReward.IsMisconfigured(), "adReward is misconfigured.");
    return problems;
}

} // namespace jobs
