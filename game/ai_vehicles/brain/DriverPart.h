#pragma once
// DriverPart: what every part of an AI driver's mind has at hand: his vehicle, how he drives, and the memory that all
// parts share. What else a part asks, its constructor names; tools/borders.txt holds their order.
//
// In comments of the parts "it" is this vehicle, "he" is anybody else on the road, and the lead is the one ahead.

#include "game/ai_vehicles/brain/OwnVehicle.h"

namespace ai_vehicles {

class DriverPart : protected DriverConstants {
public:
    DriverPart(const DriverPart&) = delete;
    DriverPart& operator=(const DriverPart&) = delete;

protected:
    explicit DriverPart(OwnVehicle& own) : _own(own), _settings(own.GetSettings()), _bb(own.GetBlackboard()) {}
    ~DriverPart() = default;

    // Whoever is ahead, if anybody.
    const PerceptionHit& GetLead() const { return _bb.Perception.Snapshot.Forward; }

    OwnVehicle& _own;
    const DriverSettings& _settings;
    VehicleBlackboard& _bb;
};

} // namespace ai_vehicles
