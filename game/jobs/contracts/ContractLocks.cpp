#include "game/jobs/contracts/ContractLocks.h"

#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Maths.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/deals/BusDeals.h"
#include "game/jobs/economy/Fares.h"
#include "game/jobs/economy/JobRewardUtils.h"
#include "game/jobs/requirements/OwnedBuses.h"

#include <algorithm>
#include <iterator>
#include <tuple>

using career::PlayerData;
using company::HeadQuartersSaveData;
using engine::Format;
using engine::ToText;
using garage::BusConditionConfigSO;
using garage::BusDeals;
using garage::BusType;
using garage::GarageSaveData;

namespace jobs {

static BusType GetClass(const JobLevelData& job) {
    return job.vehicleType.empty() ? BusType::None : job.vehicleType.front();
}

// Jobs that begin after an advertisement need no offices.
static JobRequirementInfo Refresh(const JobLevelData& job) {
    JobRequirementInfo info = job.jobRequirementInfo.value_or(JobRequirementInfo());
    for (const world::TerrainID city : {job.sourceID, job.destinationID}) {
        if (!job.isAdJob && !HeadQuartersSaveData::IsBranchOfficeBought(city)) {
            info.requirementTypeWithState.push_back({JobRequirementType::City, true, std::string(ToText(city))});
        }
    }
    OwnedBuses().RefreshIsLocked(info, PlayerData::Instance()->gameLevel);
    return info;
}

std::vector<RequirementLockedState> ContractLocks::GetRequirements(const JobLevelData& job) {
    return Refresh(job).requirementTypeWithState;
}

struct AmenityOffer {
    std::string busID;
    int price = 0;
};

// In the player's own bus that gets it for least, of those at home.
static AmenityOffer FindAmenityOffer(const JobLevelData& job) {
    AmenityOffer cheapest;
    for (const std::string& id : ContractLocks::ListBuses(job)) {
        const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(id);
        const garage::VehicleAmenitiesSO* offer = nullptr;
        if (bus && garage::GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(bus->truckID, offer) &&
            (cheapest.busID.empty() || offer->price.buyingValue < cheapest.price)) {
            cheapest = {id, offer->price.buyingValue};
        }
    }
    return cheapest;
}

// The job's own message is from when it came onto the board: he may have bought what it asks for since.
static std::string TellMissing(const JobRequirementInfo& info) {
    if (info.IsLocked(JobRequirementType::Amenities)) {
        return Format("Need {0} to Drive This Job", GetPlainName(ToText(info.amenityType)));
    }
    return info.message.empty() ? "This job is locked, please check the requirements and try again" : info.message;
}

static ContractLock LockByAmenity(std::string lockType, const JobLevelData& job, const JobRequirementInfo& info) {
    const AmenityOffer offer = FindAmenityOffer(job);
    return {.lockType = std::move(lockType),
            .redirectTarget = "garage",
            .heading = "Job Locked",
            .message = TellMissing(info),
            .redirect = "Buy Amenities",
            .screen = ui::screens::garage,
            .busType = GetClass(job),
            .amenity = info.amenityType,
            .busID = offer.busID,
            .price = offer.price,
            .shortReason =
                info.amenityType != garage::AmenityType::None ? GetPlainName(ToText(info.amenityType)) : "Amenities"};
}

// Of the class, with the stars that the job asks for; null without one.
static engine::Ref<garage::VehicleSO> FindCheapestModel(const JobLevelData& job, const JobRequirementInfo& info) {
    const RequirementLockedState* stars = info.TryGetRequirement(JobRequirementType::Rating);
    const float rating = stars ? engine::ParseNumber<float>(stars->requirement).value_or(0.0f) : 0.0f;
    std::vector<engine::Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(GetClass(job), models);
    std::erase_if(models, [rating](const auto& model) { return model->comfortMeter < rating; });
    const auto cheapest =
        std::ranges::min_element(models, {}, [](const auto& model) { return model->priceData.buyingValue; });
    return cheapest != models.end() ? *cheapest : engine::Ref<garage::VehicleSO>();
}

// Of what the job asks for and the model doesn't come with.
static int GetAmenityPrice(const garage::VehicleSO& model, const JobRequirementInfo& info) {
    const garage::VehicleAmenitiesSO* offer = nullptr;
    const bool isMissing =
        info.IsLocked(JobRequirementType::Amenities) &&
        garage::GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(model.vehicleID, offer) &&
        std::ranges::count(offer->defaultAmenities, info.amenityType) == 0;
    return isMissing ? offer->price.buyingValue : 0;
}

// Stars belong to the model: nothing that can be bought for a bus gives it another one.
static ContractLock LockByRating(const JobLevelData& job, const JobRequirementInfo& info) {
    const std::string& wanted = info.TryGetRequirement(JobRequirementType::Rating)->requirement;
    ContractLock lock{.lockType = "rating",
                      .redirectTarget = "showroom",
                      .heading = "Job Locked",
                      .message = Format("Need {0} rating to Drive This Job", wanted),
                      .redirect = "Upgrade Bus",
                      .screen = ui::screens::showroom,
                      .busType = GetClass(job),
                      .shortReason = "Better bus"};
    if (const engine::Ref<garage::VehicleSO> cheapest = FindCheapestModel(job, info)) {
        lock.model = cheapest->vehicleID;
        lock.price = cheapest->priceData.buyingValue + BusDeals::GetPriceOfMissingSlot();
        lock.waitsForSlot = BusDeals::FindLevelForMissingSlot() != nullptr;
        lock.message += Format(". It belongs to the model: {0} has it.", cheapest->vehicleName);
        lock.shortReason = cheapest->vehicleName;
    }
    return lock;
}

static ContractLock LockByOffice(world::TerrainID city) {
    const std::string name = GetPlainName(ToText(city));
    const int price = company::CompanyDeals::GetOfficePrice(city);
    return {.lockType = "city",
            .redirectTarget = "map",
            .heading = "City Locked",
            .message =
                Format("Unlock City {0} to access and play this job. An office there costs <sprite name=Cash> {1}.",
                       name, foundation::CashFormatUtility::ToCashFormat(price)),
            .redirect = "Unlock City",
            .city = city,
            .price = price,
            .shortReason = name};
}

static std::optional<ContractLock> FindFirst(const JobLevelData& job, const JobRequirementInfo& info) {
    if (!GarageSaveData::IsTruckTypeBoughtOrRented(GetClass(job))) {
        garage::VehicleID rented{};
        const bool hasAny = GarageSaveData::HasTrucks() || GarageSaveData::TryGetRentedTruck(rented);
        const bool leadsToRent = !hasAny && GetClass(job) == garage::BusType::Economy;
        ContractLock lock{.lockType = "bus_required",
                          .redirectTarget = "showroom",
                          .heading = "Not Available",
                          .message =
                              hasAny ? Format("You have no {0} bus yet", ToText(GetClass(job))) : "You Don't own a bus",
                          .redirect = leadsToRent ? "Get a bus" : "Go to Showroom",
                          .screen = leadsToRent ? ui::screens::firstBus : ui::screens::showroom,
                          .busType = GetClass(job),
                          .waitsForSlot = BusDeals::FindLevelForMissingSlot() != nullptr,
                          .shortReason = std::string(ToText(GetClass(job)))};
        if (const engine::Ref<garage::VehicleSO> cheapest = FindCheapestModel(job, info)) {
            lock.model = info.IsLocked(JobRequirementType::Rating) ? cheapest->vehicleID : garage::VehicleID::None;
            lock.price =
                cheapest->priceData.buyingValue + GetAmenityPrice(*cheapest, info) + BusDeals::GetPriceOfMissingSlot();
        }
        return lock;
    }
    if (ContractLocks::ListBuses(job).empty()) {
        return ContractLock{.lockType = "bus_in_use",
                            .redirectTarget = "driver_menu",
                            .heading = "Bus Unavailable",
                            .message = "This bus is currently assigned to another driver. Please choose a different "
                                       "bus or manage the active job from the Driver Menu.",
                            .redirect = "Driver Menu",
                            .isBusAway = true,
                            .shortReason = "On the road"};
    }
    if (info.IsLocked(JobRequirementType::Amenities)) {
        return LockByAmenity("amenity", job, info);
    }
    if (info.IsLocked(JobRequirementType::Rating)) {
        return LockByRating(job, info);
    }
    if (info.IsLocked(JobRequirementType::Level)) {
        const std::string& level = info.TryGetRequirement(JobRequirementType::Level)->requirement;
        return ContractLock{
            .lockType = "master_level",
            .redirectTarget = "quick_jobs",
            .heading = "Job Locked",
            .message = Format("Reach Master Level {0} to unlock this job. Drive other contracts to earn XP and "
                              "level up.",
                              level),
            .redirect = "Quick jobs",
            .requiredLevel = engine::ParseNumber<int>(level).value_or(0),
            .shortReason = "Level " + level};
    }
    if (info.IsLocked(JobRequirementType::City)) { // last, so that nobody pays for a job that he can't drive then
        return LockByOffice(
            *engine::FromText<world::TerrainID>(info.TryGetRequirement(JobRequirementType::City)->requirement));
    }
    return info.isLocked ? std::optional(LockByAmenity("job_locked", job, info)) : std::nullopt;
}

// What he buys first is of no use to him without the office, unless that comes with his first bus.
std::optional<ContractLock> ContractLocks::Find(const JobLevelData& job) {
    const JobRequirementInfo info = Refresh(job);
    std::optional<ContractLock> lock = FindFirst(job, info);
    if (lock && lock->price > 0 && !lock->city && info.IsLocked(JobRequirementType::City)) {
        const auto city =
            *engine::FromText<world::TerrainID>(info.TryGetRequirement(JobRequirementType::City)->requirement);
        lock->price += company::CompanyDeals::ComesWithFirstBus(city) ? 0 : company::CompanyDeals::GetOfficePrice(city);
    }
    return lock;
}

std::vector<std::string> ContractLocks::ListBuses(const JobLevelData& job, bool isForDriver) {
    const std::string left = isForDriver ? askLeftBus() : std::string();
    using Worth = std::tuple<bool, bool, int>;
    std::vector<std::pair<Worth, std::string>> buses;
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        engine::Ref<garage::VehicleSO> model;
        if (garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model) &&
            std::ranges::count(job.vehicleType, model->truckType) > 0 && bus->CanDrive() && bus->uniqueID != left) {
            const bool isInYard = bus == GarageSaveData::GetHomeScreenBus();
            buses.push_back({{!isForDriver || BusConditionConfigSO::Get().CanStartRide(bus->GetBusCondition()),
                              isInYard != isForDriver, Fares(job, bus->uniqueID).Get().left},
                             bus->uniqueID});
        }
    }
    std::ranges::stable_sort(buses, std::greater(), &std::pair<Worth, std::string>::first);
    std::vector<std::string> ids;
    std::ranges::transform(buses, std::back_inserter(ids), &std::pair<Worth, std::string>::second);
    garage::VehicleID rentedID{};
    engine::Ref<garage::VehicleSO> rented;
    if (!isForDriver && GarageSaveData::TryGetRentedTruck(rentedID) &&
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(rentedID, rented) &&
        std::ranges::count(job.vehicleType, rented->truckType) > 0) {
        ids.emplace_back();
    }
    return ids;
}

