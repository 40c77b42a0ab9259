#pragma once
// DepotBusSupplySource: keeps some buses in the traffic around the player, so that stops find one to send for. They
// come as all vehicles do: out of his sight.

#include "game/ai_vehicles/agendas/VehicleDirector.h"

namespace ai_vehicles {

class DepotBusSupplySource : public engine::Component, public IDriveDemandSource {
    COMPONENT(DepotBusSupplySource, Component)

public:
    int _targetDepotBuses = 4;
    FIELDS(_targetDepotBuses)

    void Poll(IVehicleDispatcher& dispatcher) override;
};

} // namespace ai_vehicles
