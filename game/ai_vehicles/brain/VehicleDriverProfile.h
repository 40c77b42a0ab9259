#pragma once
// VehicleDriverProfile: a data asset with a driver's temperament, from calm to hurried: content/Drivers.

#include "engine/assets/DataAsset.h"

namespace ai_vehicles {

class VehicleDriverProfile : public engine::DataAsset {
    DATA_ASSET(VehicleDriverProfile, DataAsset)

public:
    float desiredSpeedRatio = 1.0f; // of the top speed
    float minFollowGap = 3.5f;      // metres behind a standing lead
    float emergencyBrakeDistance = 2.0f;
    float overtakeDesire = 0.6f;     // a lead slower than this share of his own wish is worth a pass
    float laneDiscipline = 0.85f;    // how likely he keeps to the kerb lane
    float laneChangeCooldown = 2.5f; // seconds
    float minRearTTC = 3.0f;         // seconds that he leaves to those behind
    bool allowFreeOvertake = true;
    bool allowFreePassWithDestination = false;
    float patience = 4.0f;     // seconds
    float hornPatience = 3.0f; // seconds

    FIELDS(desiredSpeedRatio, minFollowGap, emergencyBrakeDistance, overtakeDesire, laneDiscipline, laneChangeCooldown,
           minRearTTC, allowFreeOvertake, allowFreePassWithDestination, patience, hornPatience)
};

} // namespace ai_vehicles
