/*
 * Decides by region which cities jobs may connect, and whether a finished board still fits. Both
 * sides begin with the regions of the bought offices: Build goes from regions to cities and hands
 * these to JobWays::FindAll, while the board check goes from the cities of each card back to
 * regions. The check also allows the selected region, whereas the pool is built from the offices
 * alone.
 */
#include "game/jobs/generation/RegionJobPoolBuilder.h"

#include "engine/core/Format.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>

using company::HeadQuartersSaveData;
using world::CityID;
using world::RegionType;
using world::RouteInfo;
using world::TerrainID;

namespace jobs {

static bool TryGetRegion(TerrainID terrain, RouteInfo& routeInfo, RegionType& region) {
    CityID city{};
    int found = 0;
    // The region is written only when both lookups succeed, so callers must not read it after
    // false.
    if (!routeInfo.TryGetCityId(terrain, city) ||
        !world::RegionSO::Get().TryGetRegionOfCity(static_cast<int>(city), found)) {
        return false;
    }
    region = static_cast<RegionType>(found);
    return true;
}

static std::vector<RegionType> GetRegionsOfOffices(RouteInfo& routeInfo) {
    std::vector<RegionType> regions;
    for (const TerrainID office : HeadQuartersSaveData::GetBoughtTerrainID()) {
        // Several offices can lie in one region. Listing it once keeps Build from adding the
        // cities of that region again for each office, which would repeat their ways in the pool.
        if (RegionType region{}; TryGetRegion(office, routeInfo, region) && std::ranges::count(regions, region) == 0) {
            regions.push_back(region);
        }
    }
    return regions;
}

static std::vector<TerrainID> GetAllCities(RouteInfo& routeInfo) {
    RouteInfo::Places places;
    routeInfo.TryGetAllCitiesTerrainItem(places);
    std::vector<TerrainID> cities;
    for (const RouteInfo::Place& place : places) {
        cities.push_back(world::ZelIdShims::ToTerrainID(place->terrainID));
    }
    return cities;
}

RegionJobPoolBuilder::Pool RegionJobPoolBuilder::Build(RouteInfo& routeInfo, const JobBandTable& bandTable) {
    std::vector<TerrainID> cities;
    for (const RegionType region : GetRegionsOfOffices(routeInfo)) {
        std::vector<CityID> ids;
        world::ZelIdShims::TryGetCitiesOfTheRegion(world::RegionSO::Get(), region, ids);
        for (const CityID id : ids) {
            // Cities without a terrain on the map are passed over.
            if (TerrainID terrain{}; routeInfo.TryGetTerrainId(id, terrain)) {
                cities.push_back(terrain);
            }
        }
    }
    // Falls back to all cities not only without an office, but also when none of the offices'
    // regions gives a city with a terrain.
    return JobWays::FindAll(routeInfo, cities.empty() ? GetAllCities(routeInfo) : cities, bandTable);
}

std::vector<RegionType> JobBoardRegionCheck::CollectAllowedRegions(RouteInfo& routeInfo) {
    std::vector<RegionType> regions = GetRegionsOfOffices(routeInfo);
    RegionType chosen{};
    // The selected region goes to the front unless an office already brought it in; then the order
    // stays as it was.
    if (HeadQuartersSaveData::TryGetSelectedRegion(chosen) && std::ranges::count(regions, chosen) == 0) {
        regions.insert(regions.begin(), chosen);
    }
    return regions;
}

bool JobBoardRegionCheck::BoardMatchesPlayerRegion(const Board& board, RouteInfo& routeInfo,
                                                   std::string& mismatchDetail) {
    // Cleared first, so that the text is empty whenever the answer is true.
    mismatchDetail.clear();
    const std::vector<RegionType> allowed = CollectAllowedRegions(routeInfo);
    // With no region to compare with, every board passes, which fits Build offering all cities to
    // a player without offices.
    if (allowed.empty()) {
        return true;
    }
    for (const JobLevelData& card : board) {
        for (const TerrainID city : {card.sourceID, card.destinationID}) {
            RegionType region{};
            // A city whose region can't be found doesn't count against the board. The first one in
            // a foreign region ends the search and is the only one named.
            if (TryGetRegion(city, routeInfo, region) && std::ranges::count(allowed, region) == 0) {
                mismatchDetail = engine::Format("{0} is in {1}", engine::ToText(city), engine::ToText(region));
                return false;
            }
        }
    }
    return true;
}

} // namespace jobs
