#pragma once
// OwnedBuses: what the player's buses are good for, when a job asks for a class, a rating or an amenity. Buses whose
// model isn't in the catalogue count for nothing, and one that he rents like his own.

#include "game/garage/record/GarageSaveData.h"

#include <set>
#include <vector>

namespace jobs {

struct JobRequirementInfo;

class OwnedBuses {
public:
    using Bus = garage::GarageSaveData::Bus;

    // Those in the garage now.
    OwnedBuses();
    explicit OwnedBuses(const std::vector<Bus>& buses);

    bool IsEmpty() const { return _buses.empty(); }
    std::set<garage::BusType> GetClasses() const;

    bool OwnsBusOfType(garage::BusType type) const;
    bool OwnsModel(garage::BusType type, garage::VehicleID model) const;
    bool MeetsRating(garage::BusType type, float rating) const;
    bool OwnsBoughtAmenity(garage::BusType type, garage::AmenityType amenity) const;

    // Looks again whether the requirements of a stored job are met.
    void RefreshIsLocked(JobRequirementInfo& info, int masterLevel) const;

private:
    friend class JobRequirementController;

    struct Known {
        Bus bus; // none of a rented one
        engine::Ref<garage::VehicleSO> model;

        const garage::VehicleAmenitiesSaveItem* TryGetAmenity(garage::AmenityType type) const {
            return bus ? bus->TryGetAmenity(type) : nullptr;
        }
    };

    std::vector<Known> _buses; // in the garage's order
};

} // namespace jobs
