#include "game/people/passengers/NPCElements.h"

#include "engine/maths/Maths.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Movers.h"
#include "game/people/passengers/NPCBase.h"

namespace people {

// --- Body ---

void NPCBaseElement::SetIsRunning(bool isRunning) {
    if (isRunning != _isRunning) {
        _isRunning = isRunning;
        _targetSpeed = isRunning ? runSpeed : walkSpeed;
    }
}

void NPCBaseElement::Update(float deltaTime) {
    if (GetCtx().LodBand != _lodBand) {
        _lodBand = GetCtx().LodBand;
        OnLodBandChanged.Raise(_lodBand);
    }
    hunger += HUNGER_THRESHOLD * deltaTime;
    if (engine::Approximately(_currentSpeed, _targetSpeed)) {
        return;
    }
    constexpr float acceleration = 5.0f; // metres a second squared
    _currentSpeed = engine::MoveTowards(_currentSpeed, _targetSpeed, acceleration * deltaTime);
    if (const engine::Ref<MovementModule> movement = GetCtx().TryGet<MovementModule>()) {
        movement->navAgentMover->SetMovementSpeed(_currentSpeed);
        movement->pointToPointMover->SetSpeed(_currentSpeed);
    }
}

void NPCBaseElement::Reset() {
    state = NPCState::None;
    hunger = 0.25f;
    _currentSpeed = _targetSpeed = 0.0f;
    _isRunning = false;
}

void NPCAdvancedElement::Update(float deltaTime) {
    sitting += SITTING_THRESHOLD * deltaTime;
    talkOnMobile += TALK_ON_MOBILE_THRESHOLD * deltaTime;
}

void NPCAdvancedElement::Reset() {
    sitting = talkOnMobile = useRestRoom = 0.25f;
    currentWanderPoint = nullptr;
    mobile = nullptr;
}

// --- Queue ---

engine::Vector3 QueueElement::GetPosition() const {
    const engine::Ref<MovementModule> movement = GetCtx().TryGet<MovementModule>();
    const bool isServed = Has(QueueState::ReachedFirstQueuePoint) && !Has(QueueState::WaitingInQueue);
    return isServed && movement && movement->currentDestination ? movement->currentDestination->GetTargetPosition()
                                                                : GetCtx().GetPosition();
}

void QueueElement::OnQueuePositionChanged(bool initialQueuePoint, const foundation::IDestination& destination) {
    const engine::Ref<MovementModule> movement = GetCtx().TryGet<MovementModule>();
    if (!movement) {
        return;
    }
    movement->currentDestination = &destination;
    state = initialQueuePoint ? state | QueueState::ReachedFirstQueuePoint
                              : Without(state, QueueState::ReachedFirstQueuePoint);
    movement->navAgentMover->SetDestination(destination);
}

void QueueElement::Leave() {
    if (const engine::Ref<IQueueSystem> queue = std::exchange(currentQueueSystem, nullptr)) {
        queue->RemoveFromQueue(this);
    }
}

void QueueElement::Reset() {
    Leave();
    state = QueueState::None;
}

// --- Small ones ---

MovementModule::MovementModule(foundation::AIContext& context, std::shared_ptr<NavAgentMover> onGround,
                               std::shared_ptr<PointToPointMover> inBus)
    : AbstractAIElement(context), navAgentMover(std::move(onGround)), pointToPointMover(std::move(inBus)) {}

void AIAnimationElement::ToggleCustomAnimation(bool on) {
    if (_animator) {
        _animator->SetBool(animations::custom, on);
    }
}

void ObjectPoolElement::ReturnToPool() {
    if (_npcBase) {
        _npcBase->ReturnToPool();
    }
}

void GridEntityElement::Update(float /*deltaTime*/) {
    if (std::exchange(_isInGrid, true)) {
        GridData::CheckGridPositionUpdate(this);
    } else {
        GridData::AddGridObject(this);
    }
}

void GridEntityElement::Reset() { GridData::RemoveGridObject(this); }

} // namespace people
