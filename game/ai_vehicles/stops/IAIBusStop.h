#pragma once
// IAIBusStop: a place where buses of other companies halt: a bus stand, a shelter beside a highway. It adds itself to
// the AIBusStopContainer while it is there; AIBusStopController sends the buses.

#include "engine/core/Enum.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/events/RuntimeSet.h"

#include <vector>

namespace ai_vehicles {

GAME_ENUM(AIBusStopType, int, None, Terminal, Intermediate, RestStop, PetrolBunk)

// A berth: room for one bus.
struct StopDetails {
    engine::Ref<engine::SceneObject> stopPoint;
    engine::Ref<engine::SceneObject> resumePoint; // where it is back in the traffic
    float boardSeconds = 0.0f;
    bool reverseExit = false; // it backs out, so many metres
    float reverseDistance = 0.0f;
    RECORD(StopDetails, stopPoint, resumePoint, boardSeconds, reverseExit, reverseDistance)
};

class IAIBusStop {
public:
    virtual AIBusStopType GetStopType() const = 0;
    virtual int GetEligibleAgents() const = 0; // kinds of agents that may come
    virtual engine::Vector3 GetBusStandPosition() const = 0;
    virtual float GetMaxBusSearchDistance() const = 0; // metres
    virtual float GetDispatchTimeout() const = 0;      // seconds from one bus to the next
    // Berths that are free for other companies now; none at all is false.
    virtual bool TryGetStops(std::vector<StopDetails>& stops) const = 0;

    // From when a bus is on its way here until it leaves.
    virtual void OnAIBusAssigned(engine::SceneObject& bus) = 0;
    virtual void OnAIBusRemoved(engine::SceneObject& bus) = 0;

protected:
    ~IAIBusStop() = default;
};

class AIBusStopContainer : public foundation::RuntimeSet<IAIBusStop> {
    DATA_ASSET(AIBusStopContainer, RuntimeSet<IAIBusStop>)

public:
    using Stop = engine::Ref<IAIBusStop>;

    static engine::Ref<AIBusStopContainer> Load();

    bool isServed = false; // somebody sends buses; made at run time

    engine::Event<Stop> onStopAdded;
    engine::Event<Stop> onStopRemoved;

    bool Add(Stop stop) override;
    bool Remove(Stop stop) override;
};

} // namespace ai_vehicles
