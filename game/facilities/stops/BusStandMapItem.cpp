#include "game/facilities/stops/BusStandMapItem.h"

#include "engine/core/Log.h"
#include "game/facilities/stops/StopPoint.h"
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

// --- The box ---

void BusStandMapItem::InitializeStopMarker(Ref<StopPoint> box) {
    if (!box) {
        Log::Error("Stop Point Is Null");
        return;
    }
    LeaveBox();
    _stopPointMarker = box;
    GetStop().InitializeMarker(box); // hears of the bus before the stand does
    box->OnIntersectionEnter.Add(this, &BusStandMapItem::OnEnterStopPoint);
    box->OnIntersectionUpdate.Add(this, &BusStandMapItem::OnParkedAtMarker);
    box->OnIntersectionExit.Add(this, &BusStandMapItem::OnExitStopPoint);
}

void BusStandMapItem::LeaveBox() {
    if (const Ref<StopPoint> box = std::exchange(_stopPointMarker, nullptr)) {
        box->OnIntersectionEnter.Remove(this, &BusStandMapItem::OnEnterStopPoint);
        box->OnIntersectionUpdate.Remove(this, &BusStandMapItem::OnParkedAtMarker);
        box->OnIntersectionExit.Remove(this, &BusStandMapItem::OnExitStopPoint);
        GetStop().DeInitializeMarker();
    }
}

void BusStandMapItem::OnEnterStopPoint(SceneObject& bus) {
    ForgetBus();
    _isBusInBox = true;
    _busController = bus.GetComponent<vehicle::BusController>();
    if (!_busController) {
        return;
    }
    _busController->SetRequiredPassengersCount(_isDepartureStop ? _requiredPassengersCount : 0);
    _busController->OnPassengersCountUpdated.Add(this, &BusStandMapItem::OnPassengersUpdated);
    _busController->OnBusDoorStatusUpdated.Add(this, &BusStandMapItem::HandleDoor);
}

// The box may go on to the next stand while the door is still open here.
void BusStandMapItem::OnExitStopPoint(SceneObject& /*bus*/) {
    _isBusInBox = false;
    _isBusStopped = false;
    if (_busController) {
        _busController->HandleOnBusStoppedAtStop(false);
    }
    if (!_isBusParked) {
        ForgetBus();
    }
    if (_isSequenceCompleted) {
        LeaveBox();
    }
}

void BusStandMapItem::ForgetBus() {
    if (const Ref<vehicle::BusController> bus = std::exchange(_busController, nullptr)) {
        bus->OnPassengersCountUpdated.Remove(this, &BusStandMapItem::OnPassengersUpdated);
        bus->OnBusDoorStatusUpdated.Remove(this, &BusStandMapItem::HandleDoor);
    }
}

// --- Parking ---

void BusStandMapItem::OnParkedAtMarker(SceneObject& /*bus*/, float accuracy) {
    if (!_busController) {
        return;
    }
    const bool isStopped = accuracy >= StopPoint::wellParked && _busController->IsStoppedAtStop();
    if (std::exchange(_isBusStopped, isStopped) != isStopped) {
        _busController->HandleOnBusStoppedAtStop(isStopped);
    }
    if (isStopped && !_isBusParked && _busController->IsParkedAtStop()) {
        HandleOnBusParked(true);
    }
}

void BusStandMapItem::HandleOnBusParked(bool isParked) {
    _isBusParked = isParked;
    OnPlayerBusParkedOrExitStop.Raise(isParked);
    if (!isParked) {
        return;
    }
    GetStop().OnBusParkedDoorsOpened();
    _busController->SetBusPosition();
    if (_isSequenceCompleted) {
        return;
    }
    _busController->OnBusParkedAtStop(true);
    if (_isDepartureStop) {
        _busController->TriggerBusDoorOpenedAtStop();
        OnPassengersUpdated(_busController->GetCurrentPassengerCount()); // nobody may be waiting
    } else {
        _isSequenceCompleted = true;
        OnPassengersDroppedAtLastStop.Raise();
    }
}

void BusStandMapItem::HandleDoor(bool isOpen) {
    if (isOpen || !_isBusParked) {
        return;
    }
    if (!_isSequenceCompleted) {
        GetStop().OnBusParkedDoorClosedMid();
        _busController->OnBusParkedAtStop(false);
    }
    HandleOnBusParked(false);
    if (!_isBusInBox) {
        ForgetBus();
    }
}

// Only people who get in count: at its end the bus gets emptier.
void BusStandMapItem::OnPassengersUpdated(int count) {
    if (!_isDepartureStop || _isSequenceCompleted || !_isBusParked || count < _requiredPassengersCount) {
        return;
    }
    _isSequenceCompleted = true;
    GetStop().OnAllPassengersIn();
    _busController->OnBusParkedAtStop(false);
    _busController->SetRequiredPassengersCount(0);
    _busController->OnBusDoorNeedToBeClosed.Raise(true);
    OnAllPassengersBoarded.Raise();
}

} // namespace facilities
