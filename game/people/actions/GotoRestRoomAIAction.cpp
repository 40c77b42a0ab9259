#include "game/people/actions/GotoRestRoomAIAction.h"

#include "engine/core/Random.h"
#include "engine/navigation/WalkArea.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/RestStopPoints.h"
#include "game/people/passengers/Movers.h"
#include "game/people/passengers/NPCBase.h"

#include <algorithm>

namespace people {

using engine::Ref;
using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(GotoRestRoomAIAction)

void GotoRestRoomAIAction::Initialize(AIContext& context) {
    PassengerAction::Initialize(context);
    _queueResolver = std::make_unique<QueueResolver>(context, false);
    _queueResolver->OnReachedFirstQueuePoint.Add(this, &GotoRestRoomAIAction::GoInside);
}

bool GotoRestRoomAIAction::StartAction(AIContext& /*context*/) {
    const Ref<IRestStop> restStop = _agent && _agent->bus ? _agent->bus->TryGetBusStop<IRestStop>() : nullptr;
    const Ref<Restroom> restroom = restStop ? restStop->TryGetRestroom(GetComponent<NPCBase>()->gender) : nullptr;
    if (!restroom) {
        return false;
    }
    _phase = Phase::Queue;
    _queueResolver->StartAction(*_movement->navAgentMover, restroom, true);
    return true;
}

// A passenger who has waited for long isn't inside for longer: others wait behind him, and the driver for all of them.
void GotoRestRoomAIAction::GoInside() {
    constexpr float longest = 0.5f;
    _agent->useRestroom = std::min(_agent->useRestroom, longest);
    _phase = Phase::Inside;
    AddState(PassengerState::UsingRestroom);
    _npc->OnHide.Raise();
}

void GotoRestRoomAIAction::UpdateAction(AIContext& context) {
    constexpr float relief = 50.0f * CommonPassengerAgent::USE_RESTROOM_THRESHOLD; // of the need, a second
    constexpr float longestWay = 25.0f; // seconds after which he gets in from where he is
    switch (_phase) {
    case Phase::Queue:
        _queueResolver->UpdateAction();
        break;
    case Phase::Inside:
        context.CanSwitchAction = false; // until he is back at the bus
        _agent->useRestroom -= relief * context.GetDeltaTime();
        if (_agent->useRestroom <= 0.0f) {
            _agent->useRestroom = 0.0f;
            ComeOut(context);
        }
        break;
    case Phase::Return:
        _walked += context.GetDeltaTime();
        _movement->navAgentMover->Update(context);
        if (_walked > longestWay || _movement->navAgentMover->IsDestinationReached(*_destination)) {
            context.CanSwitchAction = true;
            context.ResetDecisionTime();
        }
        break;
    }
}

void GotoRestRoomAIAction::ComeOut(AIContext& context) {
    constexpr float aside = 1.4f; // metres that people keep from the door, and from each other
    RemoveState(PassengerState::UsingRestroom);
    _npc->hunger = 0.0f; // he has eaten something, too
    _npc->OnShow.Raise();
    _queueResolver->StopAction();
    _phase = Phase::Return;
    _walked = 0.0f;
    Vector3 place = context.GetPosition();
    if (const Ref<BusDoor> door = FindDoor(); door && !door->GetStairPoints().empty()) {
        const Vector3 step = door->GetStairPoints().front()->GetTargetPosition();
        const Vector3 out = -door->GetObject().GetRight();
        const float along = engine::Random::Shared().Range(-1.0f, 2.5f);
        place = step + out * aside + Vector3{out.z, 0.0f, -out.x} * along;
    }
    _destination =
        std::make_unique<CustomDestination>(engine::WalkArea::FindNearest(place, 2.0f).value_or(place), 0.5f);
    _movement->navAgentMover->Enable(context);
    _movement->navAgentMover->SetDestination(*_destination);
}

void GotoRestRoomAIAction::StopAction(AIContext& context) {
    if (_phase == Phase::Inside) { // taken back to the bus
        _npc->OnShow.Raise();
    }
    RemoveState(PassengerState::UsingRestroom);
    _queueResolver->StopAction();
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = true;
}

} // namespace people
