#pragma once
// IQueueSystem: a line or a crowd in front of something. IQueueObject: a person who stands in it.

#include "game/foundation/ai/IMovementWrapper.h"
#include "game/people/passengers/PassengerStates.h"

#include "engine/core/Object.h"

namespace people {

class IQueueSystem;

class IQueueObject {
public:
    virtual void SetQueueState(QueueState state) = 0;
    virtual void SetCurrentQueueSystem(engine::Ref<IQueueSystem> queue) = 0;
    virtual engine::Vector3 GetPosition() const = 0;
    // Has to go to another spot; the first one is that at the front.
    virtual void OnQueuePositionChanged(bool initialQueuePoint, const foundation::IDestination& destination) = 0;

protected:
    virtual ~IQueueObject() = default;
};

class IQueueSystem {
public:
    virtual const foundation::IDestination& GetQueueCheckPoint() const = 0; // where newcomers go first
    virtual engine::Vector3 GetFacePoint() const = 0;                       // where those who wait look
    // Whether it has a place there; false while it has to wait for one. May be asked again and again.
    virtual bool AddInQueue(engine::Ref<IQueueObject> object) = 0;
    virtual void RemoveFromQueue(engine::Ref<IQueueObject> object) = 0;

protected:
    virtual ~IQueueSystem() = default;
};

} // namespace people
