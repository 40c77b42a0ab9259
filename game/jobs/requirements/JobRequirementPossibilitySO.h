#pragma once
// JobRequirementPossibilitySO: what contracts may ask for, by the class of their bus: the data asset
// "Jobs/Requirements".

#include "engine/assets/DataAsset.h"
#include "game/jobs/requirements/JobRequirementInfo.h"

#include <vector>

namespace jobs {

// One set of requirements that a job of the class may get.
struct JobRequirementPossibilityData {
    garage::BusType busType = garage::BusType::None;
    std::vector<JobRequirementType> jobRequirementTypes;
    bool isSpecificBus = false; // this model, not only its class
    garage::VehicleID busId = garage::VehicleID::None;
    bool isSpecificLivery = false;
    garage::CustomizationType skinCustomizationType = garage::CustomizationType::None;
    bool isSpecificRatings = false;
    float rating = 1.0f; // at least
    RECORD(JobRequirementPossibilityData, busType, jobRequirementTypes, isSpecificBus, busId, isSpecificLivery,
           skinCustomizationType, isSpecificRatings, rating)
};

struct JobRequirementData {
    garage::BusType busType = garage::BusType::None;
    std::int32_t unlockedAtMasterLevel = 1;
    std::vector<JobRequirementPossibilityData> jobRequirementPossibilityDatas;
    RECORD(JobRequirementData, busType, unlockedAtMasterLevel, jobRequirementPossibilityDatas)
};

struct JobRequirementAmenitiesData {
    garage::BusType busType = garage::BusType::None;
    std::vector<garage::AmenityType> amenityTypes;
    RECORD(JobRequirementAmenitiesData, busType, amenityTypes)
};

class JobRequirementPossibilitySO : public engine::DataAsset {
    DATA_ASSET(JobRequirementPossibilitySO, DataAsset)

public:
    std::vector<JobRequirementData>
        jobRequirementPossibilityDatas; // by level, which a class ends where the next begins
    std::vector<JobRequirementAmenitiesData> jobRequirementAmenitiesDatas;
    std::int32_t maxLevelRequirementOverPlayer = 3;
    FIELDS(jobRequirementPossibilityDatas, jobRequirementAmenitiesDatas, maxLevelRequirementOverPlayer)

    const JobRequirementData* TryGetJobRequirementDatas(garage::BusType type) const; // the first of its class, or null

    // A level that a job of this class may ask for, not far above the player's. False when the row isn't in the table.
    bool GetRandomLevel(const JobRequirementData& data, int playerMasterLevel, int& randomLevel) const;
    // None and false for a class that asks for no amenities.
    bool TryGetRandomAmenity(garage::BusType type, garage::AmenityType& amenity) const;
};

} // namespace jobs
