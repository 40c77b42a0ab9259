#include "game/facilities/stops/BusStandMapItem.h"

#include "game/vehicle/BusController.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(BusStandMapItem)

BusStop& BusStandMapItem::GetStop() const {
    return _isDepartureStop ? static_cast<BusStop&>(*_departurePoint) : *_terminusPoint;
}

void BusStandMapItem::Initialize(int passengerCount, bool isDeparturePoint) {
    _requiredPassengersCount = passengerCount;
    _isDepartureStop = isDeparturePoint;
}

int BusStandMapItem::SpawnPassengers(Ref<vehicle::IBus> bus) {
    const Ref<people::PassengerSpawnSystem> spawner = _departurePoint->GetComponent<people::PassengerSpawnSystem>();
    spawner->SpawnPassengers(bus, _requiredPassengersCount);
    // Those who couldn't come aren't waited for.
    _requiredPassengersCount = static_cast<int>(spawner->GetSpawnedPassengers().size());
    return _requiredPassengersCount;
}

void BusStandMapItem::HandleParked() {
    if (_isDepartureStop) {
        HoldBus();
        OnPassengersUpdated(_busController->GetCurrentPassengerCount()); // nobody may be waiting
    } else {
        _busController->OnBusParkedAtStop(true);
        _isSequenceCompleted = true;
        OnPassengersDroppedAtLastStop.Raise();
    }
}

// Only people who get in count: at its end the bus gets emptier.
void BusStandMapItem::OnPassengersUpdated(int count) {
    if (!_isDepartureStop || _isSequenceCompleted || !_isBusParked || count < _requiredPassengersCount) {
        return;
    }
    CompleteBoarding();
    OnAllPassengersBoarded.Raise();
}

} // namespace facilities
