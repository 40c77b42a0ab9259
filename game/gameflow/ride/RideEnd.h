#pragma once
// RideEnd: ends the ride and opens the end screen. So far it leads back to the menu, unpaid.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class RideEnd : public RideSystem {
    COMPONENT(RideEnd, RideSystem)

public:
    void MarkRideStarted() { _rideStarted = true; }
    bool HasRideStarted() const { return _rideStarted; }
    void OpenEndScreen();

private:
    bool _rideStarted = false;
};

} // namespace gameflow
