#pragma once
// DetourPart: what every part of DetourSystem has at hand: the ride. What else a part asks, its constructor names;
// tools/borders.txt holds their order.
//
// In comments of the parts "he" is the driver.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class DetourPart {
public:
    DetourPart(const DetourPart&) = delete;
    DetourPart& operator=(const DetourPart&) = delete;

protected:
    explicit DetourPart(const RideSystem& system) : _system(system) {}
    ~DetourPart() = default;

    GameManager& GetRide() const { return _system.GetRide(); }

private:
    const RideSystem& _system;
};

} // namespace gameflow
