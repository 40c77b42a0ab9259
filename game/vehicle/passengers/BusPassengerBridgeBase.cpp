/*
 * Turns the door and engine events of a PassengerModuleWrapper into state flags and events of the
 * bus, and keeps the set of those aboard. CloseDoor goes the other way: it presses the wrapper's
 * button, and the flag changes once the wrapper's event comes back through DoorClosed.
 */
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

#include "game/vehicle/passengers/PassengerModuleWrapper.h"

#include <algorithm>

using engine::Ref;

namespace vehicle {

COMPONENT_CODE(BusPassengerBridgeBase)

void BusPassengerBridgeBase::WhenCreated() {
    // Searched on its own object, then above, then below. Without a wrapper, passengers are still
    // counted, but no door or engine events arrive.
    _passengerModuleWrapper = GetComponent<PassengerModuleWrapper>();
    if (!_passengerModuleWrapper) {
        _passengerModuleWrapper = GetComponentInParents<PassengerModuleWrapper>(true);
    }
    if (!_passengerModuleWrapper) {
        _passengerModuleWrapper = GetComponentInChildren<PassengerModuleWrapper>(true);
    }
    if (!_passengerModuleWrapper) {
        return;
    }
    _passengerModuleWrapper->OnStartEngine.Add(this, &BusPassengerBridgeBase::HandleEngineStarted);
    _passengerModuleWrapper->OnStopEngine.Add(this, &BusPassengerBridgeBase::HandleEngineStopped);
    _passengerModuleWrapper->OnOpenDoor.Add(this, &BusPassengerBridgeBase::DoorOpened);
    _passengerModuleWrapper->OnCloseDoor.Add(this, &BusPassengerBridgeBase::DoorClosed);
}

bool BusPassengerBridgeBase::HasState(std::initializer_list<BusState> states) const {
    // An empty list counts as fulfilled.
    return std::ranges::all_of(states, [this](BusState state) { return HasState(state); });
}

void BusPassengerBridgeBase::DoorOpened() {
    // Listeners run before the flag is set, so HasState still gives the old state to them.
    OnDoorOpened.Raise();
    AddBusState(BusState::DoorOpened);
}

void BusPassengerBridgeBase::DoorClosed() {
    OnDoorClosed.Raise();
    RemoveBusState(BusState::DoorOpened);
}

void BusPassengerBridgeBase::CloseDoor() {
    // The button toggles, so pressing it at a shut door would open it.
    if (HasState(BusState::DoorOpened) && _passengerModuleWrapper) {
        _passengerModuleWrapper->OnDoorBtnClicked();
    }
}

void BusPassengerBridgeBase::AddPassenger(Ref<IPassenger> passenger) {
    if (_passengers.insert(passenger).second) {
        OnPassengerCountUpdated.Raise(GetCurrentPassengerCount(), passenger);
    }
}

void BusPassengerBridgeBase::RemovePassenger(Ref<IPassenger> passenger) {
    if (_passengers.erase(passenger) > 0) {
        OnPassengerCountUpdated.Raise(GetCurrentPassengerCount(), passenger);
    }
}

} // namespace vehicle
