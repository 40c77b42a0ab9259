#pragma once
// What the traffic spawn system asks of those whom it puts on the road. A vehicle or pedestrian has the interfaces that
// fit it.

#include "engine/core/Object.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

namespace engine {
class SceneObject;
}

namespace traffic {

class IAgent {
public:
    virtual int GetAgentType() const = 0;
    virtual void OnSpawned(const RuntimeWaypoint& spawnWaypoint, engine::Ref<engine::SceneObject> player) = 0;
    virtual void OnDespawned() = 0;

protected:
    ~IAgent() = default;
};

class IStuckDespawn {
public:
    virtual bool WantsDespawn() const = 0;
    virtual bool MayGoBeforeAllEyes() const { return true; } // when nobody has looked away for long

protected:
    ~IStuckDespawn() = default;
};

class IDeadEndDespawn {
public:
    virtual bool AtDeadEnd() const = 0;

protected:
    ~IDeadEndDespawn() = default;
};

class IDistanceCullExempt {
public:
    virtual bool ExemptFromDistanceCull() const = 0;

protected:
    ~IDistanceCullExempt() = default;
};

class IInitialSpeed {
public:
    virtual void SetInitialSpeed(float metresPerSecond) = 0;
    virtual void SetCruiseCap(float metresPerSecond) = 0;

protected:
    ~IInitialSpeed() = default;
};

} // namespace traffic
