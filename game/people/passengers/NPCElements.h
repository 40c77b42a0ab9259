#pragma once
// What a passenger or bystander knows of himself: pieces of his AIContext, one of each type.

#include "engine/core/Event.h"
#include "game/foundation/ai/AIContext.h"
#include "game/foundation/ai/IMovementWrapper.h"
#include "game/people/boarding/IQueueSystem.h"
#include "game/people/passengers/PassengerStates.h"
#include "game/people/places/GridData.h"

namespace people {

class GPUAnimator;
class NavAgentMover;
class NPCBase;
class PointToPointMover;

// His body: what it does, how hungry it is, how fast it goes.
class NPCBaseElement : public foundation::AbstractAIElement {
public:
    static constexpr float HUNGER_THRESHOLD = 0.001f; // growth a second

    NPCBaseElement(foundation::AIContext& context, Gender itsGender) : AbstractAIElement(context), gender(itsGender) {}

    Gender gender;
    NPCState state = NPCState::None;
    float hunger = 0.25f;
    engine::Ref<engine::SceneObject> leftHandHolder;
    engine::Ref<engine::SceneObject> rightHandHolder;
    float walkSpeed = 0.0f; // metres a second
    float runSpeed = 0.0f;

    engine::Event<> OnHide;
    engine::Event<> OnShow;
    engine::Event<foundation::AILodBand> OnLodBandChanged;

    bool Has(NPCState wanted) const { return HasState(state, wanted); }
    float GetCurrentSpeed() const { return _currentSpeed; }
    // Gains or loses speed evenly.
    void SetIsRunning(bool isRunning);

    void Update(float deltaTime) override;
    void Reset() override;

private:
    float _currentSpeed = 0.0f;
    float _targetSpeed = 0.0f;
    bool _isRunning = false;
    foundation::AILodBand _lodBand = foundation::AILodBand::Near;
};

// What somebody feels like who has time.
class NPCAdvancedElement : public foundation::AbstractAIElement {
public:
    static constexpr float TALK_ON_MOBILE_THRESHOLD = 0.001f; // growth a second
    static constexpr float SITTING_THRESHOLD = 0.00075f;

    using AbstractAIElement::AbstractAIElement;

    float sitting = 0.25f;
    float talkOnMobile = 0.25f;
    float useRestRoom = 0.25f;
    engine::Ref<engine::Object> currentWanderPoint;
    engine::Ref<engine::SceneObject> mobile; // the phone, while he talks

    void Update(float deltaTime) override;
    void Reset() override;
};

// His place in a queue.
class QueueElement : public foundation::AbstractAIElement, public IQueueObject {
public:
    using AbstractAIElement::AbstractAIElement;

    QueueState state = QueueState::None;
    engine::Ref<IQueueSystem> currentQueueSystem;

    bool Has(QueueState wanted) const { return HasState(state, wanted); }
    void SetQueueState(QueueState newState) override { state = newState; }
    void SetCurrentQueueSystem(engine::Ref<IQueueSystem> queue) override { currentQueueSystem = queue; }
    // Whoever is served keeps the spot at the front, also while he is inside.
    engine::Vector3 GetPosition() const override;
    void OnQueuePositionChanged(bool initialQueuePoint, const foundation::IDestination& destination) override;
    // Gives up his place.
    void Leave();

    void Reset() override;
};

// How he gets about, and where he was sent last.
class MovementModule : public foundation::AbstractAIElement {
public:
    MovementModule(foundation::AIContext& context, std::shared_ptr<NavAgentMover> onGround,
                   std::shared_ptr<PointToPointMover> inBus);

    const std::shared_ptr<NavAgentMover> navAgentMover;
    const std::shared_ptr<PointToPointMover> pointToPointMover;
    engine::Ref<const foundation::IDestination> currentDestination;

    void Reset() override { currentDestination = nullptr; }
};

class AIAnimationElement : public foundation::AbstractAIElement {
public:
    AIAnimationElement(foundation::AIContext& context, engine::Ref<GPUAnimator> animator)
        : AbstractAIElement(context), _animator(animator) {}

    engine::Ref<GPUAnimator> GetAnimator() const { return _animator; }
    void ToggleCustomAnimation(bool on);

private:
    engine::Ref<GPUAnimator> _animator;
};

class ObjectPoolElement : public foundation::AbstractAIElement {
public:
    ObjectPoolElement(foundation::AIContext& context, engine::Ref<NPCBase> npc)
        : AbstractAIElement(context), _npcBase(npc) {}

    void ReturnToPool();

private:
    engine::Ref<NPCBase> _npcBase;
};

// Lets others find him.
class GridEntityElement : public foundation::AbstractAIElement, public IGridEntity {
public:
    using AbstractAIElement::AbstractAIElement;

    int GetEntityId() const override { return GetCtx().GetSelf().GetInstanceId(); }
    engine::Vector3 GetWorldPosition() const override { return GetCtx().GetPosition(); }
    foundation::GridCell GetWorldGridPosition() const override { return _worldGridPosition; }
    void OnGridPositionChanged(foundation::GridCell cell) override { _worldGridPosition = cell; }

    void Update(float deltaTime) override;
    void Reset() override;

private:
    foundation::GridCell _worldGridPosition;
    bool _isInGrid = false;
};

} // namespace people
