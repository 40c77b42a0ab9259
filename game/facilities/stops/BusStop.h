#pragma once
// BusStop: a place where the player's bus halts so that people get in or out. It has bays, puts the ride's parking box
// into one of them, and tells the bus where it stands.

#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/vehicle/passengers/IBus.h"

namespace facilities {

class StopPoint;

class BusStop : public engine::Component {
    COMPONENT(BusStop, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> _stopPointTransform; // bays: middles of a bus that stands there
    FIELDS(_stopPointTransform)

    // Takes the parking box; none changes nothing.
    void InitializeMarker(engine::Ref<StopPoint> box);
    void DeInitializeMarker();

    // Puts the bus into the middle of the box.
    void SetBusPosition(engine::SceneObject& bus) const;

    void OnBusParkedDoorsOpened(); // also scores the parking, once a visit
    void OnBusParkedDoorClosedMid();
    void OnAllPassengersIn();

    // The driver has skipped what goes on here.
    virtual void SkipAllPassengersToBus() {}

protected:
    virtual vehicle::BusState GetPlace() const { return vehicle::BusState::AtStopPoint; }

private:
    engine::SceneObject& GetBay() const; // where the box goes
    void HandleEnter(engine::SceneObject& object);
    void HandleUpdate(engine::SceneObject& object, float accuracy);
    void HandleExit(engine::SceneObject& object);

    engine::Ref<StopPoint> _stopPoint;
    bool _parkingScored = false;
};

class DeparturePoint : public BusStop {
    COMPONENT(DeparturePoint, BusStop)

public:
    void SkipAllPassengersToBus() override;

protected:
    vehicle::BusState GetPlace() const override { return vehicle::BusState::AtDeparturePoint; }
};

class TerminusPoint : public BusStop {
    COMPONENT(TerminusPoint, BusStop)

protected:
    vehicle::BusState GetPlace() const override { return vehicle::BusState::AtTerminusPoint; }
};

} // namespace facilities
