// What is wrong with the asset of quick jobs.

#include "engine/core/Format.h"
#include "game/jobs/quick/QuickJobConfigSO.h"

#include <algorithm>

using engine::Format;
using engine::ToText;

namespace jobs {

namespace {

class Problems {
public:
    // Appends the message only when the rule is broken and never stops the run, so one pass
    // collects the problems of the whole asset. The caller builds the text in either case.
    void NeedsThat(bool isRight, std::string otherwise) {
        if (!isRight) {
            list.push_back(std::move(otherwise));
        }
    }

    std::vector<std::string> list;
};

// Compares categories and bands in both directions: a category needs a band, and a band needs a
// category. The second loop relies on seen being complete, so it has to come after the first.
void CheckCategories(const QuickJobConfigSO& config, Problems& problems) {
    std::vector<DistanceType> seen;
    for (const QuickJobCategorySettings& each : config.categories) {
        const auto name = ToText(each.category);
        // Asked before this category is added to seen, so the first Short passes and a second one
        // is reported.
        problems.NeedsThat(std::ranges::count(seen, each.category) == 0,
                           Format("categories lists {0} more than once.", name));
        seen.push_back(each.category);
        problems.NeedsThat(each.cardCount > 0, Format("categories[{0}].cardCount must be > 0.", name));
        problems.NeedsThat(each.finishTimeBaseMinutes > 0,
                           Format("categories[{0}].finishTimeBaseMinutes must be > 0.", name));
        // Zero is allowed, unlike for the base: the ride's time is then simply the base.
        problems.NeedsThat(each.finishTimeBufferMinutes >= 0,
                           Format("categories[{0}].finishTimeBufferMinutes must be >= 0.", name));
        problems.NeedsThat(each.tieredBaseReward >= 0, Format("categories[{0}].tieredBaseReward must be >= 0.", name));
        problems.NeedsThat(each.tieredMultiplier > 0, Format("categories[{0}].tieredMultiplier must be > 0.", name));
        problems.NeedsThat(config.bandTable.TryGetBand(each.category),
                           Format("categories lists {0} but bandTable has no band for it.", name));
    }
    for (const JobBandEntry& band : config.bandTable.bands) {
        problems.NeedsThat(
            std::ranges::count(seen, band.distanceType) > 0,
            Format("bandTable has a {0} band with no matching categories entry — it can never be filled.",
                   ToText(band.distanceType)));
    }
}

void CheckTerrains(const QuickJobConfigSO& config, Problems& problems) {
    // With an unusable clamp the comparison below would blame the bands for it, so only the clamp
    // itself is reported.
    if (config.minTerrains < 1 || config.maxTerrains < config.minTerrains) {
        problems.NeedsThat(false,
                           Format("Terrain clamp invalid: min={0} max={1}.", config.minTerrains, config.maxTerrains));
        return;
    }
    for (const JobBandEntry& band : config.bandTable.bands) {
        // Only the start of a band has to lie within the clamp. With the defaults of 3..12, a band
        // of 10..20 passes and one of 13..15 doesn't.
        problems.NeedsThat(band.minTerrains >= config.minTerrains && band.minTerrains <= config.maxTerrains,
                           Format("Band {0} ({1}..{2}) begins outside the terrain clamp {3}..{4} — it can never be "
                                  "produced.",
                                  ToText(band.distanceType), band.minTerrains, band.maxTerrains, config.minTerrains,
                                  config.maxTerrains));
    }
}

} // namespace

// Judges the asset's own fields, bandTable included, and not the values set from afar. An empty
// result means that the asset can be used.
std::vector<std::string> QuickJobConfigSO::Validate() const {
    // The list starts with whatever the band table finds wrong with itself, and the checks below
    // add to it.
    Problems problems{bandTable.Validate("bandTable")};
    CheckCategories(*this, problems);
    problems.NeedsThat(!categories.empty(), "categories is empty.");
    CheckTerrains(*this, problems);
    problems.NeedsThat(maxExtensionCardCount >= 0, "maxExtensionCardCount must be >= 0.");
    problems.NeedsThat(equalReward.sharedValueCount > 0, "equalReward.sharedValueCount must be > 0.");
    // Equal ends are fine: 6000..6000 passes, 0..9900 and 9900..6000 don't.
    problems.NeedsThat(equalReward.rewardMin > 0 && equalReward.rewardMax >= equalReward.rewardMin,
                       Format("equalReward range invalid: {0}..{1}.", equalReward.rewardMin, equalReward.rewardMax));
    problems.NeedsThat(!equalReward.adReward.IsMisconfigured(), "equalReward.adReward is misconfigured.");
    problems.NeedsThat(tieredReward.kmPerTerrain > 0, "tieredReward.kmPerTerrain must be > 0.");
    problems.NeedsThat(tieredReward.ratePerKm > 0, "tieredReward.ratePerKm must be > 0.");
    problems.NeedsThat(tieredReward.jitterStep > 0, "tieredReward.jitterStep must be > 0.");
    problems.NeedsThat(
        tieredReward.jitterMax >= tieredReward.jitterMin,
        Format("tieredReward jitter range inverted: {0}..{1}.", tieredReward.jitterMin, tieredReward.jitterMax));
    problems.NeedsThat(!tieredReward.adReward.IsMisconfigured(), "tieredReward.adReward is misconfigured.");
    // any_of is false for an empty list, so this one test covers both cases named in the message.
    problems.NeedsThat(std::ranges::any_of(busTypeWeights, [](const QuickJobBusWeight& row) { return row.weight > 0; }),
                       "busTypeWeights is empty or has zero total weight.");
    // A member of a local object isn't moved on return by itself; without the move the list would
    // be copied.
    return std::move(problems.list);
}

} // namespace jobs
