#pragma once
// GameData: the description of the ride: where it goes, in which bus, and what it pays. The menu fills it in and loads
// the ride's scene; the ride reads it until the end screen. It is never written to a file.
//
//   GameData& ride = *GameData::Load();
//   ride.BeginRide();                       // first, always: nothing of the last ride stays
//   ride.playableRouteData.source = TerrainID::Chennai;
//   ...
//   ride.HandOver();                        // last: "reload" begins with this again

#include "engine/assets/DataAsset.h"
#include "game/gameflow/RideTypes.h"
#include "game/gameflow/ride/RoadEventPlan.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/VehicleBuild.h"
#include "game/jobs/JobTypes.h"
#include "game/weather/RideEnvironment.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/routes/RouteLoadTypeData.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace jobs {
struct JobLevelData;
}

namespace gameflow {

using world::RouteLoadType;
using world::RouteLoadTypeData;

struct PlayableRouteData {
    world::TerrainID source = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    float totalDistance = 0.0f;                                        // metres
    world::ResourceID spawnResourceID = world::ResourceID::None;       // the depot where the bus begins
    world::ResourceID sourceResourceID = world::ResourceID::None;      // the stand where passengers board
    world::ResourceID destinationResourceID = world::ResourceID::None; // the stand where they leave
    world::FactoryID spawnFactoryID = world::FactoryID::None;
    world::FactoryID destinationFactoryID = world::FactoryID::None;
    int noOfTerrains = 5; // tiles
    jobs::DistanceType distanceType = jobs::DistanceType::Short;
    bool needToVisitRestStop = true;
    bool needToSpawnFromDepot = true;
    RouteLoadTypeData routeLoadTypeData;

    bool IsSourceSet() const { return source != world::TerrainID::None; }
    bool IsDestinationSet() const { return destination != world::TerrainID::None; }
    bool IsRouteSetFromSourceToDestination() const { return IsSourceSet() && IsDestinationSet(); }
};

struct SpawnData : garage::VehicleValues {
    garage::BusType truckType = garage::BusType::None;
    SpawnFrom spawnFrom = SpawnFrom::GameData;
    std::string uniqueID; // the player's own bus; empty for one that is lent
    std::optional<garage::VehicleBuilderInput> truckBuilderInput;
    std::optional<garage::VehicleBuildSaveData> truckBuildSaveData;
    std::optional<garage::TruckCustomizationPreset> truckCustomizationPreset;
    std::optional<garage::BusOutfit> outfit; // as it leaves the factory without one

    // All of this that follows from how a bus is built.
    void SetBus(const garage::VehicleBuildSaveData& build);
};

// Shares are fractions: 0.25 is a quarter.
struct LevelRewardData {
    float baseCash = 0.0f;
    float rewardCash = 0.0f;
    float extraIncome = 0.0f; // earned on the way
    float revenuePecentage = 0.0f;
    float powerIncreasePercentage = 0.0f;
    int rewardSkillPoints = 0; // experience
    bool isNoFinesPayablePassEquipped = false;
};

// What the road has cost so far. It is taken from the pay.
struct RoadCharges {
    int toll = 0;
    int weightCheck = 0;
    bool isTollPaid = false; // and the bus still stands before the boom
};

// All that changes from ride to ride.
struct RideDescription {
    PlayableRouteData playableRouteData;
    SpawnData vehicleSpawnData;
    EventManagerEnum eventManagerEnum = EventManagerEnum::None;
    weather::EnvironmentInputData environmentInputData;
    std::optional<weather::RideEnvironmentPlan> rideEnvironmentPlan;
    LevelRewardData levelRewardData;
    RoadCharges roadCharges;
    std::optional<RoadEventPlan> roadEvents; // none before the ride has planned them
    garage::VehicleInitializationData vehicleInitializationData;

    std::string jobID;                       // empty for a ride of one's own choice
    std::shared_ptr<jobs::JobLevelData> job; // the same
    int curatedSOIndex = -1;                 // of the level made by hand that a quick job uses
    bool isAdJob = false;
    GameMode gameMode = GameMode::Local;
    GameType gameType = GameType::Job;
    jobs::JobType jobType = jobs::JobType::Quick;
    garage::CustomizationType liveryType = garage::CustomizationType::None; // of a contractor's bus
    std::string quickJobContractorName;
    float quickJobStartCondition = 0.0f; // percent, of a lent bus
    float quickJobStartCleanliness = 0.0f;

    int passengerCount = 0; // at the first stand
    int ticketPrice = 0;
    float levelEndReward = 0.0f; // what a contract pays
    float levelEndRewardGross = 0.0f;
    float levelEndRewardNet = 0.0f;
    float rideDuration = 0.0f; // seconds that the job allows
};

class GameData : public engine::DataAsset, public RideDescription {
    DATA_ASSET(GameData, DataAsset)

public:
    // The one that menu and ride share.
    static engine::Ref<GameData> Load();

    // Whoever begins to describe a ride calls this before anything else.
    void BeginRide() { static_cast<RideDescription&>(*this) = {}; }
    // Whoever has finished the description calls this before the ride's scene is loaded.
    void HandOver() { _handedOver = *this; }
    // The same ride anew: without what the one before earned, used up or changed.
    void RestartRide() { static_cast<RideDescription&>(*this) = _handedOver; }

    // Forgets cities and distance only.
    void Clear();
    bool HasRestStop() const { return playableRouteData.needToVisitRestStop; }
    bool IsContract() const { return job && jobType == jobs::JobType::Freight && gameType != GameType::Custom; }
    // The first ride of a new player, with a guide.
    bool IsTutorial() const { return eventManagerEnum == EventManagerEnum::Tutorial; }

private:
    RideDescription _handedOver;
};

} // namespace gameflow
