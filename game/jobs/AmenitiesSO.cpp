#include "game/jobs/AmenitiesSO.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace jobs {

DATA_ASSET_CODE(AmenitiesSO)

AmenitiesSO& AmenitiesSO::Get() { return *engine::Resources::Load<AmenitiesSO>("Jobs/Amenities"); }

const Amenity* AmenitiesSO::TryGetAmenity(garage::AmenityType type) const {
    const auto row = std::ranges::find(amenities, type, &Amenity::amenityType);
    return row != amenities.end() ? &*row : nullptr;
}

float AmenitiesSO::GetAmenityScore(garage::AmenityType type) const {
    const Amenity* amenity = TryGetAmenity(type);
    return amenity ? amenity->value : 0.0f;
}

float AmenitiesSO::TotalAmenities() const {
    float total = 0.0f;
    for (const Amenity& amenity : amenities) {
        total += amenity.availabilityStatus ? amenity.value : 0.0f;
    }
    return total;
}

} // namespace jobs
