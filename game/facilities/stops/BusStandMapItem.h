#pragma once
// BusStandMapItem: a bus stand of a tile. At the first one of a ride its passengers board, at the last one they leave.
//
//   stand.Initialize(20, true);             // so many wait here
//   stand.InitializeStopMarker(box);        // the bus halts in this box

#include "game/facilities/stops/StopMapItem.h"

namespace facilities {

class BusStandMapItem : public StopMapItem {
    COMPONENT(BusStandMapItem, StopMapItem)

public:
    engine::Ref<DeparturePoint> _departurePoint;
    engine::Ref<TerminusPoint> _terminusPoint;
    FIELDS(_departurePoint, _terminusPoint)

    void Initialize(int passengerCount, bool isDeparturePoint);
    // Lets the people who want to get in here wait for the bus. Returns how many there are.
    int SpawnPassengers(engine::Ref<vehicle::IBus> bus);

    engine::Event<> OnAllPassengersBoarded;
    engine::Event<> OnPassengersDroppedAtLastStop; // the bus stands at its end with the door open; they are getting out

protected:
    BusStop& GetStop() const override;
    int GetRequiredPassengersCount() const override { return _isDepartureStop ? _requiredPassengersCount : 0; }
    void HandleParked() override;
    void OnPassengersUpdated(int count) override;

private:
    int _requiredPassengersCount = 0;
    bool _isDepartureStop = false;
};

} // namespace facilities
