#pragma once
// SharedIntent: what the others know of the vehicle, when it rests, and what it shows by its indicators.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Leads;
class Orders;
class OwnRoute;

class SharedIntent : public DriverPart {
public:
    SharedIntent(OwnVehicle& own, OwnRoute& route, Leads& leads, Orders& orders)
        : DriverPart(own), _route(route), _leads(leads), _orders(orders) {}

    void PublishIntent();
    void Withdraw(); // from all boards

    bool CanSleep(); // until `WakeSignal`
    bool WakeSignal() const;

    NodeStatus TurnSignal();
    float IntentAngleDeg() const;    // by which it means to turn
    bool NeedsRearAwareness() const; // as it may back up soon

private:
    std::uint8_t CountQueueBehind() const;

    OwnRoute& _route;
    Leads& _leads;
    Orders& _orders;

    VehicleId _publishedIntentId{};

    // What it saw when it fell asleep
    bool _sleepFwdHas = false;
    bool _sleepPedHas = false;
    bool _sleepRearHas = false;
    ColliderId _sleepFwdId{};
    float _sleepFwdDist = 0.0f;
    int _sleepRouteSerial = 0;
};

} // namespace ai_vehicles
