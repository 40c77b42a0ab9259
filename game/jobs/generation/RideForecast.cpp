/*
 * Estimates how many seconds a job's ride takes, from the tiles that it leads over and the people
 * who get in. ForecastRide builds on ForecastDriving, which gets its tiles from FindRoute: a route
 * made by hand if the job has one, otherwise one foreseen by the planner. The latter needs a
 * container that can resolve the map. PrepareForecasts can run beforehand to plan the tiles in the
 * background.
 */
#include "game/jobs/generation/RideForecast.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/SharedSeed.h"
#include "engine/core/StableHash.h"
#include "engine/core/Text.h"
#include "engine/core/Workers.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/economy/Fares.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/routes/CuratedTerrainGeneration.h"
#include "game/world/routes/DrivingTime.h"
#include "game/world/routes/TerrainRouteGenerator.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

using engine::Ref;
using world::TerrainRouteGenerator;

namespace jobs {

static TerrainRouteGenerator& GetPlanner(world::RouteInfo& map) {
    // Reuses a planner that is already attached to the map. A new one is attached to the map's
    // object and must go through Init before it is handed out.
    if (const Ref<TerrainRouteGenerator> planner = map.GetComponent<TerrainRouteGenerator>()) {
        return *planner;
    }
    world::RouteInfo::Places cities;
    map.TryGetAllCitiesTerrainItem(cities);
    TerrainRouteGenerator& planner = TerrainRouteGenerator::Add(map.GetObject(), cities);
    planner.Init();
    return planner;
}

static TerrainRouteGenerator::Route FindRoute(const JobLevelData& job) {
    Ref<world::CuratedTerrainGenerationSO> byHand;
    world::RouteLoadTypeData tiles;
    // A negative index means that the job has no route made by hand. If the index is set but one
    // of the lookups fails, the job is treated like any other and its route is planned below.
    if (job.curatedSOIndex >= 0 &&
        world::CuratedTerrainGenerationInfo::Load()->TryGetCuratedTerrainGenerationSOByIndexData(job.curatedSOIndex,
                                                                                                 byHand) &&
        byHand->TryGetRouteLoadTypeData(tiles)) {
        return *tiles.terrainGenData;
    }
    world::RouteInfo& map = *foundation::ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();
    world::NodePath path;
    // Without a path between the cities the route is empty, and the forecast is left with the
    // fixed times and the passengers.
    if (!map.TryGetPathInstant(job.sourceID, job.destinationID, path)) {
        return {};
    }
    // The seed comes from the job's id and is set up before Foresee runs, so asking twice about
    // one job starts from the same seed. A changed id means another seed.
    const engine::SharedSeed seed(engine::StableHash(job.id));
    return GetPlanner(map).Foresee(TerrainRouteGenerator::GetPlaces(path, map), job.noOfTerrains, job.hasRestStop);
}

// Who buys a ticket for a contract depends on the bus.
static int CountPassengers(const JobLevelData& job) {
    // Jobs other than Freight carry their own passenger count. For Freight it comes from the fares
    // of the bus that ContractLocks chooses.
    if (job.jobType != JobType::Freight) {
        return job.GetPassengerCount();
    }
    const std::string bus = ContractLocks::ChooseBus(job);
    if (!bus.empty()) {
        return Fares(job, bus).Get().passengers;
    }
    // No bus was chosen, so the count is calculated for the model named on the card. TryCalculate
    // gets kilometres, hence the division by 1000. An unknown model or a failed calculation counts
    // as 0 passengers.
    Ref<garage::VehicleSO> model;
    const auto trip = garage::GarageInfo::Get().truckInfo->TryGetTruckSO(job.quickJobTruck, model)
                          ? TripEarningsCalculator::TryCalculate(*model, {}, job.distanceInMeters / 1000.0f)
                          : std::nullopt;
    return trip ? trip->passengers : 0;
}

// Seconds, of a bus that drives by itself.
float ForecastDriving(const JobLevelData& job) {
    constexpr float toStand = 5.0f, fromDepot = 22.0f, intoBay = 20.0f;
    // A start from the depot with a rest stop adds 22 + 2 * 20 = 62 seconds to the driving, as the
    // bus then pulls into a bay twice. A start near the stand without a rest adds 5 + 20 = 25.
    return (job.needToSpawnFromDepot ? fromDepot : toStand) + world::EstimateDriving(FindRoute(job)) +
           (job.hasRestStop ? 2.0f : 1.0f) * intoBay;
}

// And of passengers who get in and out by themselves: nobody presses Skip.
float ForecastRide(const JobLevelData& job) {
    constexpr float aboard = 2.4f; // for each who gets in
    constexpr float rest = 95.0f;
    // Ten passengers and a rest stop add 10 * 2.4 + 95 = 119 seconds to the driving.
    return ForecastDriving(job) + aboard * static_cast<float>(CountPassengers(job)) + (job.hasRestStop ? rest : 0.0f);
}

void PrepareForecasts() {
    // The lambda captures nothing, so it doesn't depend on anything of the caller's that may be
    // gone by the time it runs.
    engine::RunInBackground([] {
        for (const world::TileDescription& tile : world::GetTileCatalogue()) {
            world::TileTemplates::GetPlan(tile.name);
        }
    });
}

static std::string DescribeCards() {
    std::string text;
    for (const auto* board : {&JobSaveData::Instance()->quickJobsData, &JobSaveData::Instance()->jobLevelDatas}) {
        for (const JobLevelData& card : *board) {
            // Metres are turned into kilometres for the text only; the card isn't changed.
            text += engine::Format("{0} – {1}: {2:0} km, {3:0} s for {4} passengers and {5} tiles\n",
                                   engine::ToText(card.sourceID), engine::ToText(card.destinationID),
                                   card.distanceInMeters / 1000.0f, ForecastRide(card), CountPassengers(card),
                                   card.noOfTerrains);
        }
    }
    return text;
}

void AddForecastCommand() {
    engine::Console::Add("jobs.times", "how far and how long the rides of both boards are; in the menu",
                         [](const std::vector<std::string>&) { return DescribeCards(); });
}

} // namespace jobs
