#pragma once
// RatingSystem: the stars of the player's buses, 1 to 5. Those of a bus follow its last rides, those of the company its
// buses. The limits stand in the data asset "Garage/Ratings".
//
//   RatingSystem::ApplyTripRating(bus->uniqueID, 4.5f);     // after each ride
//   RatingSystem::GetCompanyRating();

#include "engine/assets/DataAsset.h"

#include <string>

namespace garage {

struct GarageSaveItem;

class RatingConfigSO : public engine::DataAsset {
    DATA_ASSET(RatingConfigSO, DataAsset)

public:
    float minRating = 1.0f;
    float maxRating = 5.0f;
    float defaultVehicleRating = 3.0f;
    int recentTripWindow = 5; // rides that count
    FIELDS(minRating, maxRating, defaultVehicleRating, recentTripWindow)

    static RatingConfigSO& Get();
    float ClampRating(float value) const;
};

class RatingSystem {
public:
    // Changes and saves the bus's record. Unknown buses, as lent ones, have none.
    static void ApplyTripRating(const std::string& uniqueID, float stars);

    static float GetVehicleRating(const std::string& uniqueID);
    static float GetCompanyRating();

private:
    static float AddToRecentAverage(GarageSaveItem& bus, float stars);
};

} // namespace garage
