#pragma once
// JobBandTable: how many tiles a ride of each length has. Both boards sort and pay their jobs by these bands.

#include "engine/core/Fields.h"
#include "game/jobs/JobTypes.h"

#include <string>
#include <vector>

namespace jobs {

struct JobBandEntry {
    DistanceType distanceType = DistanceType::Short;
    std::int32_t minTerrains = 1; // tiles, both included
    std::int32_t maxTerrains = 4;
    float restStopChance = 0.0f; // 0..1
    float depotSpawnChance = 0.0f;
    RECORD(JobBandEntry, distanceType, minTerrains, maxTerrains, restStopChance, depotSpawnChance)

    bool Contains(int noOfTerrains) const { return minTerrains <= noOfTerrains && noOfTerrains <= maxTerrains; }
};

struct JobBandTable {
    std::vector<JobBandEntry> bands; // each length once, without gaps
    RECORD(JobBandTable, bands)

    // What is shorter or longer than all of them counts to the nearest one.
    DistanceType Classify(int noOfTerrains) const;
    const JobBandEntry* TryGetBand(DistanceType distanceType) const; // or null
    bool ShouldHaveRestStop(int noOfTerrains) const;                 // drawn
    static bool Draw(float chance);                                  // 0 and 1 need no luck

    // What is wrong with it, in sentences that begin with the label. Nothing for a good one.
    std::vector<std::string> Validate(const std::string& label) const;

    std::string Describe() const;        // "Short 3..3 | Medium 4..5"
    std::string DescribeChances() const; // "Short rest=0 depot=1 | ..."
};

} // namespace jobs