std::string ContractLocks::ChooseBus(const JobLevelData& job, bool isForDriver) {
    const std::vector<std::string> buses = ListBuses(job, isForDriver);
    return buses.empty() ? "" : buses.front();
}

int ContractLocks::GetPay(const JobLevelData& job, bool isForDriver) {
    if (isForDriver) {
        constexpr float costPerKm = 100.0f / 150.0f; // what he needs on the way
        return std::max(
            0, JobRewardUtils::RoundToNearestHundreds(job.reward - job.distanceInMeters / 1000.0f * costPerKm));
    }
    if (job.jobType != JobType::Freight || !GarageSaveData::IsTruckTypeBoughtOrRented(GetClass(job))) {
        return engine::RoundToInt(job.reward);
    }
    return Fares(job, ChooseBus(job)).Get().left;
}

void ContractLocks::Report(const ContractLock& lock, const JobLevelData& job) {
    const int level = PlayerData::Instance()->gameLevel;
    const bool isAbove = lock.requiredLevel >= 1 && lock.requiredLevel >= level;
    analytics::ProgressionLockedEventArgs report;
    report.lockType = lock.lockType;
    report.requiredLevel = lock.requiredLevel;
    report.currentLevel = level;
    report.levelGap = isAbove ? lock.requiredLevel - level : 0;
    report.redirectOffered = true;
    report.redirectTarget = lock.redirectTarget;
    report.context = "job_menu";
    report.attemptedAction = "take_job";
    report.itemId = ToText(job.destinationID);
    report.itemType = ToText(GetClass(job));
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(report);
}

} // namespace jobs
