/*
 * Turns a player's wish into a freight job. FindWay looks up the road between the two cities,
 * GetLengths offers the parts of it that can be chosen, and MakeCustomRide cuts the road to the
 * wished length and fills in the job. The reward comes from the usual trip calculation, reduced to
 * a share.
 */
#include "game/jobs/custom/CustomRide.h"

#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/economy/JobRewardUtils.h"
#include "game/jobs/economy/TripEarningsCalculator.h"
#include "game/jobs/generation/JobWays.h"

#include <algorithm>

using garage::GarageSaveData;
using world::RouteInfo;
using world::TerrainID;

namespace jobs {

// In the plainest bus of its class: a better one earns more by itself.
static float GetIncome(garage::BusType type, float metres) {
    constexpr float share = 0.8f;
    std::vector<engine::Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(type, models);
    const auto trip = TripEarningsCalculator::TryCalculate(*models.front(), {}, metres / 1000.0f);
    return trip ? static_cast<float>(JobRewardUtils::RoundToNearestHundreds(share * static_cast<float>(trip->netFinal)))
                : 0.0f;
}

static std::optional<QuickJobPoolEntry> FindWay(TerrainID from, TerrainID to, RouteInfo& routeInfo) {
    const auto ways = JobWays::FindAll(routeInfo, {from, to}, ContractJobConfigSO::Get().bandTable);
    // The direction counts: a way from the second city to the first is passed over.
    const auto way = std::ranges::find_if(
        ways, [=](const QuickJobPoolEntry& each) { return each.source == from && each.destination == to; });
    return way != ways.end() ? std::optional(*way) : std::nullopt;
}

std::vector<DistanceType> GetLengths(TerrainID from, TerrainID to, RouteInfo& routeInfo) {
    const std::optional<QuickJobPoolEntry> way = FindWay(from, to, routeInfo);
    std::vector<DistanceType> lengths;
    for (const DistanceType part : {DistanceType::Short, DistanceType::Medium, DistanceType::Long}) {
        // Relies on the order of the enum. A way in the Long band gives Short, Medium and then
        // VeryLong; without a way only VeryLong is left.
        if (way && part < way->band) {
            lengths.push_back(part);
        }
    }
    lengths.push_back(DistanceType::VeryLong);
    return lengths;
}

std::optional<JobLevelData> MakeCustomRide(const CustomModeJobData& wish, RouteInfo& routeInfo) {
    const std::optional<QuickJobPoolEntry> way = FindWay(wish.PickupPoint, wish.DestinationPoint, routeInfo);
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(wish.uniqueID);
    engine::Ref<garage::VehicleSO> model;
    const JobBandEntry* longest = ContractJobConfigSO::Get().bandTable.TryGetBand(wish.longest);
    // TryGetTruckSO comes last because it reads bus, which has to be checked first.
    if (!way || !bus || !longest || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        return std::nullopt;
    }
    QuickJobPoolEntry chosen = *way;
    // The wish can only shorten the way: 12 terrains with a band limit of 5 become 5, while 3 stay
    // 3.
    chosen.noOfTerrains = std::min(chosen.noOfTerrains, longest->maxTerrains);
    chosen.band = std::min(chosen.band, wish.longest);
    JobLevelData job;
    JobWays::SetRoute(job, chosen, routeInfo);
    // Needs the distance, so SetRoute has to run before it.
    job.durationInSeconds = RouteInfo::GetTravelTimeForDistance(job.distanceInMeters);
    job.jobType = JobType::Freight;
    job.hasRestStop = true;
    job.vehicleType = {model->truckType};
    job.quickJobTruck = model->vehicleID;
    job.reward = GetIncome(model->truckType, RouteInfo::GetDistanceFromNoOfTerrains(chosen.noOfTerrains));
    job.xpCount = 1;
    job.weatherAndTime = {.weatherType = wish.SelectedWeather, .timeInHours = wish.SelectedTime};
    return job;
}

} // namespace jobs
