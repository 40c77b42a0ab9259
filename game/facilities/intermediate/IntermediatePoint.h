#pragma once
// IntermediatePoint: a shelter beside the highway where people may wait for the bus. Each of them asks for a ticket
// before he gets in. IntermediatePassengerPoint, beside it, has the box in which the bus halts.

#include "game/facilities/stops/StopMapItem.h"

namespace people {
class CommonPassengerAgent;
class PlayerPassengerAgent;
} // namespace people

namespace facilities {

struct BoardingDecision;

class IntermediatePoint : public BusStop {
    COMPONENT(IntermediatePoint, BusStop)

public:
    void SpawnPassenger(engine::Ref<vehicle::IBus> bus, int count);
    // Passengers who neither have a ticket nor were sent away.
    int CountWaiting() const { return static_cast<int>(GetWaiting().size()); }
    // Half of them get in at once, the others stay behind.
    void SkipAll();
    void SkipAllPassengersToBus() override;

    engine::Event<> OnAllPassengerOnBoarded; // nobody waits any more

protected:
    vehicle::BusState GetPlace() const override { return vehicle::BusState::AtIntermediatePoint; }

private:
    void WhenCreated();
    void WhenDisabled();
    void OnPassengerReachBusDoor(engine::Ref<people::PlayerPassengerAgent> passenger);
    void OnPassengerBoardResolved(const BoardingDecision& decision);
    std::vector<engine::Ref<people::CommonPassengerAgent>> GetWaiting() const;
    void SendAway(engine::Ref<people::CommonPassengerAgent> passenger);
    void HandleEmpty();

    engine::Ref<people::PassengerSpawnSystem> _passengerSpawnSystem;
    std::vector<engine::Ref<people::CommonPassengerAgent>> _withTicket; // also those on their way to a seat
    std::vector<engine::Ref<people::CommonPassengerAgent>> _sentAway;
};

class IntermediatePassengerPoint : public StopMapItem {
    COMPONENT(IntermediatePassengerPoint, StopMapItem)

public:
    engine::Ref<facilities::IntermediatePoint> intermediatePoint;
    engine::Ref<StopPoint> _stopPoint;
    FIELDS(intermediatePoint, _stopPoint)

    // From now on so many people wait here for the bus.
    void Initialize(engine::SceneObject& bus, int count);
    bool IsInUse() const { return _isInUse; }

protected:
    BusStop& GetStop() const override { return *intermediatePoint; }
    void HandleParked() override;

private:
    void HandleResolved();

    bool _isInUse = false;
};

// Highways get some shelters from now on.
void RegisterRoadsideShelters();

} // namespace facilities
