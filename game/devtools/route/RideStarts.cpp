/*
 * Begins rides from the console by filling the GameData that the ride scene starts from. StartRide
 * and StartCurated open it with BeginRide, set the route and passengers, and hand it over;
 * StartContract builds a job and lets JobHandOver describe it there. All three load the scene
 * last, once the data is complete. Input that can't make a ride throws before anything is loaded.
 */
#include "game/devtools/route/RideStarts.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "game/career/places/BusPlaces.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/SceneIndex.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/economy/TripEarningsCalculator.h"
#include "game/world/map/WorldMap.h"

#include <stdexcept>

using namespace engine;
using gameflow::GameData;
using gameflow::JobHandOver;

namespace devtools {

namespace {

void LoadRide() {
    gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(gameflow::SceneIndex::Ride));
}

std::string StartRide(const std::vector<std::string>& arguments) {
    // A third word must be "depot", so a mistyped one is refused rather than ignored.
    if (arguments.size() != 2 && !(arguments.size() == 3 && arguments[2] == "depot")) {
        throw std::invalid_argument("needs two cities, and \"depot\" to begin there.");
    }
    GameData& ride = *GameData::Load();
    ride.BeginRide();
    ride.playableRouteData.source = world::WorldMap::FindCity(arguments[0]);
    ride.playableRouteData.destination = world::WorldMap::FindCity(arguments[1]);
    ride.playableRouteData.needToVisitRestStop = false;
    // The check above leaves only "depot" as a third word, so counting is enough here.
    ride.playableRouteData.needToSpawnFromDepot = arguments.size() > 2;
    ride.passengerCount = 12;
    ride.HandOver();
    LoadRide();
    return "";
}

std::string StartCurated(const std::vector<std::string>& arguments) {
    // The -1 stands in for a missing number; TrySetCuratedRoute then decides whether there is such
    // a route.
    const int level = ReadNumber<int>(arguments, 0, -1);
    GameData& ride = *GameData::Load();
    ride.BeginRide();
    if (!JobHandOver::TrySetCuratedRoute(level, ride)) {
        throw std::invalid_argument("needs the number of a route in content/World/Curated.");
    }
    ride.curatedSOIndex = level;
    ride.passengerCount = 12;
    ride.levelRewardData.baseCash = 5000.0f;
    ride.HandOver();
    LoadRide();
    return "";
}

// As a job of the board would, whatever it asks for.
std::string StartContract(const std::vector<std::string>& arguments) {
    constexpr int tiles = 4;
    constexpr float metresPerTile = 50'000.0f;
    const auto bus = garage::GarageSaveData::GetHomeScreenBus();
    Ref<garage::VehicleSO> model;
    if (arguments.size() != 2) {
        throw std::invalid_argument("needs two cities.");
    }
    // The bus is needed twice: its model for what the trip earns, and its own ID for the contract.
    if (!bus || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        throw std::invalid_argument("There is no bus of your own; garage.add gives you one.");
    }
    jobs::JobLevelData job;
    job.id = "Console";
    job.jobType = jobs::JobType::Freight;
    job.sourceID = world::WorldMap::FindCity(arguments[0]);
    job.destinationID = world::WorldMap::FindCity(arguments[1]);
    const auto stand = Resources::Load<career::FactoryInfo>("Career/Factories")->GetRandomFactorySO();
    // Both ends get the same stand, picked at random; only the cities tell them apart.
    job.sourceFactoryID = job.destinationFactoryID = stand->GetFactoryID();
    job.noOfTerrains = tiles;
    // Four tiles of 50,000 m are 200,000 m, which the calculator below gets as 200 km. The length
    // doesn't depend on the cities.
    job.distanceInMeters = tiles * metresPerTile;
    job.xpCount = 100;
    // If no earnings can be worked out, the job keeps its initial reward and the ride begins all
    // the same.
    if (const auto trip = jobs::TripEarningsCalculator::TryCalculate(*model, {}, job.distanceInMeters / 1000.0f)) {
        job.reward = static_cast<float>(trip->netFinal);
    }
    JobHandOver::DescribeContract({.job = job, .busID = bus->uniqueID}, *GameData::Load());
    LoadRide();
    return "";
}

} // namespace

void AddRideStartCommands() {
    Console::Add("ride.start", "CITY CITY [depot]: begins a ride from one to the other", StartRide);
    Console::Add("ride.curated", "NUMBER: begins a ride over tiles that were chosen by hand", StartCurated);
    Console::Add("ride.contract", "CITY CITY: as ride.start in the player's own bus, for what a contract pays",
                 StartContract);
}

} // namespace devtools
