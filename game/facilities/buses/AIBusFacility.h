#pragma once
// AIBusFacility: lets buses of other companies halt at a place of a tile. AIBusTerminal: in the yard of a bus stand.
// AIBusIntermediateStop: beside a highway, at a shelter. AIReststop: where buses rest. AIPetrolBunk: a pump, also for
// cars and the like.
//
//   auto& shelter = place.AddComponent<AIBusIntermediateStop>();
//   shelter._stop = {{&bay, &exit, 12.0f}};
//   shelter._passengerSpawnSystem = &spawner;
//
// People wait there, and some get out of each bus and walk off. They come and go while nobody looks.

#include "game/ai_vehicles/stops/IAIBusStop.h"
#include "game/people/passengers/PassengerSpawnSystem.h"

namespace facilities {

class AIBus;
class PetrolBunkItem;

class AIBusFacility : public engine::Component, public ai_vehicles::IAIBusStop {
    COMPONENT(AIBusFacility, Component)

public:
    using Details = ai_vehicles::StopDetails;

    float _maxBusSearchRadius = 250.0f;                              // metres
    float _dispatchTimeout = 30.0f;                                  // seconds from one bus to the next
    std::vector<Details> _stop;                                      // berths
    engine::Ref<people::PassengerSpawnSystem> _passengerSpawnSystem; // none carries nobody
    int _minBoarders = 3;
    int _maxBoarders = 4;
    FIELDS(_maxBusSearchRadius, _dispatchTimeout, _stop, _passengerSpawnSystem, _minBoarders, _maxBoarders)

    int GetEligibleAgents() const override; // buses
    engine::Vector3 GetBusStandPosition() const override;
    float GetMaxBusSearchDistance() const override { return _maxBusSearchRadius; }
    float GetDispatchTimeout() const override { return _dispatchTimeout; }
    bool TryGetStops(std::vector<Details>& stops) const override;
    void OnAIBusAssigned(engine::SceneObject& bus) override;
    void OnAIBusRemoved(engine::SceneObject& bus) override;

protected:
    // Where passengers are told that their bus is.
    virtual vehicle::BusState GetPlace() const { return vehicle::BusState::EngineOn; }
    // One bus after the other: nobody waits in the way behind another one.
    virtual bool IsFree(const Details& /*berth*/) const { return _buses.empty(); }

    std::vector<engine::Ref<engine::SceneObject>> _buses; // on their way and here

private:
    using Agent = engine::Ref<people::CommonPassengerAgent>;

    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();

    void FillUp();
    void LetAllWaitForBus();
    void AddRiders(AIBus& bus);
    void HandleLeftBus(const people::PassengerParam& param);
    void LetArrivedGo();

    engine::Ref<AIBus> _bus; // the last one that was sent
    std::vector<Agent> _arrived;
    double _nextLook = 0.0; // on the game's clock
};

class AIBusTerminal : public AIBusFacility {
    COMPONENT(AIBusTerminal, AIBusFacility)

public:
    ai_vehicles::AIBusStopType GetStopType() const override { return ai_vehicles::AIBusStopType::Terminal; }
    // Its berths lie in one lane, the front one first. The second one is free when a bus is in the yard before it, and
    // nobody comes to the first one past a bus that still stands behind it.
    void OnAIBusAssigned(engine::SceneObject& bus) override;
    void OnAIBusRemoved(engine::SceneObject& bus) override;

protected:
    vehicle::BusState GetPlace() const override { return vehicle::BusState::AtDeparturePoint; }
    bool IsFree(const Details& berth) const override;

private:
    engine::Ref<engine::SceneObject> _front; // the bus of the front berth
};

class AIBusIntermediateStop : public AIBusFacility {
    COMPONENT(AIBusIntermediateStop, AIBusFacility)

public:
    ai_vehicles::AIBusStopType GetStopType() const override { return ai_vehicles::AIBusStopType::Intermediate; }

protected:
    vehicle::BusState GetPlace() const override { return vehicle::BusState::AtIntermediatePoint; }
};

class AIReststop : public AIBusFacility {
    COMPONENT(AIReststop, AIBusFacility)

public:
    ai_vehicles::AIBusStopType GetStopType() const override { return ai_vehicles::AIBusStopType::RestStop; }
};

class AIPetrolBunk : public AIBusFacility {
    COMPONENT(AIPetrolBunk, AIBusFacility)

public:
    engine::Ref<PetrolBunkItem> pump;
    FIELDS(pump)

    ai_vehicles::AIBusStopType GetStopType() const override { return ai_vehicles::AIBusStopType::PetrolBunk; }
    int GetEligibleAgents() const override; // all but trucks
    void OnAIBusAssigned(engine::SceneObject& vehicle) override;
    void OnAIBusRemoved(engine::SceneObject& vehicle) override;

private:
    void EachFrame();

    engine::Ref<engine::SceneObject> _customer; // until the hose has reached him
};

} // namespace facilities
