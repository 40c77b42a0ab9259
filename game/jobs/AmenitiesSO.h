#pragma once
// AmenitiesSO: what each amenity of a bus is worth to its passengers: the data asset "Jobs/Amenities".

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/garage/VehicleIds.h"

#include <vector>

namespace jobs {

GAME_ENUM(AmenityRevenueCategory, int, None, Comfort, Convenience, Safety, Hygiene)

struct Amenity {
    garage::AmenityType amenityType = garage::AmenityType::None;
    bool availabilityStatus = false;
    float value = 0.0f; // its score
    engine::Ref<engine::Sprite> _hudIcon;
    AmenityRevenueCategory revenueCategory = AmenityRevenueCategory::None;
    float boostPercent = 0.0f; // a share that is added to the price, or to the seats that are sold
    std::int32_t installCost = 0;
    float weight = 0.0f; // when people choose their seats
    RECORD(Amenity, amenityType, availabilityStatus, value, _hudIcon, revenueCategory, boostPercent, installCost,
           weight)
};

class AmenitiesSO : public engine::DataAsset {
    DATA_ASSET(AmenitiesSO, DataAsset)

public:
    std::vector<Amenity> amenities;
    FIELDS(amenities)

    static AmenitiesSO& Get();

    const Amenity* TryGetAmenity(garage::AmenityType type) const; // or null
    float GetAmenityScore(garage::AmenityType type) const;        // 0 for one that isn't listed
    float TotalAmenities() const;                                 // the score of all that are available

    static void AddCommands();
};

} // namespace jobs
