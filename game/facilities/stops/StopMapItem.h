#pragma once
// StopMapItem: a stop of a tile while the ride uses it. It puts the ride's parking box into its bay and follows the bus
// there. The bus is parked when it stands in the box with its door open; it is held until the stop's work is done.

#include "game/facilities/stops/BusStop.h"

namespace vehicle {
class BusController;
}

namespace facilities {

class StopMapItem : public engine::Component {
    COMPONENT(StopMapItem, Component)

public:
    void InitializeStopMarker(engine::Ref<StopPoint> box);
    engine::Event<bool> OnPlayerBusParkedOrExitStop;

protected:
    StopMapItem() = default;

    virtual BusStop& GetStop() const = 0;
    // How many must be aboard before the door may close.
    virtual int GetRequiredPassengersCount() const { return 0; }
    virtual void HandleParked() = 0; // again each time that the door was closed too early
    virtual void OnPassengersUpdated(int /*count*/) {}

    virtual void WhenDisabled() { LeaveBox(); }

    void HoldBus();
    // All are in: the driver may close the door and leave.
    void CompleteBoarding();

    engine::Ref<vehicle::BusController> _busController; // while it is in the box or parked
    bool _isBusParked = false;
    bool _isSequenceCompleted = false; // what the stop was there for has been done

private:
    void LeaveBox();
    void HandleBoxTaken();
    void ForgetBus();
    void OnEnterStopPoint(engine::SceneObject& bus);
    void OnParkedAtMarker(engine::SceneObject& bus, float accuracy);
    void OnExitStopPoint(engine::SceneObject& bus);
    void HandleOnBusParked(bool isParked);
    void HandlePassengers(int count) { OnPassengersUpdated(count); }
    void HandleDoor(bool isOpen);

    engine::Ref<StopPoint> _stopPointMarker;
    bool _isBoxTaken = false; // by another stop
    bool _isBusInBox = false;
    bool _isBusStopped = false;
};

} // namespace facilities
