#pragma once
// GotoRestRoomAIAction: queues at a restroom of the rest stop, is inside for a while, and comes back to the bus.

#include "game/people/actions/PassengerAction.h"
#include "game/people/boarding/QueueResolver.h"
#include "game/people/places/DestinationPoint.h"

namespace people {

class GotoRestRoomAIAction : public PassengerAction {
    COMPONENT(GotoRestRoomAIAction, PassengerAction)

public:
    CLASS_ENUM(Phase, int, Queue, Inside, Return)

    void Initialize(foundation::AIContext& context) override;
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    void GoInside();
    void ComeOut(foundation::AIContext& context);

    std::unique_ptr<QueueResolver> _queueResolver;
    std::unique_ptr<CustomDestination> _destination; // before the door of the bus
    Phase _phase = Phase::Queue;
    float _walked = 0.0f; // seconds on the way back
};

} // namespace people
