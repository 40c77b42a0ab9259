#pragma once
// QueueResolver: what somebody does who queues: goes there, asks for a spot, moves up, and tells when he is at the
// front.

#include "game/foundation/ai/BehaviourTree.h"
#include "game/people/passengers/NPCElements.h"

namespace people {

class QueueResolver : public engine::Object {
public:
    // A passenger at the front gives up his spot when `removeAfterReachFirstPoint` says so.
    QueueResolver(foundation::AIContext& context, bool removeAfterReachFirstPoint);

    engine::Event<> OnReachedFirstQueuePoint;

    // Without having to wait, any spot will do.
    void StartAction(NavAgentMover& mover, engine::Ref<IQueueSystem> queue, bool requiredToWaitInQueue);
    void UpdateAction();
    void StopAction();
    bool IsStarted() const { return static_cast<bool>(_mover); }
    // A passenger who was sent to the front counts as there.
    void ForceReachFirstQueuePoint();

    static void FaceTowards(engine::SceneObject& who, engine::Vector3 point, float deltaTime);

private:
    foundation::NodeStatus NodeMoveInQueue();
    foundation::NodeStatus NodeGotoCheckpoint();
    foundation::NodeStatus NodeTryAddInQueue();
    void FinishQueueing();
    bool IsArrived();

    engine::Ref<foundation::AIContext> _ctx;
    const bool _removeAfterReachFirstPoint;
    std::unique_ptr<foundation::Node> _rootNode;
    engine::Ref<NavAgentMover> _mover; // while it is started
    bool _requiredToWaitInQueue = false;
    bool _wasAdmittedToSlot = false;
    engine::Ref<MovementModule> _movementData;
    engine::Ref<QueueElement> _queueData;
    engine::Ref<NPCBaseElement> _npcBaseData;
};

} // namespace people
