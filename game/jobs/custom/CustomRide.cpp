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

std::optional<JobLevelData> MakeCustomRide(const CustomModeJobData& wish, RouteInfo& routeInfo) {
    const JobBandTable& bands = ContractJobConfigSO::Get().bandTable;
    const auto ways = JobWays::FindAll(routeInfo, {wish.PickupPoint, wish.DestinationPoint}, bands);
    const auto way = std::ranges::find_if(ways, [&wish](const QuickJobPoolEntry& each) {
        return each.source == wish.PickupPoint && each.destination == wish.DestinationPoint;
    });
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(wish.uniqueID);
    engine::Ref<garage::VehicleSO> model;
    const JobBandEntry* longest = bands.TryGetBand(wish.longest);
    if (way == ways.end() || !bus || !longest ||
        !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        return std::nullopt;
    }
    QuickJobPoolEntry chosen = *way;
    chosen.noOfTerrains = std::min(chosen.noOfTerrains, longest->maxTerrains);
    chosen.band = std::min(chosen.band, wish.longest);
    JobLevelData job;
    JobWays::SetRoute(job, chosen, routeInfo);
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
