/*
 * Answers whether the player's buses satisfy a job's requirements. The constructors pair each bus
 * with its catalogue model once, and every question afterwards scans that list, so an object shows
 * the garage's membership as it was when built. RefreshIsLocked puts these questions to a stored
 * job and writes the answers back into it.
 */
#include "game/jobs/requirements/OwnedBuses.h"

#include "engine/core/ReadNumber.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/requirements/JobRequirementInfo.h"
#include "game/jobs/rules/JobMasterLevelGate.h"

#include <algorithm>

using garage::AmenityType;
using garage::BusType;

namespace jobs {

// The owned buses are added first by the other constructor, so a rented one ends up last in the
// list.
OwnedBuses::OwnedBuses() : OwnedBuses(garage::GarageSaveData::Instance()->truckSaveDatas) {
    garage::VehicleID rented{};
    engine::Ref<garage::VehicleSO> model;
    if (garage::GarageSaveData::TryGetRentedTruck(rented) &&
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(rented, model)) {
        // The empty bus marks it as rented: the model still answers for class, model and rating,
        // but TryGetAmenity returns null, so a rented bus can't meet an amenity requirement.
        _buses.push_back({{}, model});
    }
}

OwnedBuses::OwnedBuses(const std::vector<Bus>& buses) {
    for (const Bus& bus : buses) {
        engine::Ref<garage::VehicleSO> model;
        if (bus && garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
            _buses.push_back({bus, model});
        }
    }
}

std::set<BusType> OwnedBuses::GetClasses() const {
    std::set<BusType> classes;
    for (const Known& owned : _buses) {
        classes.insert(owned.model->truckType);
    }
    // A model without a class would otherwise put None among the classes.
    classes.erase(BusType::None);
    return classes;
}

bool OwnedBuses::OwnsBusOfType(BusType type) const {
    return std::ranges::any_of(_buses, [type](const Known& owned) { return owned.model->truckType == type; });
}

bool OwnedBuses::OwnsModel(BusType type, garage::VehicleID model) const {
    return std::ranges::any_of(
        _buses, [&](const Known& owned) { return owned.model->truckType == type && owned.model->vehicleID == model; });
}

bool OwnedBuses::MeetsRating(BusType type, float rating) const {
    // One and the same bus must have both the class and the rating; a comfortable bus of another
    // class doesn't help.
    return std::ranges::any_of(_buses, [&](const Known& owned) {
        return owned.model->truckType == type && owned.model->comfortMeter >= rating;
    });
}

bool OwnedBuses::OwnsBoughtAmenity(BusType type, AmenityType amenity) const {
    return amenity != AmenityType::None && std::ranges::any_of(_buses, [&](const Known& owned) {
               const garage::VehicleAmenitiesSaveItem* item = owned.TryGetAmenity(amenity);
               return owned.model->truckType == type && item && item->isBought;
           });
}

// A name that no city has asks for nothing.
static bool IsCityOwned(const std::string& name) {
    const auto city = engine::FromText<world::TerrainID>(name);
    // The order matters: the city is dereferenced only after it is known to have been read.
    return !city || *city == world::TerrainID::None || company::HeadQuartersSaveData::IsBranchOfficeBought(*city);
}

void OwnedBuses::RefreshIsLocked(JobRequirementInfo& info, int masterLevel) const {
    // The total is built anew from the rows, so a job without requirements ends up unlocked.
    info.isLocked = false;
    for (RequirementLockedState& state : info.requirementTypeWithState) {
        switch (state.jobRequirementType) {
        case JobRequirementType::BusClass:
            state.isLocked = !OwnsBusOfType(info.busType);
            break;
        case JobRequirementType::Level:
            // Text that isn't a number leaves the row's earlier state as it was. The same holds
            // for ratings below.
            if (const auto level = engine::ParseNumber<int>(state.requirement)) {
                state.isLocked = JobMasterLevelGate::IsLocked(masterLevel, *level);
            }
            break;
        case JobRequirementType::Rating:
            if (const auto rating = engine::ParseNumber<float>(state.requirement)) {
                state.isLocked = !MeetsRating(info.busType, *rating);
            }
            break;
        case JobRequirementType::Amenities:
            state.isLocked = !OwnsBoughtAmenity(info.busType, info.amenityType);
            break;
        case JobRequirementType::City:
            state.isLocked = !IsCityOwned(state.requirement);
            break;
        // Livery rows come here and keep their stored state, which still counts towards the total
        // below.
        default:
            break;
        }
        info.isLocked |= state.isLocked;
    }
}

} // namespace jobs
