/*
 * Follows a bus through a stop in three states: in the box, stopped well inside it, and parked.
 * The box's enter, update and exit events drive the first two and begin the third, which the bus's
 * door event ends. Parking starts the subclass's work through HandleParked; HoldBus and
 * CompleteBoarding are its means to keep the bus and release it. Box and bus are let go of
 * separately, as either may be lost while the other is still needed.
 */
#include "game/facilities/stops/StopMapItem.h"

#include "engine/core/Log.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/vehicle/BusController.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(StopMapItem)

// --- The box ---

void StopMapItem::InitializeStopMarker(Ref<StopPoint> box) {
    if (!box) {
        Log::Error("Stop Point Is Null");
        return;
    }
    // The old box is dropped before OnTaken is raised, and the new one is listened to only
    // afterwards. Otherwise a stop given the same box again would take its own call for another
    // stop's.
    LeaveBox();
    box->OnTaken.Raise();
    _stopPointMarker = box;
    GetStop().InitializeMarker(box); // hears of the bus before the map item does
    box->OnIntersectionEnter.Add(this, &StopMapItem::OnEnterStopPoint);
    box->OnIntersectionUpdate.Add(this, &StopMapItem::OnParkedAtMarker);
    box->OnIntersectionExit.Add(this, &StopMapItem::OnExitStopPoint);
    box->OnTaken.Add(this, &StopMapItem::HandleBoxTaken);
}

// Another stop has it now, and the bus that halts there is none of this one's. A bus that is still here leaves first.
void StopMapItem::HandleBoxTaken() {
    _isBoxTaken = true;
    if (!_isBusInBox && !_isBusParked) {
        LeaveBox();
    }
}

void StopMapItem::LeaveBox() {
    if (const Ref<StopPoint> box = std::exchange(_stopPointMarker, nullptr)) {
        box->OnIntersectionEnter.Remove(this, &StopMapItem::OnEnterStopPoint);
        box->OnIntersectionUpdate.Remove(this, &StopMapItem::OnParkedAtMarker);
        box->OnIntersectionExit.Remove(this, &StopMapItem::OnExitStopPoint);
        box->OnTaken.Remove(this, &StopMapItem::HandleBoxTaken);
        _isBoxTaken = false;
        GetStop().DeInitializeMarker();
    }
}

void StopMapItem::OnEnterStopPoint(SceneObject& bus) {
    // A bus that comes back while it is still parked is subscribed already; without this, its door
    // events would arrive twice.
    ForgetBus();
    _isBusInBox = true;
    _busController = bus.GetComponent<vehicle::BusController>();
    if (!_busController) {
        return;
    }
    _busController->SetRequiredPassengersCount(GetRequiredPassengersCount());
    _busController->OnPassengersCountUpdated.Add(this, &StopMapItem::HandlePassengers);
    _busController->OnBusDoorStatusUpdated.Add(this, &StopMapItem::HandleDoor);
}

// The box may go on to the next stop while the door is still open here.
void StopMapItem::OnExitStopPoint(SceneObject& /*bus*/) {
    _isBusInBox = false;
    _isBusStopped = false;
    if (_busController) {
        _busController->HandleOnBusStoppedAtStop(false);
    }
    if (!_isBusParked) {
        ForgetBus();
    }
    if (_isSequenceCompleted || (_isBoxTaken && !_isBusParked)) {
        LeaveBox();
    }
}

void StopMapItem::ForgetBus() {
    if (const Ref<vehicle::BusController> bus = std::exchange(_busController, nullptr)) {
        bus->OnPassengersCountUpdated.Remove(this, &StopMapItem::HandlePassengers);
        bus->OnBusDoorStatusUpdated.Remove(this, &StopMapItem::HandleDoor);
    }
}

// --- Parking ---

void StopMapItem::OnParkedAtMarker(SceneObject& /*bus*/, float accuracy) {
    // Just after the work is completed _isBusStopped is still true, so the bus pulling out is
    // reported once, with false. From then on this returns early, and a later halt counts for
    // nothing.
    const bool isDone = _isSequenceCompleted && !_isBusStopped; // he only halts there once more
    if (!_busController || isDone) {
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

void StopMapItem::HandleOnBusParked(bool isParked) {
    _isBusParked = isParked;
    OnPlayerBusParkedOrExitStop.Raise(isParked);
    if (!isParked) {
        return;
    }
    GetStop().OnBusParkedDoorsOpened();
    _busController->SetBusPosition();
    // Opening the door again after the work is done parks the bus anew, but starts no new work.
    if (!_isSequenceCompleted) {
        HandleParked();
    }
}

void StopMapItem::HandleDoor(bool isOpen) {
    if (isOpen || !_isBusParked) {
        return;
    }
    if (!_isSequenceCompleted) {
        GetStop().OnBusParkedDoorClosedMid();
        _busController->OnBusParkedAtStop(false);
    }
    HandleOnBusParked(false);
    // The bus left the box before its door closed, so OnExitStopPoint kept it until now. This has
    // to follow the calls on _busController above.
    if (!_isBusInBox) {
        ForgetBus();
        if (_isBoxTaken) {
            LeaveBox();
        }
    }
}

// --- For the stop's work ---

void StopMapItem::HoldBus() {
    _busController->OnBusParkedAtStop(true);
    _busController->TriggerBusDoorOpenedAtStop();
}

void StopMapItem::CompleteBoarding() {
    // Set before the bus is released, so that a door closing from here on isn't taken for one in
    // the middle of the work.
    _isSequenceCompleted = true;
    GetStop().OnAllPassengersIn();
    _busController->OnBusParkedAtStop(false);
    _busController->SetRequiredPassengersCount(0);
    _busController->OnBusDoorNeedToBeClosed.Raise(true);
}

} // namespace facilities
