#pragma once
// JobWays: the ways that jobs lead. How long a way counts follows from the cities that it passes: the next city is
// Short, the one after it Medium. How many tiles its ride has is then drawn from this length's band, and all else that
// a card says about its way follows from the tiles.
//
//   for (const QuickJobPoolEntry& way : RegionJobPoolBuilder::Build(*map, bands)) ...
//   JobWays::SetRoute(card, way, *map);

#include "game/jobs/generation/JobBandTable.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/world/map/RouteInfo.h"

#include <vector>

namespace jobs {

struct QuickJobPoolEntry {
    world::TerrainID source = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    world::FactoryID sourceFactoryID = world::FactoryID::None; // the cities' stands
    world::FactoryID destinationFactoryID = world::FactoryID::None;
    std::string factoryName; // of the first one
    int noOfTerrains = 0;    // tiles
    DistanceType band = DistanceType::Short;
};

struct JobCityHopGraph {
    // False where no road leads.
    static bool TryMeasure(world::RouteInfo& routeInfo, world::TerrainID source, world::TerrainID destination,
                           int& cityHops, DistanceType& band);
    static DistanceType GetBand(int cityHops);
};

class JobWays {
public:
    // Each in both directions, in the order of the cities. Cities without a road are left out.
    static std::vector<QuickJobPoolEntry> FindAll(world::RouteInfo& routeInfo,
                                                  const std::vector<world::TerrainID>& cities,
                                                  const JobBandTable& bandTable);
    // Metres between two cities, as all cards, maps and rides count them, there and back: nearly 50 km for each tile.
    static float GetDistance(world::TerrainID source, world::TerrainID destination, int noOfTerrains);

    // Cities, distance, state, stands, departure and a new id.
    static void SetRoute(JobLevelData& card, const QuickJobPoolEntry& way, world::RouteInfo& routeInfo);

    // Whether a stored card can still be driven: the map and the bands may have changed since.
    static bool IsGood(const JobLevelData& card, const JobBandTable& bandTable, world::RouteInfo& routeInfo);

    // That no job on the boards has. It also decides how many people wait.
    static std::string NewJobId();

    static void AddCommands();
};

} // namespace jobs
