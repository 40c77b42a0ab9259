#include "game/people/boarding/QueueResolver.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/people/passengers/Movers.h"

namespace people {

using engine::Vector3;
using foundation::GameDebug;
using foundation::NodeStatus;

QueueResolver::QueueResolver(foundation::AIContext& context, bool removeAfterReachFirstPoint)
    : _ctx(&context), _removeAfterReachFirstPoint(removeAfterReachFirstPoint),
      _movementData(context.TryGet<MovementModule>()), _queueData(context.TryGet<QueueElement>()),
      _npcBaseData(context.TryGet<NPCBaseElement>()) {
    const std::string& name = context.GetSelf().GetName();
    GameDebug::Assert(static_cast<bool>(_movementData), name + " missing MovementModule");
    GameDebug::Assert(static_cast<bool>(_queueData), name + " missing QueueElement");
    GameDebug::Assert(static_cast<bool>(_npcBaseData), name + " missing NPCBaseElement");
    using foundation::TaskNode;
    _rootNode =
        std::make_unique<foundation::Sequence>(std::make_unique<TaskNode>([this] { return NodeMoveInQueue(); }),
                                               std::make_unique<TaskNode>([this] { return NodeGotoCheckpoint(); }),
                                               std::make_unique<TaskNode>([this] { return NodeTryAddInQueue(); }));
}

void QueueResolver::StartAction(NavAgentMover& mover, engine::Ref<IQueueSystem> queue, bool requiredToWaitInQueue) {
    _mover = &mover;
    _requiredToWaitInQueue = requiredToWaitInQueue;
    _wasAdmittedToSlot = false;
    mover.Enable(*_ctx);
    _queueData->currentQueueSystem = queue;
    _queueData->state = QueueState::GotoQueue;
    _movementData->currentDestination = &queue->GetQueueCheckPoint();
    mover.SetDestination(queue->GetQueueCheckPoint());
}

void QueueResolver::UpdateAction() {
    if (!_mover) {
        return;
    }
    _mover->Update(*_ctx);
    _rootNode->Tick();
    const bool isAtSpot = _queueData->Has(QueueState::WaitingInQueue) && _movementData->currentDestination &&
                          _mover->IsDestinationReached(*_movementData->currentDestination);
    if (_queueData->currentQueueSystem && (isAtSpot || _queueData->Has(QueueState::WaitingForQueue))) {
        _mover->LookAt(_queueData->currentQueueSystem->GetFacePoint());
    }
}

bool QueueResolver::IsArrived() {
    return _movementData->currentDestination &&
           MoverExtension::IsReachedDestination(*_mover, *_movementData->currentDestination);
}

NodeStatus QueueResolver::NodeMoveInQueue() {
    if (_wasAdmittedToSlot && _queueData->state == QueueState::None) {
        GameDebug::LogWarning("[" + _ctx->GetSelf().GetName() +
                              "] QueueResolver external eviction — retrying from checkpoint");
        _wasAdmittedToSlot = false;
        if (_queueData->currentQueueSystem) {
            _queueData->state = QueueState::GotoQueue;
            _movementData->currentDestination = &_queueData->currentQueueSystem->GetQueueCheckPoint();
            _mover->SetDestination(*_movementData->currentDestination);
        }
        return NodeStatus::Running;
    }
    if (!_queueData->Has(QueueState::WaitingInQueue)) {
        return NodeStatus::Success;
    }
    constexpr float fromFront = 1.6f, fromSpot = 2.0f; // metres
    _npcBaseData->state = _npcBaseData->state | NPCState::WaitingInQueue;
    _mover->SettleFor(_queueData->Has(QueueState::ReachedFirstQueuePoint) ? fromFront : fromSpot);
    if (!IsArrived() || (_requiredToWaitInQueue && !_queueData->Has(QueueState::ReachedFirstQueuePoint))) {
        return NodeStatus::Running;
    }
    FinishQueueing();
    return _requiredToWaitInQueue ? NodeStatus::Running : NodeStatus::Success;
}

NodeStatus QueueResolver::NodeGotoCheckpoint() {
    if (!_queueData->Has(QueueState::GotoQueue)) {
        return NodeStatus::Success;
    }
    constexpr float fromCrowd = 4.0f; // metres
    _mover->SettleFor(fromCrowd);
    if (!IsArrived()) {
        return NodeStatus::Running;
    }
    _queueData->state = Without(_queueData->state, QueueState::GotoQueue) | QueueState::WaitingForQueue;
    _mover->Stop();
    return NodeStatus::Success;
}

NodeStatus QueueResolver::NodeTryAddInQueue() {
    if (!_queueData->Has(QueueState::WaitingForQueue) || !_queueData->currentQueueSystem ||
        !_queueData->currentQueueSystem->AddInQueue(_queueData)) {
        return NodeStatus::Running;
    }
    _wasAdmittedToSlot = true;
    _npcBaseData->state = _npcBaseData->state | NPCState::WaitingInQueue;
    return NodeStatus::Success;
}

void QueueResolver::FinishQueueing() {
    OnReachedFirstQueuePoint.Raise();
    _npcBaseData->state = Without(_npcBaseData->state, NPCState::WaitingInQueue);
    _wasAdmittedToSlot = false;
    _queueData->state = Without(_queueData->state, QueueState::WaitingInQueue);
    if (_removeAfterReachFirstPoint) {
        _queueData->Leave();
    }
}

void QueueResolver::ForceReachFirstQueuePoint() {
    if (_queueData->Has(QueueState::WaitingInQueue | QueueState::ReachedFirstQueuePoint)) {
        FinishQueueing();
    }
}

void QueueResolver::StopAction() {
    _queueData->Leave();
    _queueData->state = QueueState::None;
    _wasAdmittedToSlot = false;
    _npcBaseData->state = Without(_npcBaseData->state, NPCState::WaitingInQueue);
    if (const engine::Ref<NavAgentMover> mover = std::exchange(_mover, nullptr)) {
        mover->Disable(*_ctx);
    }
}

void QueueResolver::FaceTowards(engine::SceneObject& who, Vector3 point, float deltaTime) {
    constexpr float turnSpeed = 240.0f; // degrees a second
    Vector3 way = point - who.GetPosition();
    way.y = 0;
    if (way.SquareLength() >= 0.01f) {
        who.SetRotation(
            engine::RotateTowards(who.GetRotation(), engine::Quaternion::LookRotation(way), turnSpeed * deltaTime));
    }
}

} // namespace people
