/*
 * Sorts a number of tiles into a length, draws a rest stop by that length's chance, and checks and
 * prints the table. ShouldHaveRestStop runs the whole path: Classify, then TryGetBand, then Draw.
 * The lookups never call Validate, which only returns sentences, so they handle an empty table and
 * counts outside the bands themselves.
 */
#include "game/jobs/generation/JobBandTable.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using engine::Format;
using engine::ToText;

namespace jobs {

DistanceType JobBandTable::Classify(int noOfTerrains) const {
    if (bands.empty()) {
        foundation::GameDebug::LogWarning("[JobBandTable] Classify called on an EMPTY band table — defaulting to "
                                          "Short. Fix the config asset.");
        return DistanceType::Short;
    }
    // Takes the first match in the table's own order, so where two bands overlap the one listed
    // earlier wins.
    const auto band =
        std::ranges::find_if(bands, [=](const JobBandEntry& entry) { return entry.Contains(noOfTerrains); });
    if (band != bands.end()) {
        return band->distanceType;
    }
    // No band holds the count. With bands 3..3 and 4..5, 2 tiles get the length of the first and 9
    // tiles that of the second, whatever order they are listed in.
    const JobBandEntry& lowest = *std::ranges::min_element(bands, {}, &JobBandEntry::minTerrains);
    return noOfTerrains < lowest.minTerrains
               ? lowest.distanceType
               : std::ranges::max_element(bands, {}, &JobBandEntry::maxTerrains)->distanceType;
}

const JobBandEntry* JobBandTable::TryGetBand(DistanceType distanceType) const {
    const auto band = std::ranges::find(bands, distanceType, &JobBandEntry::distanceType);
    // Points into the vector, so it holds only until bands is changed or destroyed.
    return band != bands.end() ? &*band : nullptr;
}

bool JobBandTable::ShouldHaveRestStop(int noOfTerrains) const {
    // For an empty table Classify answers Short, TryGetBand then finds no such band, and the null
    // check below makes the answer false.
    const JobBandEntry* band = TryGetBand(Classify(noOfTerrains));
    return band && Draw(band->restStopChance);
}

bool JobBandTable::Draw(float chance) {
    // A chance of 0 or less and one of 1 or more are decided without asking the shared generator,
    // so they don't advance its sequence.
    return chance > 0.0f && (chance >= 1.0f || engine::Random::Shared().Value() < chance);
}

// --- For authors, and for tables that come from afar ---

static void CheckBand(const std::string& label, const std::vector<JobBandEntry>& bands, std::size_t index,
                      std::vector<std::string>& problems) {
    const JobBandEntry& band = bands[index];
    const auto name = ToText(band.distanceType);
    if (band.maxTerrains < band.minTerrains) {
        problems.push_back(
            Format("{0}: band {1} has an inverted range ({2}..{3}).", label, name, band.minTerrains, band.maxTerrains));
    }
    // Looks only at the entries before this one, so the first of several equal lengths isn't
    // reported and a length listed three times gives two sentences.
    if (std::count_if(bands.begin(), bands.begin() + static_cast<std::ptrdiff_t>(index),
                      [&](const JobBandEntry& each) { return each.distanceType == band.distanceType; }) > 0) {
        problems.push_back(Format("{0}: band {1} appears more than once.", label, name));
    }
    for (const auto& [what, chance] :
         {std::pair("restStopChance", band.restStopChance), std::pair("depotSpawnChance", band.depotSpawnChance)}) {
        // Written as a negated range check so that NaN, which fails both comparisons, is reported
        // too.
        if (!(chance >= 0.0f && chance <= 1.0f)) {
            problems.push_back(
                Format("{0}: band {1} {2} must be between 0 and 1 (got {3}).", label, name, what, chance));
        }
    }
    // Compares only with later entries, so each pair is reported once. Both ends belong to a band:
    // 1..4 and 4..6 overlap, 1..3 and 4..6 don't.
    for (std::size_t i = index + 1; i < bands.size(); ++i) {
        const JobBandEntry& other = bands[i];
        if (other.maxTerrains >= band.minTerrains && band.maxTerrains >= other.minTerrains) {
            problems.push_back(Format("{0}: bands {1} ({2}..{3}) and {4} ({5}..{6}) overlap.", label, name,
                                      band.minTerrains, band.maxTerrains, ToText(other.distanceType), other.minTerrains,
                                      other.maxTerrains));
        }
    }
}

std::vector<std::string> JobBandTable::Validate(const std::string& label) const {
    if (bands.empty()) {
        return {label + ": band table is empty."};
    }
    std::vector<std::string> problems;
    for (std::size_t i = 0; i < bands.size(); ++i) {
        CheckBand(label, bands, i, problems);
    }
    // Sorts a copy, because the order of the table itself decides which band Classify takes first.
    std::vector<JobBandEntry> sorted = bands;
    std::ranges::stable_sort(sorted, {}, &JobBandEntry::minTerrains);
    for (std::size_t i = 1; i < sorted.size(); ++i) {
        const JobBandEntry& before = sorted[i - 1];
        // Neighbours may touch without sharing a tile: 1..3 followed by 4..6 passes, as 3 isn't
        // below 3, while 1..3 followed by 5..6 leaves out 4 and is reported.
        if (before.maxTerrains < sorted[i].minTerrains - 1) {
            problems.push_back(Format("{0}: gap between {1} (ends {2}) and {3} (starts {4}).", label,
                                      ToText(before.distanceType), before.maxTerrains, ToText(sorted[i].distanceType),
                                      sorted[i].minTerrains));
        }
    }
    return problems;
}

template <class DescribeBand>
static std::string DescribeEach(const std::vector<JobBandEntry>& bands, DescribeBand&& describe) {
    std::vector<std::string> parts;
    for (const JobBandEntry& band : bands) {
        parts.push_back(describe(band));
    }
    return parts.empty() ? "(empty)" : engine::Join(parts, " | ");
}

std::string JobBandTable::Describe() const {
    return DescribeEach(bands, [](const JobBandEntry& band) {
        return Format("{0} {1}..{2}", ToText(band.distanceType), band.minTerrains, band.maxTerrains);
    });
}

std::string JobBandTable::DescribeChances() const {
    return DescribeEach(bands, [](const JobBandEntry& band) {
        return Format("{0} rest={1:0.##} depot={2:0.##}", ToText(band.distanceType), band.restStopChance,
                      band.depotSpawnChance);
    });
}

} // namespace jobs
