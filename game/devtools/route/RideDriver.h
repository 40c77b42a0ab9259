#pragma once
// RideDriver: drives the bus of a ride where its driver is to go, lane by lane, and farther as tiles come: for tests,
// pictures and measurements. It waits behind other vehicles and at red lights.
//
//   RideDriver& driver = RideDriver::TakeWheel();
//   driver.SetResting(true);                     // until people are in

#include "game/devtools/route/RouteDriver.h"

namespace devtools {

class RideDriver : public RouteDriver {
    COMPONENT(RideDriver, RouteDriver)

public:
    // Of the ride's bus; throws without one.
    static RideDriver& TakeWheel();

    // Feet off the pedals.
    void SetResting(bool isResting) { _isResting = isResting; }

    float GetThrottle() override { return _isResting ? 0.0f : RouteDriver::GetThrottle(); }
    float GetBrake() override { return _isResting ? 0.0f : RouteDriver::GetBrake(); }

protected:
    float GetNextHalt() const override { return std::min(RouteDriver::GetNextHalt(), _clearUntil); }

private:
    void EachFrame();
    bool TryFindWay(engine::Vector3 destination);
    float FindClearWay() const;

    float _clearUntil = engine::infinity; // metres along the way

    int _lastWaypoint = -1; // of the way
    engine::Vector3 _destination;
    bool _isResting = false;
};

// "ride.drive": the bus drives by itself.
void AddRideDriverCommand();

} // namespace devtools
