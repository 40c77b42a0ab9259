/*
 * Looks up the player's bus once, when created, and tells listeners about the location of the ride
 * only when it changes.
 */
#include "game/vehicle/passengers/PassengerModule.h"

namespace vehicle {

COMPONENT_CODE(PassengerModule)

void PassengerModule::WhenCreated() {
    _bus = GetComponentInChildren<IPlayerBus>(true); // its own object comes first
    if (!_bus) {
        _bus = GetComponentInParents<IPlayerBus>(true);
    }
}

void PassengerModule::UpdateBusLocation(BusLocationState state) {
    if (state != _state) {
        _state = state;
        OnBusLocationUpdated.Raise(state);
    }
}

} // namespace vehicle
