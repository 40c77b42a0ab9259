#pragma once
// What the agents' movement offers to those who send them somewhere.

#include "engine/maths/Vector.h"

namespace foundation {

class AIContext;

class IDestination {
public:
    virtual float GetRadius() const = 0; // metres within which it counts as reached
    virtual engine::Vector3 GetTargetPosition() const = 0;

protected:
    ~IDestination() = default;
};

class IMovementWrapper {
public:
    virtual void SetDestination(const IDestination& destination) = 0;
    virtual bool IsTravellToDestination(const IDestination& destination) const = 0;
    virtual bool IsDestinationReached(const IDestination& targetDestination) const = 0;
    virtual void Stop() = 0;

protected:
    ~IMovementWrapper() = default;
};

class IAIWrapper {
public:
    virtual void Enable(AIContext& context) = 0;
    virtual void Update(AIContext& context) = 0;
    virtual void Disable(AIContext& context) = 0;

protected:
    ~IAIWrapper() = default;
};

} // namespace foundation
