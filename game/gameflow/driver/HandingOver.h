#pragma once
// HandingOver: how the player gets the wheel back. A moving bus keeps its lane and brakes for whoever is ahead until he
// steers anew, has held the wheel for a second, or has had time to look at a straight road. For so long it gets no
// faster by itself. It doesn't brake against him once he steps on the throttle.

#include "game/gameflow/driver/PlaceBesideLane.h"

namespace gameflow {

class HandingOver {
public:
    HandingOver(RouteDriver& driver, OwnBus& bus, const PlaceBesideLane& place)
        : _driver(driver), _bus(bus), _place(place) {}

    void Begin();
    bool HasPlayerTakenOver(); // each frame until then
    void End() { _isBrakeStillDown = false; }

    engine::VehicleInputValues AskPlayer() const; // what he does with wheel and pedals

    // --- While he gets it ---

    float GetTopSpeed() const;     // m/s
    float GetMostThrottle() const; // share of the pedal
    bool DrivesOn() const;         // it doesn't brake against him

    // --- Always ---

    void HoldPedals(engine::VehicleInputValues& wanted) const; // against him, or for him
    bool TurnsWheel(float hisSteering) const;                  // he steers himself

private:
    bool IsCalm() const; // it needs nobody's hand
    bool IsHis(const engine::VehicleInputValues& his, bool isCalm) const;
    void NoticeWhatHeLetGo(const engine::VehicleInputValues& his);

    RouteDriver& _driver;
    OwnBus& _bus;
    const PlaceBesideLane& _place;
    bool _isFootStillDown = false;  // on the throttle, from before
    bool _isHandStillOn = false;    // the wheel, from before
    bool _isBrakeStillDown = false; // since he took the wheel: it holds the bus
    float _speedThen = 0.0f;        // m/s
    double _until = 0.0;            // game time: he has had a look at the road
    double _steersSince = 0.0;
};

} // namespace gameflow
