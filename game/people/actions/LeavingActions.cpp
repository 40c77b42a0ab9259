#include "game/people/actions/LeavingActions.h"

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/WalkArea.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/passengers/Movers.h"

#include <algorithm>

namespace people {

using engine::Ref;
using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(FinishTheTripAIAction)
COMPONENT_CODE(GotoRestStopAIAction)
COMPONENT_CODE(ExitBusAIAction)
COMPONENT_CODE(GotoFinalDestinationAIAction)

// --- Why ---

void FinishTheTripAIAction::UpdateAction(AIContext& context) {
    StaySeated();
    AddState(PassengerState::ExitBus | PassengerState::TripCompleted);
    context.ResetDecisionTime();
}

void GotoRestStopAIAction::UpdateAction(AIContext& context) {
    StaySeated();
    AddState(PassengerState::ExitBus);
    context.ResetDecisionTime();
}

// --- Out ---

namespace {

constexpr float sameDistance = 0.05f; // metres
constexpr float longestWait = 15.0f;  // seconds after which he goes whoever is in the way

// Of all buses.
std::vector<const ExitBusAIAction*>& GetActiveExits() {
    static auto& exits = *new std::vector<const ExitBusAIAction*>;
    return exits;
}

} // namespace

bool ExitBusAIAction::StartAction(AIContext& context) {
    _busDoor = FindDoor();
    if (!_busDoor || _busDoor->GetStairPoints().empty()) {
        return false;
    }
    _destinationPoints = _busDoor->GetStairPoints();
    const Vector3 top = _destinationPoints.back()->GetTargetPosition();
    if (_agent->GetSeat()) { // one that gets free only now isn't his
        _distanceToDoor = Distance(_agent->GetSeat()->point->GetPosition(), top); // windows wait for the aisle
        StaySeated();
    } else { // he stood in a full bus
        GetUp();
        context.GetSelf().SetPosition(top);
        _npc->OnShow.Raise();
        _distanceToDoor = 0.0f;
    }
    _phase = ExitPhase::StandUp;
    _delayTimer = _standUpDuration;
    _waited = 0.0f;
    _walkOutPoint = nullptr;
    _currentIndex = static_cast<int>(_destinationPoints.size()) - 1;
    _busDoor->RequestExit(&context.GetSelf());
    GetActiveExits().push_back(this);
    return true;
}

bool ExitBusAIAction::IsAnotherFirst() const {
    return std::ranges::any_of(GetActiveExits(), [this](const ExitBusAIAction* other) {
        return other != this && other->_phase == ExitPhase::WaitForStair && other->_busDoor == _busDoor &&
               other->_distanceToDoor < _distanceToDoor - sameDistance;
    });
}

void ExitBusAIAction::UpdateAction(AIContext& context) {
    switch (_phase) {
    case ExitPhase::StandUp:
        _delayTimer -= context.GetDeltaTime();
        if (_delayTimer <= 0) {
            _phase = ExitPhase::WaitForStair;
        }
        break;
    case ExitPhase::WaitForStair:
        if (!IsAnotherFirst()) {
            _waited += context.GetDeltaTime(); // from now on the way may be clear
            TryGoOut(context);
        }
        break;
    case ExitPhase::OnStairs:
    case ExitPhase::WalkOut:
        if (!_walker || !_walker->IsWalking()) {
            FollowSteps(context);
        } else if (_walker->IsAtEnd()) {
            Finish(context);
        } else if (!_walker->IsInRow()) {
            TakeLuggage();
        }
        break;
    }
}

void ExitBusAIAction::TryGoOut(AIContext& context) {
    const Ref<BusWays> ways = _agent->GetSeat() ? FindWays() : nullptr;
    std::optional<Trip> trip;
    if (ways) {
        trip = ways->TryPlanWayOut(*_walker, GetSeatInBus(), GetWalkOutPoint());
        if (!trip && _waited < longestWait) {
            return;
        }
    }
    if (!_busDoor->TryEnter(true, &context.GetSelf())) {
        return;
    }
    _phase = ExitPhase::OnStairs;
    context.CanSwitchAction = false; // nobody turns round on the steps
    if (trip) {
        _walker->Begin(std::move(*trip), _agent->bus->GetBusTransform());
        return;
    }
    GetUp(); // no trip does it for him
    _movement->pointToPointMover->Enable(context);
    _movement->pointToPointMover->SetDestination(*_destinationPoints.back());
}

void ExitBusAIAction::FollowSteps(AIContext& context) {
    PointToPointMover& mover = *_movement->pointToPointMover;
    if (_busDoor && _busDoor->ShouldHold(true, &context.GetSelf())) {
        mover.Hold(context);
        return;
    }
    mover.Update(context);
    if (_phase == ExitPhase::WalkOut) {
        if (mover.IsDestinationReached(*_walkOutPoint)) {
            Finish(context);
        }
        return;
    }
    if (!mover.IsDestinationReached(*_destinationPoints[static_cast<std::size_t>(_currentIndex)])) {
        return;
    }
    if (--_currentIndex >= 0) {
        mover.SetDestination(*_destinationPoints[static_cast<std::size_t>(_currentIndex)]);
        return;
    }
    _walkOutPoint = std::make_unique<CustomDestination>(GetWalkOutPoint(), 0.2f);
    mover.SetDestination(*_walkOutPoint);
    _phase = ExitPhase::WalkOut;
}

// Straight out of the door, and then aside, so that all find a place.
Vector3 ExitBusAIAction::GetWalkOutPoint() const {
    const Vector3 first = _destinationPoints.front()->GetTargetPosition();
    Vector3 out = -_busDoor->GetObject().GetRight();
    if (_destinationPoints.size() > 1) {
        const Vector3 way = Flat(first - _destinationPoints[1]->GetTargetPosition());
        if (way.SquareLength() > 0.0001f) {
            out = way;
        }
    }
    out = out.Normalized();
    const Vector3 aside = Vector3{out.z, 0, -out.x} * engine::Random::Shared().Range(-1.2f, 1.2f);
    const Vector3 point = first + out * _walkOutDistance + aside;
    return engine::WalkArea::FindNearest(point, 1.0f).value_or(point);
}

// From under his seat; that in the hold comes later.
void ExitBusAIAction::TakeLuggage() {
    if (_playerAgent && _agent->Has(PassengerState::TripCompleted) && !_playerAgent->luggageContainer) {
        _playerAgent->ToggleLuggage(true);
    }
}

void ExitBusAIAction::Finish(AIContext& context) {
    const Ref<vehicle::IBus> bus = _agent->bus;
    if (_walker) {
        _walker->End();
    }
    if (_busDoor) {
        _busDoor->Leave(&context.GetSelf());
    }
    RemoveState(PassengerState::InsideBus | PassengerState::ExitBus);
    if (bus) {
        bus->RemovePassenger(_agent);
    }
    _agent->FreeSeat();
    AddState(PassengerState::OutSideBus);
    _agent->LeaveBus(bus);
    TakeLuggage();
    context.GetSelf().SetParent(nullptr);
    context.CanSwitchAction = true;
    context.ResetDecisionTime();
}

void ExitBusAIAction::StopAction(AIContext& context) {
    std::erase(GetActiveExits(), this);
    GetUp();
    _movement->pointToPointMover->Disable(context);
    if (const Ref<BusDoor> door = std::exchange(_busDoor, nullptr)) {
        door->Leave(&context.GetSelf());
    }
    context.CanSwitchAction = true;
}

// --- Away ---

bool GotoFinalDestinationAIAction::StartAction(AIContext& context) {
    constexpr int draws = 20; // on a narrow footpath many lead nowhere
    _movement->navAgentMover->Enable(context);
    const Vector3 here = context.GetPosition();
    for (int i = 0; i < draws; ++i) {
        _destination = MoverExtension::GetRandomNavMeshPosition(here, _wayLength * 0.5f, _wayLength * 0.5f);
        const Vector3 there = _destination->GetTargetPosition();
        if (Distance(there, here) > _wayLength * 0.25f && !IsBeyondDoor(there) &&
            MoverExtension::CanWalkTo(here, there)) {
            break;
        }
    }
    _movement->currentDestination = _destination.get();
    return true;
}

// Others still get out between here and there.
bool GotoFinalDestinationAIAction::IsBeyondDoor(Vector3 there) const {
    const Ref<BusDoor> door = FindDoor();
    if (!door) {
        return false;
    }
    const Vector3 along = door->GetObject().GetForward(), step = door->GetFacePoint();
    return Dot(there - step, along) * Dot(GetObject().GetPosition() - step, along) < 0.0f;
}

void GotoFinalDestinationAIAction::UpdateAction(AIContext& context) {
    _movement->navAgentMover->Update(context);
    MoverExtension::IsReachedDestination(*_movement->navAgentMover, *_destination);
}

void GotoFinalDestinationAIAction::StopAction(AIContext& context) { _movement->navAgentMover->Disable(context); }

} // namespace people
