#pragma once
// JobLevelData: one job: where it leads, in which bus, what it pays, when it departs. The job boards hold them, and the
// one that is taken becomes the description of the ride.

#include "game/garage/VehicleIds.h"
#include "game/jobs/JobTypes.h"
#include "game/jobs/requirements/JobRequirementInfo.h"
#include "game/weather/RideEnvironment.h"
#include "game/world/ids/WorldIds.h"

#include <optional>
#include <string>
#include <vector>

namespace jobs {

struct JobLevelData {
    world::TerrainID sourceID = world::TerrainID::None; // the two cities
    world::TerrainID destinationID = world::TerrainID::None;
    std::string factoryName; // of the stand where it begins
    world::FactoryID sourceFactoryID = world::FactoryID::None;
    world::FactoryID destinationFactoryID = world::FactoryID::None;
    float distanceInMeters = 0.0f; // as the card shows it: a tile stands for 50 km
    DistanceType distanceType = DistanceType::Short;
    bool hasRestStop = false; // contracts always have one
    bool needToSpawnFromDepot = false;
    float reward = 0.0f;            // cash
    float durationInSeconds = 0.0f; // that the ride may take
    std::int32_t masterLevel = 0;
    world::StateID stateID = world::StateID::Default; // where it begins
    JobType jobType = JobType::Quick;
    JobState jobState = JobState::Unlocked;
    std::vector<garage::BusType> vehicleType; // that may drive it
    std::string id;
    std::int32_t noOfTerrains = 0;                             // tiles
    std::int32_t xpCount = 0;                                  // experience that it brings
    garage::VehicleID quickJobTruck = garage::VehicleID::None; // the bus that is lent
    bool isAdJob = false;                                      // begins after an advertisement, and pays more
    float preAdReward = 0.0f;                                  // what it would pay without
    std::string quickJobContractorName;                        // the company that lends its bus
    float quickJobStartCondition = 0.0f;                       // of that bus, in percent; 0 is not known yet
    float quickJobStartCleanliness = 0.0f;
    std::optional<JobRequirementInfo> jobRequirementInfo;                   // of contracts
    garage::CustomizationType liveryType = garage::CustomizationType::None; // of the lent bus
    std::int32_t curatedSOIndex = -1;                                       // of a route made by hand
    std::optional<weather::EnvironmentWeatherWithTime> weatherAndTime;
    RECORD(JobLevelData, sourceID, destinationID, factoryName, sourceFactoryID, destinationFactoryID, distanceInMeters,
           distanceType, hasRestStop, needToSpawnFromDepot, reward, durationInSeconds, masterLevel, stateID, jobType,
           jobState, vehicleType, id, noOfTerrains, xpCount, quickJobTruck, isAdJob, preAdReward,
           quickJobContractorName, quickJobStartCondition, quickJobStartCleanliness, jobRequirementInfo, liveryType,
           curatedSOIndex, weatherAndTime)

    std::string GetTimeInMinutes() const; // that the ride is likely to take: "42m", "1h 05m"
    float GetRewardWithoutAd() const { return isAdJob ? preAdReward : reward; }

    // Whether a ride can be made of it: records may have been damaged, or come from another version of the game.
    bool IsPossible() const;

    // The highest class that may drive it. Sorts the list; None of an empty one.
    garage::BusType GetAllowedTruckType();

    // The passengers who wait at the first stand of a quick job: 40 to 90 % of its bus's seats, at least 4. The same
    // job has the same ones.
    int GetPassengerCount() const;

    std::string ToString() const; // for the log
};

// The name of a city or a class, as players read it.
std::string GetPlainName(std::string_view enumerator);

} // namespace jobs
