#include "game/jobs/generation/JobBandTable.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <set>

using engine::Format;
using engine::ToText;

namespace jobs {

DistanceType JobBandTable::Classify(int noOfTerrains) const {
    if (bands.empty()) {
        foundation::GameDebug::LogWarning("[JobBandTable] Classify called on an EMPTY band table — defaulting to "
                                          "Short. Fix the config asset.");
        return DistanceType::Short;
    }
    const auto band =
        std::ranges::find_if(bands, [=](const JobBandEntry& entry) { return entry.Contains(noOfTerrains); });
    if (band != bands.end()) {
        return band->distanceType;
    }
    const JobBandEntry& lowest = *std::ranges::min_element(bands, {}, &JobBandEntry::minTerrains);
    return noOfTerrains < lowest.minTerrains
               ? lowest.distanceType
               : std::ranges::max_element(bands, {}, &JobBandEntry::maxTerrains)->distanceType;
}

const JobBandEntry* JobBandTable::TryGetBand(DistanceType distanceType) const {
    const auto band = std::ranges::find(bands, distanceType, &JobBandEntry::distanceType);
    return band != bands.end() ? &*band : nullptr;
}

bool JobBandTable::ShouldHaveRestStop(int noOfTerrains) const {
    const JobBandEntry* band = TryGetBand(Classify(noOfTerrains));
    return band && band->restStopChance > 0.0f &&
           (band->restStopChance >= 1.0f || engine::Random::Shared().Value() < band->restStopChance);
}

std::vector<std::string> JobBandTable::Validate(const std::string& label) const {
    if (bands.empty()) {
        return {label + ": band table is empty."};
    }
    std::vector<std::string> problems;
    std::set<DistanceType> seen;
    std::vector<JobBandEntry> sorted = bands;
    std::ranges::sort(sorted, {}, &JobBandEntry::minTerrains);
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        const JobBandEntry& band = sorted[i];
        const auto name = ToText(band.distanceType);
        if (band.maxTerrains < band.minTerrains) {
            problems.push_back(Format("{0}: band {1} has an inverted range ({2}..{3}).", label, name, band.minTerrains,
                                      band.maxTerrains));
        }
        if (!seen.insert(band.distanceType).second) {
            problems.push_back(Format("{0}: band {1} appears more than once.", label, name));
        }
        if (i == 0) {
            continue;
        }
        const JobBandEntry& before = sorted[i - 1];
        if (before.maxTerrains + 1 != band.minTerrains) {
            problems.push_back(Format("{0}: {1} between {2} (ends {3}) and {4} (starts {5}).", label,
                                      before.maxTerrains + 1 < band.minTerrains ? "gap" : "overlap",
                                      ToText(before.distanceType), before.maxTerrains, name, band.minTerrains));
        }
    }
    return problems;
}

} // namespace jobs
