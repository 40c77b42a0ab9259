#pragma once
// BusStop: a place where the player's bus halts so that people get in or out. It has bays, puts the ride's parking box
// into one that is free, and tells the bus where it stands.

#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/vehicle/passengers/IBus.h"

namespace facilities {

class StopPoint;

struct PlayerStopPointData {
    engine::Ref<engine::SceneObject> playerStopPoint; // the middle of a bus that stands there
    engine::Ref<engine::SceneObject> aiBerth = {};    // where buses of other companies would reach into it
    bool canSelectAsStopPoint = true;
    RECORD(PlayerStopPointData, playerStopPoint, aiBerth, canSelectAsStopPoint)
};

class BusStop : public engine::Component {
    COMPONENT(BusStop, Component)

public:
    std::vector<PlayerStopPointData> _stopPointTransform; // bays
    FIELDS(_stopPointTransform)

    // Takes the parking box; none changes nothing.
    void InitializeMarker(engine::Ref<StopPoint> box);
    void DeInitializeMarker();
    // Keeps a bay for the player's bus before it comes: that in which it stands already, as in a ride that is gone on
    // with, or else any that is free. False when there is none.
    bool PreReservePlayerSlot();
    // Where the box goes: the bay that was chosen, or the first one.
    engine::SceneObject& GetBay() const;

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
    void HandleEnter(engine::SceneObject& object);
    void HandleUpdate(engine::SceneObject& object, float accuracy);
    void HandleExit(engine::SceneObject& object);

    engine::Ref<StopPoint> _stopPoint;
    engine::Ref<engine::SceneObject> selectedPlayerWaypoint; // of the bays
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
