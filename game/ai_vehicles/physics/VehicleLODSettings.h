#pragma once
// VehicleLODSettings: how much work is spent on vehicles, by their distance from the nearest camera.

#include "engine/core/Fields.h"
#include "game/traffic/TrafficReach.h"

#include <vector>

namespace ai_vehicles {

struct VehicleLODSettings {
    struct Band {
        float maxDistance = 0.0f;  // metres; each band reaches farther than the one before
        int physicsStride = 1;     // steers and accelerates anew only every so many steps
        bool animateWheels = true; // each wheel feels the road, turns, steers and springs
        RECORD(Band, maxDistance, physicsStride, animateWheels)
    };

    float refreshInterval = 0.25f; // seconds between two looks at the distances
    float aiSpeedRatio = 1.0f;     // of the speed that drivers would like, 0.1 to 1
    float cullDistance = traffic::TrafficReach::frozenFrom;
    bool freezeBeyondLastBand = true; // else they drive on as in the last band
    std::vector<Band> bands = {
        {40, 1, true}, {90, 2, true}, {160, 4, false}, {traffic::TrafficReach::frozenFrom, 8, false}};

    RECORD(VehicleLODSettings, refreshInterval, aiSpeedRatio, cullDistance, freezeBeyondLastBand, bands)

    int GetBandCount() const { return static_cast<int>(bands.size()); }
    // -1 beyond the last one.
    int GetBandIndex(float distance) const;
    int GetStride(int band) const;
    bool GetAnimateWheels(int band) const;
};

// Told to a vehicle whenever its band changes.
struct VehicleLodState {
    static constexpr int CulledBand = -1;

    int Band = 0;
    int PreviousBand = CulledBand; // also when there was none
    int Stride = 1;
    float Distance = 0.0f; // metres, from the nearest camera
    bool Culled = false;   // too far away: it stands still
    bool AnimateWheels = false;
};

} // namespace ai_vehicles
