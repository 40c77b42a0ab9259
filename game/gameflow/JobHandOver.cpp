#include "game/gameflow/JobHandOver.h"

#include "engine/assets/Resources.h"
#include "game/career/places/BusPlaces.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/tutorial/EventItemInfo.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/economy/Fares.h"
#include "game/jobs/events/JobReports.h"
#include "game/jobs/generation/JobWays.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/routes/CuratedTerrainGeneration.h"

#include <algorithm>

using engine::Ref;
using engine::Resources;
using engine::ToText;
using foundation::GameDebug;

namespace gameflow {

bool JobHandOver::DescribeQuickJob(const jobs::JobLevelData& job, GameData& ride) {
    Ref<garage::VehicleSO> model;
    if (!garage::GarageInfo::Get().truckInfo->TryGetTruckSO(job.quickJobTruck, model)) {
        GameDebug::LogError("Build Save Is Null");
        return false;
    }
    ride.BeginRide();
    ride.levelRewardData.baseCash = job.reward;
    ride.levelRewardData.rewardSkillPoints = job.xpCount;
    ride.passengerCount = job.GetPassengerCount();
    ride.rideDuration = job.durationInSeconds;
    career::PlayerData::UpdateWeightCheckLicence(false); // one certificate a ride
    garage::GarageSaveData::Instance()->equippedTruckUniqueId.clear();
    garage::GarageSaveData::Save();
    OnJobStart(job, model->GenerateBaseTruck(), ride);
    ride.HandOver();
    return true;
}

bool JobHandOver::DescribeTutorial(GameData& ride) {
    const EventItem* item = EventItemInfo::Get().TryGetEventItem(EventManagerEnum::Tutorial);
    if (!item) {
        return false;
    }
    jobs::JobLevelData job = item->jobLevelData;
    job.distanceInMeters = jobs::JobWays::GetDistance(job.sourceID, job.destinationID, job.noOfTerrains);
    constexpr int mostReward = 1'000'000;
    int reward = 0;
    services::ABTestingManager::Instance().TryGetValue("onboarding_reward", reward, static_cast<int>(job.reward));
    job.reward = static_cast<float>(std::clamp(reward, 0, mostReward));
    if (!DescribeQuickJob(job, ride)) {
        return false;
    }
    ride.passengerCount = item->passengerCount;
    ride.HandOver();
    return true;
}

// --- Contracts ---

static void SetContractPay(float pay, GameData& ride) {
    ride.levelEndReward = ride.levelEndRewardNet = ride.levelRewardData.baseCash = pay;
}

bool JobHandOver::DescribeContract(const jobs::JobOrder& order, GameData& ride, GameType type) {
    const jobs::JobLevelData& job = order.job;
    const auto own = garage::GarageSaveData::TryGetTruckSaveData(order.busID);
    garage::VehicleID modelID = own ? own->truckID : garage::VehicleID::None;
    Ref<garage::VehicleSO> model;
    if ((!own && !garage::GarageSaveData::TryGetRentedTruck(modelID)) ||
        !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(modelID, model)) {
        GameDebug::LogError("Build Save Is Null");
        return false;
    }
    ride.BeginRide();
    ride.gameType = type;
    const jobs::Fare fare = jobs::Fares(job, order.busID).Get(order.ticketPrice);
    ride.passengerCount = fare.passengers;
    ride.ticketPrice = fare.ticketPrice;
    ride.levelEndRewardGross = static_cast<float>(fare.tickets);
    SetContractPay(static_cast<float>(fare.left), ride);
    ride.levelRewardData.rewardSkillPoints = job.xpCount;
    ride.rideDuration = job.durationInSeconds;
    career::PlayerData::UpdateWeightCheckLicence(false); // one certificate a ride
    ride.vehicleSpawnData.uniqueID = order.busID;
    garage::GarageSaveData::SetTruckAsEquipped(order.busID);
    OnJobStart(job, own ? own->truckBuildSaveData : model->GenerateBaseTruck(), ride);
    if (own) {
        ride.vehicleSpawnData.truckCustomizationPreset = own->GetCurrentCustomization();
        ride.vehicleSpawnData.outfit = garage::GetOutfit(*own);
    }
    ride.HandOver();
    return true;
}

// --- A ride that was left ---

const CheckPointSaveDataItem* JobHandOver::TryGetLeftRide() {
    const auto left = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    if (!left || !left->isSaveDataAvailable || !left->hasCheckPointPose || !left->job || !left->job->IsPossible()) {
        return nullptr;
    }
    garage::VehicleID rented{};
    Ref<garage::VehicleSO> lent;
    const bool hasBus = left->job->jobType == jobs::JobType::Quick
                            ? garage::GarageInfo::Get().truckInfo->TryGetTruckSO(left->job->quickJobTruck, lent)
                        : left->busID.empty() ? garage::GarageSaveData::TryGetRentedTruck(rented)
                                              : garage::GarageSaveData::TryGetTruckSaveData(left->busID) != nullptr;
    return hasBus ? left.get() : nullptr;
}

bool JobHandOver::DescribeLeftRide(GameData& ride) {
    const CheckPointSaveDataItem* left = TryGetLeftRide();
    const bool hadCertificate = career::PlayerData::Instance()->isWeightCheckCertificateBought; // perhaps for an ad
    if (!left || !(left->job->jobType == jobs::JobType::Quick
                       ? DescribeQuickJob(*left->job, ride)
                       : DescribeContract({.job = *left->job, .busID = left->busID, .ticketPrice = left->ticketPrice},
                                          ride, left->gameType))) {
        return false;
    }
    if (left->levelEndReward > 0.0f) { // his bus may have got better since, or his offices
        SetContractPay(left->levelEndReward, ride);
        ride.HandOver();
    }
    ride.vehicleSpawnData.spawnFrom = SpawnFrom::GameDataAndCheckPointSaveData;
    ride.passengerCount = left->passengerCount;
    ride.levelRewardData.extraIncome = left->extraIncome;
    ride.roadEvents = left->roadEvents;
    career::PlayerData::UpdateWeightCheckLicence(hadCertificate || left->moneySpentedInWeightCheck > 0);
    return true; // handed over without what it was left with: a player who starts again begins at the first stand
}

// Its drivers have put a fan onto the dashboard.
static std::optional<garage::BusOutfit> GetLendersOutfit(const jobs::JobLevelData& job) {
    const jobs::CompetitorInfoItem* company = nullptr;
    jobs::BusSkin* skin = nullptr;
    if (jobs::CompetitorInfoData::Get().TryGetCompetitorInfo(job.quickJobContractorName, company) &&
        company->TryGetBusSkin(job.quickJobTruck, skin)) {
        garage::BusOutfit outfit = skin->livery;
        outfit.parts = {{garage::CustomizablePartType::Fan, garage::CustomizationType::Type1}};
        return outfit;
    }
    return std::nullopt;
}

void JobHandOver::OnJobStart(const jobs::JobLevelData& job, const garage::VehicleBuildSaveData& build, GameData& ride) {
    SpawnData& bus = ride.vehicleSpawnData;
    bus.SetBus(build);
    if (Ref<garage::VehicleSO> model; garage::GarageInfo::Get().truckInfo->TryGetTruckSO(build.truckID, model)) {
        ride.vehicleInitializationData = model->vehicleInitializationData;
    }
    if (job.jobType == jobs::JobType::Quick) {
        bus.truckCustomizationPreset.emplace().customizationOptions = {
            {garage::CustomizablePartType::Cabin, job.liveryType}};
        bus.outfit = GetLendersOutfit(job);
        ride.liveryType = job.liveryType;
    }

    ride.jobID = job.id;
    ride.eventManagerEnum = EventItemInfo::Get().GetEventOf(job.id);
    ride.job = std::make_shared<jobs::JobLevelData>(job);
    ride.jobType = job.jobType;
    ride.isAdJob = job.isAdJob;
    ride.curatedSOIndex = job.curatedSOIndex;
    ride.quickJobContractorName = job.quickJobContractorName;
    ride.quickJobStartCondition = job.quickJobStartCondition;
    ride.quickJobStartCleanliness = job.quickJobStartCleanliness;

    PlayableRouteData& route = ride.playableRouteData;
    route.source = job.sourceID;
    route.destination = job.destinationID;
    route.totalDistance = job.distanceInMeters;
    route.noOfTerrains = job.noOfTerrains;
    route.distanceType = job.distanceType;
    route.needToVisitRestStop = job.jobType == jobs::JobType::Freight || job.hasRestStop;
    route.needToSpawnFromDepot = job.needToSpawnFromDepot;
    route.routeLoadTypeData.useSaveData = true;
    if (job.curatedSOIndex >= 0) {
        TrySetCuratedRoute(job.curatedSOIndex, ride);
    }
    SetStands(job, route);
    BindEnvironment(job, ride);
    Report(job, ride);
}

bool JobHandOver::TrySetCuratedRoute(int indexData, GameData& ride) {
    Ref<world::CuratedTerrainGenerationSO> level;
    RouteLoadTypeData load;
    if (!world::CuratedTerrainGenerationInfo::Load()->TryGetCuratedTerrainGenerationSOByIndexData(indexData, level) ||
        !level->TryGetRouteLoadTypeData(load)) {
        return false;
    }
    PlayableRouteData& route = ride.playableRouteData;
    if (!route.IsRouteSetFromSourceToDestination()) {
        route.source = world::ZelIdShims::ToTerrainID(load.terrainGenData->front().terrainID);
        route.destination = world::ZelIdShims::ToTerrainID(load.terrainGenData->back().terrainID);
    }
    route.noOfTerrains = static_cast<int>(load.terrainGenData->size());
    route.needToVisitRestStop = level->needToVisitRestStop;
    route.needToSpawnFromDepot = level->needToSpawnFromDepot;
    route.routeLoadTypeData = std::move(load);
    return true;
}

void JobHandOver::SetStands(const jobs::JobLevelData& job, PlayableRouteData& route) {
    const auto factories = Resources::Load<career::FactoryInfo>("Career/Factories");
    Ref<career::FactoryItemSO> stand;
    if (factories->TryGetFactory(job.sourceFactoryID, stand)) {
        route.sourceResourceID = stand->GetResourceID();
        route.spawnFactoryID = stand->GetFactoryID();
    }
    if (factories->TryGetFactory(job.destinationFactoryID, stand)) {
        route.destinationResourceID = stand->GetResourceID();
        route.destinationFactoryID = stand->GetFactoryID();
    }
    if (job.needToSpawnFromDepot) { // else the bus begins at the stand
        const auto depot = Resources::Load<career::DepotInfo>("Career/Depots")->GetRandomDepotSO();
        route.spawnResourceID = depot ? depot->GetResourceID() : world::ResourceID::None;
    }
}

// A job without a departure begins on a clear morning.
void JobHandOver::BindEnvironment(const jobs::JobLevelData& job, GameData& ride) {
    const auto plan = weather::RideEnvironmentPlan::FromDeparture(
        job.weatherAndTime.value_or(weather::EnvironmentWeatherWithTime()), job.id);
    ride.rideEnvironmentPlan = plan;
    ride.environmentInputData = {plan.startWeather, plan.startHour, plan.startMinute};
}

void JobHandOver::Report(const jobs::JobLevelData& job, const GameData& ride) {
    const std::string mode = job.jobType == jobs::JobType::Quick ? "QuickJobMode"
                             : ride.gameType == GameType::Custom ? "CustomMode"
                                                                 : "JobMode";
    jobs::ReportJobStart(mode, job, ride.vehicleSpawnData.truckBuildSaveData->truckID);
    jobs::ReportJob(mode, {"Weather", std::string(ToText(ride.environmentInputData.environmentWeatherPreset))});
    jobs::ReportJob(mode, {"Location", std::string(ToText(job.sourceID)), std::string(ToText(job.destinationID))});
}

} // namespace gameflow
