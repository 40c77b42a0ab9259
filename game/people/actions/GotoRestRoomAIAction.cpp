#include "game/people/actions/GotoRestRoomAIAction.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/WalkArea.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/RestStopPoints.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/passengers/Movers.h"
#include "game/people/passengers/NPCBase.h"

#include <algorithm>
#include <cmath>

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
    _restroom = restStop ? restStop->TryGetRestroom(GetComponent<NPCBase>()->gender) : nullptr;
    if (!_restroom) {
        return false;
    }
    _phase = Phase::Queue;
    _queueResolver->StartAction(*_movement->navAgentMover, _restroom, true);
    return true;
}

// A passenger who has waited for long isn't inside for longer: others wait behind him, and the driver for all of them.
void GotoRestRoomAIAction::GoInside() {
    constexpr float longest = 0.5f;
    _agent->useRestroom = std::min(_agent->useRestroom, longest);
    _phase = Phase::GoIn;
    _movement->navAgentMover->Disable(_agent->GetCtx());
    AddState(PassengerState::UsingRestroom);
    _restroom->SetDoorOpen(true);
    WalkTo(Restroom::inside, 0.0f);
}

// Through the middle of the doorway, in the space of the restroom.
void GotoRestRoomAIAction::WalkTo(Vector3 spot, float yaw) {
    const engine::SceneObject& self = GetObject();
    engine::SceneObject& room = _restroom->GetObject();
    const Vector3 start = room.InverseTransformPoint(self.GetPosition());
    const Vector3 forward = room.InverseTransformDirection(self.GetForward());
    const float facing = std::atan2(forward.x, forward.z) * engine::radiansToDegrees;
    std::vector<Mark> marks = TurnRound(start, facing, yaw);
    Vector3 before = start;
    for (const Vector3 corner : {Vector3{0, 0, std::max(start.z, -0.3f)}, spot}) {
        WalkStraight(marks, before, corner, yaw);
        before = corner;
    }
    Trip trip(_walker->GetBody(), start, yaw + engine::DeltaAngle(yaw, facing), 0);
    trip.Walk(std::move(marks), 0, 0);
    _walker->Begin(std::move(trip), room);
}

void GotoRestRoomAIAction::UpdateAction(AIContext& context) {
    constexpr float longestWay = 25.0f; // seconds after which he gets in from where he is
    switch (_phase) {
    case Phase::Queue:
        _queueResolver->UpdateAction();
        break;
    case Phase::GoIn:
    case Phase::Inside:
        StayInside(context);
        break;
    case Phase::ComeOut:
        if (_walker->IsAtEnd()) {
            GoBack(context);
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

void GotoRestRoomAIAction::StayInside(AIContext& context) {
    constexpr float relief = 50.0f * CommonPassengerAgent::USE_RESTROOM_THRESHOLD;         // of the need, a second
    constexpr float closed = Restroom::doorSeconds + 0.1f, wayOut = 2.5f, shortest = 1.0f; // seconds
    context.CanSwitchAction = false; // until he is back at the bus
    _agent->useRestroom = std::max(_agent->useRestroom - relief * context.GetDeltaTime(), 0.0f);
    if (_phase == Phase::GoIn) {
        if (_walker->IsAtEnd()) {
            _restroom->SetDoorOpen(false);
            _phase = Phase::Inside;
            _behindDoor = 0.0f;
        }
        return;
    }
    _behindDoor += context.GetDeltaTime();
    if (_behindDoor > closed && _walker->IsWalking()) {
        _walker->End();
        _npc->OnHide.Raise();
    } else if (_behindDoor > closed + shortest && _agent->useRestroom <= wayOut * relief) {
        ComeOut();
    }
}

void GotoRestRoomAIAction::ComeOut() {
    _phase = Phase::ComeOut;
    _agent->useRestroom = 0.0f;
    _npc->OnShow.Raise();
    GetObject().SetRotation(_restroom->GetObject().GetRotation() * engine::Quaternion::Euler(0, 180, 0));
    _restroom->SetDoorOpen(true);
    WalkTo(Restroom::before, 180.0f);
}

void GotoRestRoomAIAction::GoBack(AIContext& context) {
    constexpr float aside = 1.4f; // metres that people keep from the door, and from each other
    _walker->End();
    _restroom->SetDoorOpen(false);
    RemoveState(PassengerState::UsingRestroom);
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
    if (IsServed()) { // taken back to the bus
        _walker->End();
        _npc->OnShow.Raise();
        if (_restroom) {
            _restroom->SetDoorOpen(false);
        }
    }
    RemoveState(PassengerState::UsingRestroom);
    _queueResolver->StopAction();
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = true;
}

} // namespace people
