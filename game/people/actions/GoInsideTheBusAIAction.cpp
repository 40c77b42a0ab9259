#include "game/people/actions/BoardingActions.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/passengers/Movers.h"

namespace people {

using foundation::AIContext;

COMPONENT_CODE(GoInsideTheBusAIAction)

namespace {

constexpr float tooFar = 50.0f;      // metres from the steps from where somebody is put on the bus
constexpr float tryInterval = 0.1f;  // seconds between two looks for a clear way
constexpr float longestWait = 12.0f; // seconds after which he goes in whoever is in the way

} // namespace

bool GoInsideTheBusAIAction::StartAction(AIContext& context) {
    if (!_agent || !_agent->bus) {
        return false;
    }
    _waited = 0.0f;
    _sinceTry = tryInterval;
    TryBeginBoarding(context);
    return true;
}

// One at a time looks for his way: the passenger at the front.
bool GoInsideTheBusAIAction::TryBeginBoarding(AIContext& context) {
    const engine::Ref<BusDoor> door = FindDoor();
    if (!door || door->GetStairPoints().empty()) {
        return false;
    }
    _waited += context.GetDeltaTime();
    _sinceTry += context.GetDeltaTime();
    if (_sinceTry < tryInterval) {
        return false;
    }
    _sinceTry = 0.0f;
    const bool hasSeat = _agent->TryClaimSeat();
    const engine::Ref<BusWays> ways = hasSeat ? FindWays() : nullptr;
    std::optional<Trip> trip;
    if (ways) {
        trip = ways->TryPlanWayIn(*_walker, GetSeatInBus());
        if (!trip && _waited < longestWait) {
            return false;
        }
    }
    if (!door->TryEnter(false, &context.GetSelf())) {
        return false;
    }
    _door = door;
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = false;
    if (trip) {
        _walker->Begin(std::move(*trip), _agent->bus->GetBusTransform());
        _queue->Leave(); // the next one comes to the front
        return true;
    }
    _movement->pointToPointMover->Enable(context);
    _destinationPoints = door->GetStairPoints();
    _currentIndex = 0;
    _movement->pointToPointMover->SetDestination(*_destinationPoints.front());
    return true;
}

void GoInsideTheBusAIAction::UpdateAction(AIContext& context) {
    if (!_agent->bus) {
        context.CanSwitchAction = true;
        return;
    }
    if (!_door) {
        if (!TryBeginBoarding(context)) {
            if (const engine::Ref<BusDoor> door = FindDoor()) {
                _movement->navAgentMover->Enable(context); // turns him
                _movement->navAgentMover->LookAt(door->GetFacePoint());
            }
        }
        return;
    }
    if (_walker && _walker->IsWalking()) {
        const engine::Vector3 inside = _door->GetStairPoints().back()->GetObject().GetLocalPosition();
        if (_walker->GetPlace().y > inside.y - 0.02f) {
            CompleteBoarding(context);
        }
        return;
    }
    FollowSteps(context);
}

void GoInsideTheBusAIAction::FollowSteps(AIContext& context) {
    PointToPointMover& mover = *_movement->pointToPointMover;
    if (mover.DistanceToDestination >= tooFar * tooFar) {
        context.GetSelf().SetPosition(_agent->bus->GetBusTransform().GetPosition());
        CompleteBoarding(context);
        return;
    }
    if (_door->ShouldHold(false, &context.GetSelf())) {
        mover.Hold(context);
        return;
    }
    mover.Update(context);
    if (!mover.IsDestinationReached(*_destinationPoints[_currentIndex])) {
        return;
    }
    if (_currentIndex == 0) {
        _queue->Leave();
    }
    if (++_currentIndex < _destinationPoints.size()) {
        mover.SetDestination(*_destinationPoints[_currentIndex]);
    } else {
        CompleteBoarding(context);
    }
}

void GoInsideTheBusAIAction::CompleteBoarding(AIContext& context) {
    const engine::Ref<vehicle::IBus> bus = _agent->bus;
    RemoveState(PassengerState::ReachedDeparturePoint | PassengerState::OutSideBus);
    AddState(PassengerState::InsideBus);
    context.GetSelf().SetParent(&bus->GetBusTransform());
    context.ResetDecisionTime();
    _door->Leave(&context.GetSelf());
    _door = nullptr;
    _queue->Leave();
    context.CanSwitchAction = true;
    if (GetActionDefinition()->actionId == "GoBackToBus") {
        _agent->needToUseRestStop = false; // else he would get out again at once
    }
    bus->AddPassenger(_agent);
    _agent->BoardBus(bus);
}

void GoInsideTheBusAIAction::StopAction(AIContext& context) {
    _movement->navAgentMover->Disable(context);
    _movement->pointToPointMover->Disable(context);
    if (const engine::Ref<BusDoor> door = std::exchange(_door, nullptr)) {
        door->Leave(&context.GetSelf());
    }
    if (!_agent->bus) {
        _queue->Leave();
    }
    _destinationPoints.clear();
    context.CanSwitchAction = true;
}

} // namespace people
