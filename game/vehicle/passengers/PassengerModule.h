#pragma once
// PassengerModule: through it the ride finds the bus as its stops and passengers see it. What belongs to the passengers
// of the bus hangs below its object.

#include "engine/core/Event.h"
#include "game/vehicle/passengers/IBus.h"

namespace vehicle {

GAME_ENUM(BusLocationState, int, Travelling, DeparturePoint, Reststop, TerminusPoint)

class PassengerModule : public engine::Component {
    COMPONENT(PassengerModule, Component)

public:
    engine::Ref<IPlayerBus> GetBus() const { return _bus; }
    BusLocationState GetState() const { return _state; }

    void UpdateBusLocation(BusLocationState state);
    engine::Event<BusLocationState> OnBusLocationUpdated;

private:
    void WhenCreated();

    engine::Ref<IPlayerBus> _bus;
    BusLocationState _state = BusLocationState::Travelling;
};

} // namespace vehicle
