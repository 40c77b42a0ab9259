#include "engine/core/Random.h"
#include "game/people/actions/BoardingActions.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/passengers/Movers.h"

#include <cmath>

namespace people {

using engine::Random;
using engine::Vector3;

COMPONENT_CODE(GotoDeparturePointAIAction)

namespace {

constexpr float frontProgressStep = 0.1f;   // metres that count as getting on
constexpr float navMeshSnapDistance = 2.0f; // metres
constexpr float farFromDoor = 20.0f;        // from where some run
constexpr float tooFar = 200.0f;            // from where somebody gives up

float GetLevelDistance(Vector3 a, Vector3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

} // namespace

void GotoDeparturePointAIAction::Initialize(foundation::AIContext& context) {
    PassengerAction::Initialize(context);
    _queueResolver = std::make_unique<QueueResolver>(context, false);
}

void GotoDeparturePointAIAction::ResetFrontWatch() {
    _frontStall = 0.0f;
    _frontBestDistance = engine::infinity;
}

bool GotoDeparturePointAIAction::StartAction(foundation::AIContext& context) {
    _isIntermediatePassenger = false;
    _busDoor = FindDoor();
    if (!_busDoor) {
        return true;
    }
    _queueResolver->StartAction(*_movement->navAgentMover, _busDoor, true);
    _movement->navAgentMover->EnsureOnNavMesh(navMeshSnapDistance);
    _queueResolver->OnReachedFirstQueuePoint.Add(this, &GotoDeparturePointAIAction::HandleReachedFirstQueuePoint);
    _frontHandovers = 0;
    ResetFrontWatch();
    const float distance = Distance(context.GetPosition(), _busDoor->GetObject().GetPosition());
    _checkRunning = distance > farFromDoor && Random::Shared().Value() > 0.5f;
    _maxBoardingTime = Random::Shared().Range(15.0f, 30.0f);
    _npc->SetIsRunning(false);
    if (_playerAgent) {
        _isIntermediatePassenger = _playerAgent->isIntermediatePassenger;
        _playerAgent->OnDecisionMade.Add(this, &GotoDeparturePointAIAction::HandleDecision);
    }
    return true;
}

void GotoDeparturePointAIAction::UpdateAction(foundation::AIContext& context) {
    if (!_queueResolver->IsStarted()) { // a bus without a door
        return;
    }
    const float distance = _movement->navAgentMover->DistanceToDestination;
    if (!_isIntermediatePassenger && distance >= tooFar * tooFar) {
        _agent->bus = nullptr;
        return;
    }
    _queueResolver->UpdateAction();
    if (!_isIntermediatePassenger) {
        _boardingTime += context.GetDeltaTime();
        _npc->SetIsRunning((_checkRunning && distance >= _walkRadius * _walkRadius) ||
                           (_boardingTime >= _maxBoardingTime && distance >= 9.0f));
    }
    TickFrontWatch(context.GetDeltaTime());
}

// A passenger who was sent to the front and doesn't get there lets another one go first, once, or gets in from where he
// is.
void GotoDeparturePointAIAction::TickFrontWatch(float deltaTime) {
    const Destination destination = _movement->navAgentMover->GetDestination();
    if (!_busDoor || !_queue->Has(QueueState::WaitingInQueue | QueueState::ReachedFirstQueuePoint) ||
        _agent->Has(PassengerState::ReachedDeparturePoint) || !destination) {
        ResetFrontWatch();
        return;
    }
    const Vector3 position = _queue->GetPosition();
    const float distance = GetLevelDistance(position, destination->GetTargetPosition());
    if (distance < _frontBestDistance - frontProgressStep) {
        _frontBestDistance = distance;
        _frontStall = 0.0f;
        return;
    }
    _frontStall += deltaTime;
    if (_frontStall < _frontNoProgressSeconds) {
        return;
    }
    ResetFrontWatch();
    const auto& stairs = _busDoor->GetStairPoints();
    const bool isNear =
        !stairs.empty() && GetLevelDistance(position, stairs.front()->GetTargetPosition()) <= _boardFromHereRange;
    if (isNear || _frontHandovers >= _maxFrontHandovers) {
        _queueResolver->ForceReachFirstQueuePoint();
        return;
    }
    ++_frontHandovers;
    _busDoor->RemoveFromQueue(_queue);
}

void GotoDeparturePointAIAction::HandleReachedFirstQueuePoint() {
    if (_playerAgent && _isIntermediatePassenger) {
        _playerAgent->OnReachedDoor.Raise(_playerAgent);
    } else {
        HandleDecision(true);
    }
}

void GotoDeparturePointAIAction::HandleDecision(bool isAccepted) {
    if (isAccepted) {
        RemoveState(PassengerState::WaitingForBus);
        AddState(PassengerState::ReachedDeparturePoint);
        _queue->GetCtx().ResetDecisionTime();
        return;
    }
    _agent->bus = nullptr;
    _agent->state = PassengerState::OutSideBus;
    _queueResolver->StopAction();
    if (_playerAgent) {
        _playerAgent->intermediatePoint = nullptr;
    }
    Disconnect();
}

void GotoDeparturePointAIAction::Disconnect() {
    _queueResolver->OnReachedFirstQueuePoint.Remove(this, &GotoDeparturePointAIAction::HandleReachedFirstQueuePoint);
    if (_playerAgent) {
        _playerAgent->OnDecisionMade.Remove(this, &GotoDeparturePointAIAction::HandleDecision);
    }
    _npc->SetIsRunning(false);
    _busDoor = nullptr;
    _checkRunning = false;
    _maxBoardingTime = _boardingTime = 0.0f;
}

// A passenger who has been let in keeps his place before the door until he is on the steps.
void GotoDeparturePointAIAction::StopAction(foundation::AIContext& context) {
    if (!_agent->Has(PassengerState::ReachedDeparturePoint)) {
        _queueResolver->StopAction();
    }
    _movement->navAgentMover->Disable(context);
    Disconnect();
}

} // namespace people
