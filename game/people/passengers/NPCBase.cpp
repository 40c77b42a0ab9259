#include "game/people/passengers/NPCBase.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/OnFoot.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Movers.h"

#include <map>

namespace people {

using engine::Clamp01;
using engine::Ref;

COMPONENT_CODE(NPCBase)

namespace {

constexpr int priorities = 99;

const AnimationOverrideData* Draw(const std::vector<AnimationOverrideData>& list) {
    const int count = static_cast<int>(list.size());
    return count == 0 ? nullptr : &list[static_cast<std::size_t>(engine::Random::Shared().Range(0, count))];
}

// Characters with the same clips share their controller.
Ref<GPUAnimatorOverrideController> FindOverrides(const std::vector<AnimationOverrideData>& animations) {
    static std::map<std::string, Ref<GPUAnimatorOverrideController>> made;
    std::string key;
    for (const AnimationOverrideData& animation : animations) {
        key += animation.sourceClip + "=" + animation.overrideClip + ";";
    }
    Ref<GPUAnimatorOverrideController>& overrides = made[key];
    if (!overrides) {
        overrides = &engine::CreateAsset<GPUAnimatorOverrideController>("People " + key);
        overrides->baseController = Figures::GetController();
        for (const AnimationOverrideData& animation : animations) {
            overrides->Set(animation.sourceClip, animation.overrideClip);
        }
    }
    return overrides;
}

} // namespace

// --- The pool ---

void NPCBase::InitializePoolItem() {
    GetObject().SetActive(true);
    foundation::AIContext& context = CreateContext();
    InitializeAIElements(context);
    InitializeBrain();
}

void NPCBase::Restore() {
    if (_baseElement) { // the sample of a pool never had one
        DeInitialize();
        Show();
        _baseElement->OnHide.Remove(this, &NPCBase::Hide);
        _baseElement->OnShow.Remove(this, &NPCBase::Show);
        if (const Ref<MovementModule> movement = GetContext()->TryGet<MovementModule>()) {
            movement->navAgentMover->OnMove.Remove(this, &NPCBase::OnMove);
            movement->pointToPointMover->OnMove.Remove(this, &NPCBase::OnMove);
        }
        GetContext()->ClearAIElements(true);
        if (_animator) { // he may have been taken from his seat
            _animator->SetBool(animations::sit, false);
            _animator->SetBool(animations::custom, false);
        }
    }
    GetObject().SetActive(false);
}

void NPCBase::ReturnToPool() {
    if (const std::shared_ptr<CharacterPool> pool = ObjectPool.lock()) {
        pool->RestoreItem(*this);
    }
}

// --- Set-up ---

foundation::AIContext& NPCBase::CreateContext() {
    foundation::AIContext& context = NPCBrainController::CreateContext();
    if (_baseElement) {
        return context;
    }
    _renderers = GetObject().GetComponentsInChildren<engine::MeshRenderer>(true);
    _agent = &GetObject().GetOrAddComponent<engine::NavAgent>();
    _agent->avoidancePriority = _priorityCounter;
    _priorityCounter = (_priorityCounter + 1) % priorities;
    _animator = GetComponent<GPUAnimator>();

    _baseElement = std::make_shared<NPCBaseElement>(context, gender);
    _baseElement->leftHandHolder = _leftHandHolder;
    _baseElement->rightHandHolder = _rightHandHolder;
    if (_animator) {
        _animator->SetOverrideController(FindOverrides(DrawAnimations()));
    }
    return context;
}

std::vector<AnimationOverrideData> NPCBase::DrawAnimations() {
    const AnimationOverrideData* walk = Draw(_walkAnimations);
    const AnimationOverrideData* run = Draw(_runAnimations);
    _baseElement->walkSpeed = walk ? walk->speed * _walkSpeedMul : 0.0f;
    _baseElement->runSpeed = run ? run->speed * _runSpeedMul : 0.0f;
    std::vector<AnimationOverrideData> drawn;
    for (const AnimationOverrideData* animation : {walk, run, Draw(_idleAnimations)}) {
        if (animation) {
            drawn.push_back(*animation);
        } else {
            foundation::GameDebug::LogError(GetObject().GetName() + " lacks an animation to walk, run or stand.");
        }
    }
    return drawn;
}

void NPCBase::InitializeAIElements(foundation::AIContext& context) {
    context.Set(_baseElement);
    _baseElement->OnHide.Add(this, &NPCBase::Hide);
    _baseElement->OnShow.Add(this, &NPCBase::Show);
    auto onGround = std::make_shared<NavAgentMover>(*_agent);
    auto inBus = std::make_shared<PointToPointMover>(_baseElement->walkSpeed);
    _agent->speed = _baseElement->walkSpeed;
    onGround->OnMove.Add(this, &NPCBase::OnMove);
    inBus->OnMove.Add(this, &NPCBase::OnMove);
    context.Set(std::make_shared<MovementModule>(context, std::move(onGround), std::move(inBus)));
    context.Set(std::make_shared<AIAnimationElement>(context, _animator));
    context.Set(std::make_shared<QueueElement>(context));
    context.Set(std::make_shared<ObjectPoolElement>(context, this));
    context.Set(std::make_shared<GridEntityElement>(context));
}

// --- The body ---

void NPCBase::SetShown(bool shown) {
    for (const Ref<engine::MeshRenderer>& renderer : _renderers) {
        if (renderer) {
            renderer->isForcedOff = !shown;
        }
    }
}

void NPCBase::Hide() {
    SetShown(false);
    engine::OnFoot::Remove(GetObject());
}

void NPCBase::Show() {
    SetShown(true);
    engine::OnFoot::Add(GetObject(), *_agent);
}

// Feet follow the speed: up to 1 walking, up to 2 running.
void NPCBase::OnMove(float speed) {
    const bool isRunning = _baseElement->GetCurrentSpeed() > _baseElement->walkSpeed;
    const float full = isRunning ? _baseElement->runSpeed : _baseElement->walkSpeed;
    if (_animator) {
        const float share = full > 0 ? Clamp01(speed / full) : 0.0f;
        _animator->SetFloat(animations::locomotion, isRunning ? 2 * share : share);
    }
}

} // namespace people
