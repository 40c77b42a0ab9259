#pragma once
// BusStandMapItem: a bus stand of a tile. At the first one of a ride its passengers board, at the last one they leave.
//
//   stand.Initialize(20, true);             // so many wait here
//   stand.InitializeStopMarker(box);        // the bus halts in this box
//
// The bus is parked when it stands in the box with its door open; it is held until the stand's work is done.

#include "game/facilities/stops/BusStop.h"

namespace vehicle {
class BusController;
}

namespace facilities {

class BusStandMapItem : public engine::Component {
    COMPONENT(BusStandMapItem, Component)

public:
    engine::Ref<DeparturePoint> _departurePoint;
    engine::Ref<TerminusPoint> _terminusPoint;
    FIELDS(_departurePoint, _terminusPoint)

    void Initialize(int passengerCount, bool isDeparturePoint);
    void InitializeStopMarker(engine::Ref<StopPoint> box);
    // Lets the people who want to get in here wait for the bus. Returns how many there are.
    int SpawnPassengers(engine::Ref<vehicle::IBus> bus);

    engine::Event<bool> OnPlayerBusParkedOrExitStop;
    engine::Event<> OnAllPassengersBoarded;
    engine::Event<> OnPassengersDroppedAtLastStop; // the bus stands at its end with the door open; they are getting out

private:
    void WhenDisabled() { LeaveBox(); }
    void LeaveBox();
    void ForgetBus();

    void OnEnterStopPoint(engine::SceneObject& bus);
    void OnParkedAtMarker(engine::SceneObject& bus, float accuracy);
    void OnExitStopPoint(engine::SceneObject& bus);
    void HandleOnBusParked(bool isParked);
    void OnPassengersUpdated(int count);
    void HandleDoor(bool isOpen);
    BusStop& GetStop() const;

    engine::Ref<StopPoint> _stopPointMarker;
    engine::Ref<vehicle::BusController> _busController; // while it is in the box or parked
    int _requiredPassengersCount = 0;
    bool _isDepartureStop = false;
    bool _isBusInBox = false;
    bool _isBusStopped = false;
    bool _isBusParked = false;
    bool _isSequenceCompleted = false; // what the stand was there for has been done
};

} // namespace facilities
