#pragma once
// BusPassengerBridgeBase: the side of a bus that faces its passengers: its flags, who is aboard, and the events of its
// doors. Stops and seats join it in what derives from it.

#include "game/vehicle/passengers/IBus.h"

#include <initializer_list>
#include <unordered_set>

namespace vehicle {

class PassengerModuleWrapper;

class BusPassengerBridgeBase : public engine::Component, public IBus {
    COMPONENT(BusPassengerBridgeBase, Component)

public:
    bool HasState(BusState state) const { return vehicle::HasState(_busState, state); }
    bool HasState(std::initializer_list<BusState> states) const;
    void AddBusState(BusState state) { SetBusState(_busState | state); }
    void RemoveBusState(BusState state) { SetBusState(_busState & ~state); }

    int GetCurrentPassengerCount() const { return static_cast<int>(_passengers.size()); }
    bool IsThereAnyPassengerIn() const { return !_passengers.empty(); }
    const std::unordered_set<engine::Ref<IPassenger>>& GetPassengers() const { return _passengers; }

    // What the door button leads to.
    virtual void DoorOpened();
    virtual void DoorClosed();
    // Presses the door button when the door is open.
    void CloseDoor();

    // Puts the bus into the place of the stop that it stands in. Nothing happens without a stop.
    virtual void SetBusPosition(engine::SceneObject& /*bus*/) {}

    engine::Event<> OnDoorOpened;
    engine::Event<> OnDoorClosed;
    engine::Event<int, engine::Ref<IPassenger>> OnPassengerCountUpdated; // how many are aboard now, and who it was

    engine::SceneObject& GetBusTransform() const override { return GetObject(); }
    BusState GetBusState() const override { return _busState; }
    void SetBusState(BusState state) override { _busState = state; }
    engine::Ref<people::BusDoor> TryGetBusDoor() override { return {}; }
    engine::Ref<people::SittingRow> TryGetRandomSittingPoint() override { return {}; }
    engine::Ref<people::LuggageContainer> TryGetLuggageContainer() override { return {}; }
    // Adding a passenger who is aboard, or removing one who isn't, changes nothing.
    void AddPassenger(engine::Ref<IPassenger> passenger) override;
    void RemovePassenger(engine::Ref<IPassenger> passenger) override;

    FIELDS(_busState)

protected:
    virtual void WhenCreated();
    engine::Ref<engine::Component> GetStopComponent() const override { return {}; }

    engine::Ref<PassengerModuleWrapper> _passengerModuleWrapper;

private:
    void HandleEngineStarted() { AddBusState(BusState::EngineOn); }
    void HandleEngineStopped() { RemoveBusState(BusState::EngineOn); }

    BusState _busState = BusState::None;
    std::unordered_set<engine::Ref<IPassenger>> _passengers;
};

} // namespace vehicle
