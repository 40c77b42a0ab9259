#pragma once
// RegionJobPoolBuilder: between which cities jobs may lead: all pairs in the regions where the player has an office. It
// also writes into a job what both boards fill in the same way.

#include "game/jobs/generation/JobBandTable.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/world/map/RouteInfo.h"

#include <vector>

namespace jobs {

struct QuickJobPoolEntry {
    world::TerrainID source = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    int noOfTerrains = 0; // tiles
    DistanceType band = DistanceType::Short;
};

class RegionJobPoolBuilder {
public:
    using Pool = std::vector<QuickJobPoolEntry>;

    // In both directions. Cities that the map doesn't know are left out.
    static Pool Build(world::RouteInfo& routeInfo, const JobBandTable& bandTable);

    // Cities, distance, state, stands, departure and a new id.
    static void SetRoute(JobLevelData& card, const QuickJobPoolEntry& pair, world::RouteInfo& routeInfo);

    // That no job on the boards has. It also decides how many people wait.
    static std::string MakeId();

private:
    static void AssignStands(JobLevelData& card);
};

// Rewards are paid in hundreds.
struct JobRewardUtils {
    static int RoundToNearestHundreds(float reward);
};

} // namespace jobs
