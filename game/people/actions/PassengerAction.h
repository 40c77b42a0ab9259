#pragma once
// PassengerAction: the base of what passengers do on their trip: each a component of the passenger, found by the id in
// its definition.

#include "game/foundation/ai/IAIAction.h"
#include "game/people/passengers/CommonPassengerAgent.h"

namespace people {

class BusDoor;
class BusWays;
class TripWalker;

class PassengerAction : public engine::Component, public foundation::IAIAction {
    COMPONENT(PassengerAction, Component)

public:
    engine::Ref<foundation::UtilityActionDefinition> _actionDefinition;
    FIELDS(_actionDefinition)

    bool IsEnabled() const override { return GetObject().IsActive(); }
    engine::Ref<foundation::UtilityActionDefinition> GetActionDefinition() const override { return _actionDefinition; }
    void Initialize(foundation::AIContext& context) override;
    bool StartAction(foundation::AIContext& /*context*/) override { return true; }
    void StopAction(foundation::AIContext& /*context*/) override {}

protected:
    PassengerAction() = default;

    bool ShouldLeaveSeat() const { return !_agent || _agent->ShouldLeaveSeat(); }
    void AddState(PassengerState state) { _agent->state = _agent->state | state; }
    void RemoveState(PassengerState state) { _agent->state = Without(_agent->state, state); }
    // Until he gets up: others may have ended what kept him there.
    void StaySeated();
    void GetUp();
    engine::Ref<BusDoor> FindDoor() const;
    // Of his bus; none where people just go straight.
    engine::Ref<BusWays> FindWays() const;
    // The floor below his seat, in the space of the bus.
    engine::Vector3 GetSeatInBus() const;

    engine::Ref<MovementModule> _movement;
    engine::Ref<CommonPassengerAgent> _agent;
    engine::Ref<PlayerPassengerAgent> _playerAgent;
    engine::Ref<NPCBaseElement> _npc;
    engine::Ref<QueueElement> _queue;
    engine::Ref<AIAnimationElement> _animation;
    engine::Ref<TripWalker> _walker;
};

// One for each id, shared by all passengers.
engine::Ref<foundation::UtilityActionDefinition> FindActionDefinition(std::string_view actionId);

} // namespace people
