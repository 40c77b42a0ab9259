#pragma once
// RegionJobPoolBuilder: between which cities jobs may lead: all pairs in the regions where the player has an office.

#include "game/jobs/generation/JobWays.h"

namespace jobs {

class RegionJobPoolBuilder {
public:
    using Pool = std::vector<QuickJobPoolEntry>;

    // A player without an office finds work everywhere.
    static Pool Build(world::RouteInfo& routeInfo, const JobBandTable& bandTable);
};

struct JobBoardRegionCheck {
    using Board = std::vector<JobLevelData>;

    // False for a board that leads to where the player's company doesn't work. Says which city that is.
    static bool BoardMatchesPlayerRegion(const Board& board, world::RouteInfo& routeInfo, std::string& mismatchDetail);

    // That of the company and those of its offices.
    static std::vector<world::RegionType> CollectAllowedRegions(world::RouteInfo& routeInfo);
};

} // namespace jobs
