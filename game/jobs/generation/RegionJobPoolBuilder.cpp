#include "game/jobs/generation/RegionJobPoolBuilder.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "game/career/places/BusPlaces.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/rules/JobWeatherSelecter.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>

using engine::Random;
using engine::Ref;
using engine::Resources;
using world::CityID;
using world::RouteInfo;
using world::TerrainID;

namespace jobs {

static Ref<world::RegionSO> GetRegions() { return Resources::Load<world::RegionSO>("World/Regions"); }

// Who has no office yet finds work everywhere.
static std::vector<TerrainID> GetAllCities(RouteInfo& routeInfo) {
    RouteInfo::Places places;
    routeInfo.TryGetAllCitiesTerrainItem(places);
    std::vector<TerrainID> cities;
    for (const RouteInfo::Place& place : places) {
        cities.push_back(world::ZelIdShims::ToTerrainID(place->terrainID));
    }
    return cities;
}

static std::vector<TerrainID> GetCities(RouteInfo& routeInfo) {
    world::RegionSO& regions = *GetRegions();
    std::vector<int> found;
    std::vector<TerrainID> cities;
    for (const TerrainID office : company::HeadQuartersSaveData::GetBoughtTerrainID()) {
        CityID city{};
        int region = 0;
        if (!routeInfo.TryGetCityId(office, city) || !regions.TryGetRegionOfCity(static_cast<int>(city), region) ||
            std::ranges::count(found, region) > 0) {
            continue;
        }
        found.push_back(region);
        std::vector<int> ids;
        regions.TryGetCitiesOfTheRegion(region, ids);
        for (const int id : ids) {
            if (TerrainID terrain{}; routeInfo.TryGetTerrainId(static_cast<CityID>(id), terrain)) {
                cities.push_back(terrain);
            }
        }
    }
    return cities.empty() ? GetAllCities(routeInfo) : cities;
}

RegionJobPoolBuilder::Pool RegionJobPoolBuilder::Build(RouteInfo& routeInfo, const JobBandTable& bandTable) {
    const std::vector<TerrainID> cities = GetCities(routeInfo);
    Pool pool;
    for (const TerrainID source : cities) {
        for (const TerrainID destination : cities) {
            if (source != destination) {
                const int tiles = routeInfo.GetNoOfTerrainBetween(source, destination);
                pool.push_back({source, destination, tiles, bandTable.Classify(tiles)});
            }
        }
    }
    return pool;
}

std::string RegionJobPoolBuilder::MakeId() {
    const auto boards = JobSaveData::Instance();
    for (;;) {
        std::string id = engine::NewGuid(Random::Shared());
        if (std::ranges::count(boards->quickJobsData, id, &JobLevelData::id) == 0 &&
            std::ranges::count(boards->jobLevelDatas, id, &JobLevelData::id) == 0) {
            return id;
        }
    }
}

void RegionJobPoolBuilder::SetRoute(JobLevelData& card, const QuickJobPoolEntry& pair, RouteInfo& routeInfo) {
    card.id = MakeId();
    card.sourceID = pair.source;
    card.destinationID = pair.destination;
    card.noOfTerrains = pair.noOfTerrains;
    card.distanceType = pair.band;
    card.distanceInMeters = RouteInfo::GetDistanceFromNoOfTerrains(pair.noOfTerrains) +
                            1000.0f * static_cast<float>(Random::Shared().Range(-10, 10));
    card.weatherAndTime = Resources::Load<JobWeatherSelecter>("Jobs/Weather")->Pick(pair.band);
    AssignStands(card);
    CityID city{};
    const world::State* state = nullptr;
    if (routeInfo.TryGetCityId(card.sourceID, city) && GetRegions()->TryGetState(static_cast<int>(city), state)) {
        card.stateID = static_cast<world::StateID>(state->stateID);
    }
}

// Passengers wait at stands, never at depots.
void RegionJobPoolBuilder::AssignStands(JobLevelData& card) {
    const auto depots = Resources::Load<career::DepotInfo>("Career/Depots");
    std::vector<Ref<career::FactoryItemSO>> stands =
        Resources::Load<career::FactoryInfo>("Career/Factories")->factoryDatas;
    std::erase_if(stands, [&](const Ref<career::FactoryItemSO>& stand) {
        return std::ranges::any_of(depots->depotDatas, [&](const Ref<career::DepotItemSO>& depot) {
            return depot->GetDepotID() == stand->GetFactoryID();
        });
    });
    if (stands.empty()) {
        return;
    }
    const Ref<career::FactoryItemSO> start = foundation::ExtensionMethods::GetRandomElement(stands);
    card.sourceFactoryID = start->GetFactoryID();
    card.factoryName = start->GetFactoryName();
    card.destinationFactoryID = foundation::ExtensionMethods::GetRandomElement(stands)->GetFactoryID();
}

int JobRewardUtils::RoundToNearestHundreds(float reward) { return engine::RoundToInt(reward / 100.0f) * 100; }

} // namespace jobs
