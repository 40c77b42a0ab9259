/*
 * Looks up amenities in the loaded table and adds up their scores, and prints the whole table
 * through a console command. The first row of a type counts, and a type without a row scores 0.
 */
#include "game/jobs/AmenitiesSO.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"

#include <algorithm>

namespace jobs {

DATA_ASSET_CODE(AmenitiesSO)

AmenitiesSO& AmenitiesSO::Get() { return *engine::Resources::Load<AmenitiesSO>("Jobs/Amenities"); }

const Amenity* AmenitiesSO::TryGetAmenity(garage::AmenityType type) const {
    const auto row = std::ranges::find(amenities, type, &Amenity::amenityType);
    // Points into the table, so it holds only as long as the rows aren't changed.
    return row != amenities.end() ? &*row : nullptr;
}

float AmenitiesSO::GetAmenityScore(garage::AmenityType type) const {
    const Amenity* amenity = TryGetAmenity(type);
    return amenity ? amenity->value : 0.0f;
}

float AmenitiesSO::TotalAmenities() const {
    float total = 0.0f;
    for (const Amenity& amenity : amenities) {
        // Unavailable rows are left out here, while GetAmenityScore returns their value all the
        // same.
        total += amenity.availabilityStatus ? amenity.value : 0.0f;
    }
    return total;
}

static std::string DescribeAmenities(const std::vector<std::string>& /*arguments*/) {
    const AmenitiesSO& table = AmenitiesSO::Get();
    std::string text;
    for (const Amenity& each : table.amenities) {
        // The boost is stored as a share, so 0.05 is printed as 5.0 %.
        text += engine::Format("{0}: score {1}, +{2:0.0} % on {3}{4}\n", engine::ToText(each.amenityType),
                               table.GetAmenityScore(each.amenityType), 100.0f * each.boostPercent,
                               engine::ToText(each.revenueCategory), each.availabilityStatus ? "" : ", not to be had");
    }
    return text + engine::Format("all that are to be had: {0}", table.TotalAmenities());
}

void AmenitiesSO::AddCommands() {
    engine::Console::Add("jobs.amenities", "says what passengers think each amenity is worth", DescribeAmenities);
}

} // namespace jobs
