#pragma once
// CustomRide: a ride of the player's own choice, as a job: where it begins and ends, how far it goes, at which hour and
// in which weather.
//
//   CustomModeJobData wish{.PickupPoint = TerrainID::Chennai, .DestinationPoint = TerrainID::Salem};
//   if (const auto job = MakeCustomRide(wish, routeInfo)) ...

#include "game/jobs/records/JobLevelData.h"

namespace world {
class RouteInfo;
}

namespace jobs {

struct CustomModeJobData {
    world::TerrainID PickupPoint = world::TerrainID::None;
    world::TerrainID DestinationPoint = world::TerrainID::None;
    DistanceType longest = DistanceType::VeryLong; // GetLengths() says what differs
    std::int32_t SelectedTime = 6;                 // hour
    weather::WeatherType SelectedWeather = weather::WeatherType::Clear;
    std::string uniqueID = {}; // the player's bus
};

// A little less than contracts pay, as those also say when and where. Nothing where no road leads, or without the bus.
std::optional<JobLevelData> MakeCustomRide(const CustomModeJobData& wish, world::RouteInfo& routeInfo);

// How far one can go from one city towards the other: each shorter part, and last the whole way, VeryLong.
std::vector<DistanceType> GetLengths(world::TerrainID from, world::TerrainID to, world::RouteInfo& routeInfo);

} // namespace jobs
