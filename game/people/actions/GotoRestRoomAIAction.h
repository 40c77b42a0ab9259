#pragma once
// GotoRestRoomAIAction: queues at a restroom of the rest stop, is behind its door for a while, and comes back to the
// bus.

#include "game/people/actions/PassengerAction.h"
#include "game/people/boarding/QueueResolver.h"
#include "game/people/places/DestinationPoint.h"

namespace people {

class Restroom;

class GotoRestRoomAIAction : public PassengerAction {
    COMPONENT(GotoRestRoomAIAction, PassengerAction)

public:
    CLASS_ENUM(Phase, int, Queue, GoIn, Inside, ComeOut, Return)

    void Initialize(foundation::AIContext& context) override;
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    bool IsServed() const { return _phase == Phase::GoIn || _phase == Phase::Inside || _phase == Phase::ComeOut; }
    void GoInside();
    void StayInside(foundation::AIContext& context);
    void ComeOut();
    void GoBack(foundation::AIContext& context);
    void WalkTo(engine::Vector3 spot, float yaw);

    std::unique_ptr<QueueResolver> _queueResolver;
    std::unique_ptr<CustomDestination> _destination; // before the door of the bus
    engine::Ref<Restroom> _restroom;
    Phase _phase = Phase::Queue;
    float _behindDoor = 0.0f; // seconds since it began to close
    float _walked = 0.0f;     // seconds on the way back
};

} // namespace people
