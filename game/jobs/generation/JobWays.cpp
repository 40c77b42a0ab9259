/*
 * Turns pairs of cities into ways with a length, tiles and stands, writes a way onto a card, and
 * checks stored cards against the present map and bands. The hops between two cities decide the
 * length, the band of that length limits the tiles, and the tiles give the metres. SetRoute copies
 * what FindAll worked out and doesn't measure again, whereas IsGood does.
 */
#include "game/jobs/generation/JobWays.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "game/career/places/BusPlaces.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/rules/JobWeatherSelecter.h"
#include "game/world/map/WorldMap.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>

using engine::Random;
using engine::Ref;
using engine::Resources;
using world::RouteInfo;
using world::TerrainID;

namespace jobs {

// --- Lengths ---

DistanceType JobCityHopGraph::GetBand(int cityHops) {
    // Every count other than 1, 2 and 3 ends up as VeryLong, 0 included, so a city paired with
    // itself must be sorted out before this is called, as TryMeasure does.
    return cityHops == 1   ? DistanceType::Short
           : cityHops == 2 ? DistanceType::Medium
           : cityHops == 3 ? DistanceType::Long
                           : DistanceType::VeryLong;
}

bool JobCityHopGraph::TryMeasure(RouteInfo& routeInfo, TerrainID source, TerrainID destination, int& cityHops,
                                 DistanceType& band) {
    world::NodePath path;
    float mapDistance = 0.0f;
    // Set before the checks, so that two equal cities leave 0 hops and Short behind. The band
    // stays Short on every false return.
    cityHops = 0;
    band = DistanceType::Short;
    if (source == destination ||
        !routeInfo.TryGetStableRouteMetrics(source, destination, path, cityHops, mapDistance)) {
        return false;
    }
    band = GetBand(cityHops);
    return true;
}

// --- Stands ---

// Passengers wait at stands, never at depots.
static std::vector<Ref<career::FactoryItemSO>> GetStands() {
    const auto depots = Resources::Load<career::DepotInfo>("Career/Depots");
    // A copy of the list, so that the erasing below leaves the loaded asset as it is.
    std::vector<Ref<career::FactoryItemSO>> stands =
        Resources::Load<career::FactoryInfo>("Career/Factories")->factoryDatas;
    std::erase_if(stands, [&](const Ref<career::FactoryItemSO>& stand) {
        return std::ranges::count(depots->depotDatas, stand->GetFactoryID(),
                                  [](const auto& depot) { return depot->GetDepotID(); }) > 0;
    });
    return stands;
}

// --- Ways ---

// Always the same for two cities, whichever comes first.
static std::uint32_t Mix(TerrainID source, TerrainID destination) {
    const auto [first, last] = std::minmax(static_cast<std::uint32_t>(source), static_cast<std::uint32_t>(destination));
    return (first * 2'654'435'761u) ^ (last * 2'246'822'519u);
}

// One of those that the band allows.
static int CountTiles(TerrainID source, TerrainID destination, const JobBandEntry* band) {
    // Without a band for this length the way is still listed, but with 0 tiles; IsGood would
    // refuse a card made from it as long as that band is absent.
    if (!band) {
        return 0;
    }
    // Both ends count: 4..7 gives 7 - 4 + 1 = 4 choices, the remainder is 0 to 3, and the result 4
    // to 7. The lower limit of 1 keeps the remainder from dividing by zero when a band's ends are
    // swapped.
    const int choices = std::max(1, band->maxTerrains - band->minTerrains + 1);
    return band->minTerrains + static_cast<int>((Mix(source, destination) >> 8) % static_cast<std::uint32_t>(choices));
}

float JobWays::GetDistance(TerrainID source, TerrainID destination, int noOfTerrains) {
    // The remainder is 0 to 19, so this is -10 to 9 and shifts the distance by -10,000 to +9,000
    // metres. The cast to int must come before the subtraction, as an unsigned value would wrap
    // instead of going negative.
    const int more = static_cast<int>((Mix(source, destination) >> 16) % 20u) - 10; // km
    return RouteInfo::GetDistanceFromNoOfTerrains(noOfTerrains) + 1000.0f * static_cast<float>(more);
}

std::vector<QuickJobPoolEntry> JobWays::FindAll(RouteInfo& routeInfo, const std::vector<TerrainID>& cities,
                                                const JobBandTable& bandTable) {
    const std::vector<Ref<career::FactoryItemSO>> stands = GetStands();
    std::vector<QuickJobPoolEntry> ways;
    // Must come before getStand is used, which divides by the number of stands.
    if (stands.empty()) {
        return ways;
    }
    // Each city has one stand, the same each time.
    const auto getStand = [&stands](TerrainID city) -> const career::FactoryItemSO& {
        // Cities can share a stand: with 40 of them, the values 3 and 43 both lead to index 3.
        // Adding or removing a stand moves other cities to different ones as well.
        return *stands[static_cast<std::size_t>(city) % stands.size()];
    };
    for (const TerrainID source : cities) {
        // Asked once for each source and then only searched, so the inner loop needs no further
        // route lookups.
        const std::map<TerrainID, int> hops = routeInfo.GetCityHops(source);
        for (const TerrainID destination : cities) {
            const auto measured = hops.find(destination);
            // A destination that isn't among the hops of this source gives no entry, so the result
            // can be shorter than the number of pairs.
            if (measured == hops.end()) {
                continue;
            }
            QuickJobPoolEntry& way = ways.emplace_back();
            way.source = source;
            way.destination = destination;
            way.sourceFactoryID = getStand(source).GetFactoryID();
            way.destinationFactoryID = getStand(destination).GetFactoryID();
            way.factoryName = getStand(source).GetFactoryName();
            way.band = JobCityHopGraph::GetBand(measured->second);
            way.noOfTerrains = CountTiles(source, destination, bandTable.TryGetBand(way.band));
        }
    }
    return ways;
}

void JobWays::SetRoute(JobLevelData& card, const QuickJobPoolEntry& way, RouteInfo& routeInfo) {
    // Fills only the fields that follow from the way; pay, bus and the other fields of the card
    // are left as they were.
    card.id = NewJobId();
    card.sourceID = way.source;
    card.destinationID = way.destination;
    card.sourceFactoryID = way.sourceFactoryID;
    card.destinationFactoryID = way.destinationFactoryID;
    card.factoryName = way.factoryName;
    card.noOfTerrains = way.noOfTerrains;
    card.distanceType = way.band;
    card.distanceInMeters = GetDistance(way.source, way.destination, way.noOfTerrains);
    // The weather is picked for the length of the way, not for its exact number of tiles.
    card.weatherAndTime = Resources::Load<JobWeatherSelecter>("Jobs/Weather")->Pick(way.band);
    world::CityID city{};
    const world::State* state = nullptr;
    // The state is written only if the city and its state are both found. Otherwise the card keeps
    // the stateID that it came with.
    if (routeInfo.TryGetCityId(card.sourceID, city) &&
        world::RegionSO::Get().TryGetState(static_cast<int>(city), state)) {
        card.stateID = static_cast<world::StateID>(state->stateID);
    }
}

bool JobWays::IsGood(const JobLevelData& card, const JobBandTable& bandTable, RouteInfo& routeInfo) {
    // Three things must agree: the card's length has a band, its tiles lie within it, and the hops
    // on the present map still give that length. A Short card with 5 tiles fails once Short is
    // 1..4. The cheap checks come first, and the route is measured only if they pass.
    const JobBandEntry* band = bandTable.TryGetBand(card.distanceType);
    int cityHops = 0;
    DistanceType measured{};
    return band && band->Contains(card.noOfTerrains) &&
           JobCityHopGraph::TryMeasure(routeInfo, card.sourceID, card.destinationID, cityHops, measured) &&
           measured == card.distanceType;
}

std::string JobWays::NewJobId() {
    const auto boards = JobSaveData::Instance();
    // Draws again until neither stored board has the id. Cards that aren't in the record yet
    // aren't compared.
    for (;;) {
        std::string id = engine::NewGuid(Random::Shared());
        if (std::ranges::count(boards->quickJobsData, id, &JobLevelData::id) == 0 &&
            std::ranges::count(boards->jobLevelDatas, id, &JobLevelData::id) == 0) {
            return id;
        }
    }
}

// --- For developers ---

static std::string DescribeWays(const std::string& cityName) {
    const auto map = foundation::ContainerImpl::GetInstance()->Resolve<RouteInfo>();
    const TerrainID city = world::WorldMap::FindCity(cityName);
    const JobBandTable& bands = ContractJobConfigSO::Get().bandTable;
    // The asked city goes in front, followed by those that it has hops to, because FindAll pairs
    // only the cities in its list.
    std::vector<TerrainID> cities{city};
    for (const auto& [other, hops] : map->GetCityHops(city)) {
        cities.push_back(other);
    }
    std::string text;
    for (const QuickJobPoolEntry& way : JobWays::FindAll(*map, cities, bands)) {
        // FindAll also returns the ways that start in the other cities; these are dropped here.
        if (way.source == city) {
            text += engine::Format("{0}: {1}, {2} tiles\n", engine::ToText(way.destination), engine::ToText(way.band),
                                   way.noOfTerrains);
        }
    }
    return text;
}

void JobWays::AddCommands() {
    const auto describe = [](const std::vector<std::string>& arguments) {
        // The container is checked first because DescribeWays resolves the map from it.
        if (arguments.size() != 1 || !foundation::ContainerImpl::GetInstance()) {
            throw std::invalid_argument("needs the menu and a city.");
        }
        return DescribeWays(arguments[0]);
    };
    engine::Console::Add("jobs.ways", "CITY: how long the ways from there are; in the menu", describe);
}

} // namespace jobs
