#pragma once
// AIBusFacility: lets buses of other companies halt at a place of a tile. AIBusTerminal: in the yard of a bus stand.
// AIBusIntermediateStop: beside a highway, at a shelter.
//
//   auto& shelter = place.AddComponent<AIBusIntermediateStop>();
//   shelter._stop = {{&bay, &exit, 12.0f}};

#include "game/ai_vehicles/stops/IAIBusStop.h"

namespace facilities {

class AIBusFacility : public engine::Component, public ai_vehicles::IAIBusStop {
    COMPONENT(AIBusFacility, Component)

public:
    using Details = ai_vehicles::StopDetails;

    float _maxBusSearchRadius = 250.0f; // metres
    float _dispatchTimeout = 30.0f;     // seconds from one bus to the next
    std::vector<Details> _stop;         // berths
    FIELDS(_maxBusSearchRadius, _dispatchTimeout, _stop)

    int GetEligibleAgents() const override;
    engine::Vector3 GetBusStandPosition() const override { return GetObject().GetPosition(); }
    float GetMaxBusSearchDistance() const override { return _maxBusSearchRadius; }
    float GetDispatchTimeout() const override { return _dispatchTimeout; }
    bool TryGetStops(std::vector<Details>& stops) const override;
    void OnAIBusAssigned(engine::SceneObject&) override { ++_busCount; }
    void OnAIBusRemoved(engine::SceneObject&) override { --_busCount; }

private:
    void WhenEnabled();
    void WhenDisabled();

    int _busCount = 0; // on their way and here
};

class AIBusTerminal : public AIBusFacility {
    COMPONENT(AIBusTerminal, AIBusFacility)

public:
    ai_vehicles::AIBusStopType GetStopType() const override { return ai_vehicles::AIBusStopType::Terminal; }
    // Not while parked buses stand in its bays, as in the player's stands.
    bool TryGetStops(std::vector<Details>& stops) const override;
};

class AIBusIntermediateStop : public AIBusFacility {
    COMPONENT(AIBusIntermediateStop, AIBusFacility)

public:
    ai_vehicles::AIBusStopType GetStopType() const override { return ai_vehicles::AIBusStopType::Intermediate; }
    // Not while people wait for the player's bus.
    bool TryGetStops(std::vector<Details>& stops) const override;
};

} // namespace facilities
