#pragma once
// JobRequirementInfo: what a contract asks for: a class of buses, and perhaps a level, a rating, an amenity or a
// livery. It is stored with the job. Each requirement remembers whether it was met when that was last checked.

#include "engine/core/Fields.h"
#include "game/garage/VehicleIds.h"

#include <string>
#include <vector>

namespace jobs {

GAME_ENUM(JobRequirementType, int, BusClass, Livery, Level, Rating, Amenities, City)

struct RequirementLockedState {
    JobRequirementType jobRequirementType = JobRequirementType::BusClass;
    bool isLocked = false;
    std::string requirement; // the level, the rating, the amenity's name; empty for other kinds
    RECORD(RequirementLockedState, jobRequirementType, isLocked, requirement)
};

struct JobRequirementInfo {
    garage::BusType busType = garage::BusType::None;
    std::vector<RequirementLockedState> requirementTypeWithState;
    bool isLocked = false; // one of them is
    std::string message;   // why, for the player
    std::string requirement;
    garage::VehicleID vehicleID = garage::VehicleID::None;
    garage::CustomizationType skinCustomizationType = garage::CustomizationType::None;
    garage::AmenityType amenityType = garage::AmenityType::None;
    RECORD(JobRequirementInfo, busType, requirementTypeWithState, isLocked, message, requirement, vehicleID,
           skinCustomizationType, amenityType)

    // The first of its kind, or null.
    const RequirementLockedState* TryGetRequirement(JobRequirementType type) const;
    bool IsLocked(JobRequirementType type) const {
        const RequirementLockedState* state = TryGetRequirement(type);
        return state && state->isLocked;
    }
};

} // namespace jobs
