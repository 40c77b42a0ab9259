#include "game/people/actions/LeisureActions.h"

#include "engine/core/Random.h"
#include "game/people/boarding/RestStopPoints.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Movers.h"

#include <algorithm>

namespace people {

using engine::Random;
using engine::Ref;
using foundation::AIContext;

COMPONENT_CODE(WanderAIAction)
COMPONENT_CODE(UsingMobileAIAction)
COMPONENT_CODE(EatAIAction)

static constexpr int searchRadius = 3; // cells

static void Animate(AIAnimationElement& animation, int pastime, bool isOn) {
    animation.ToggleCustomAnimation(isOn);
    if (const Ref<GPUAnimator> animator = animation.GetAnimator()) {
        animator->SetBool(pastime, isOn);
    }
}

// --- Strolling ---

bool WanderAIAction::StartAction(AIContext& context) {
    _movement->navAgentMover->Enable(context);
    if (GoOn(context)) {
        return true;
    }
    _movement->navAgentMover->Disable(context);
    return false;
}

bool WanderAIAction::GoOn(AIContext& context) {
    const Ref<GridEntityElement> here = context.TryGet<GridEntityElement>();
    const Ref<WanderPoint> next =
        here ? GridData::TryGetNearestEntity<WanderPoint>(
                   *here,
                   [&](const WanderPoint& point) {
                       return point.IsSlotAvailable(this) &&
                              std::ranges::none_of(_history, [&](const auto& seen) { return seen.Get() == &point; }) &&
                              MoverExtension::CanWalkTo(context.GetPosition(), point.GetTargetPosition());
                   },
                   searchRadius)
             : nullptr;
    if (!next) {
        return false;
    }
    GiveBackPlace();
    _currentWanderPoint = next;
    _currentWanderPoint->SetSlotAvaiability(this);
    _movement->navAgentMover->SetDestination(*_currentWanderPoint);
    _rest = Random::Shared().Range(4.0f, 20.0f);
    return true;
}

void WanderAIAction::UpdateAction(AIContext& context) {
    constexpr std::size_t remembered = 25;
    _movement->navAgentMover->Update(context);
    if (!_currentWanderPoint ||
        !MoverExtension::IsReachedDestination(*_movement->navAgentMover, *_currentWanderPoint)) {
        return;
    }
    _rest -= context.GetDeltaTime();
    if (_rest > 0.0f) {
        return;
    }
    _history.push_back(_currentWanderPoint);
    if (_history.size() > remembered) {
        _history.pop_front();
    }
    if (!GoOn(context)) { // he has seen it all, and begins anew
        _history.clear();
        _rest = Random::Shared().Range(4.0f, 20.0f);
    }
}

void WanderAIAction::StopAction(AIContext& context) {
    _movement->navAgentMover->Disable(context);
    GiveBackPlace();
    _history.clear();
}

void WanderAIAction::GiveBackPlace() {
    if (_currentWanderPoint) {
        _currentWanderPoint->SetSlotAvaiability(nullptr);
    }
    _currentWanderPoint = nullptr;
}

// --- On the phone ---

bool UsingMobileAIAction::StartAction(AIContext& context) {
    constexpr float farthest = 5.0f; // metres
    _usingMobile = false;
    _aside = MoverExtension::GetRandomNavMeshPosition(context.GetPosition(), farthest);
    _movement->navAgentMover->Enable(context);
    _movement->navAgentMover->SetDestination(*_aside);
    return true;
}

void UsingMobileAIAction::UpdateAction(AIContext& context) {
    constexpr float relief = 15.0f * NPCAdvancedElement::TALK_ON_MOBILE_THRESHOLD; // of the wish, a second
    _movement->navAgentMover->Update(context);
    if (!_usingMobile) {
        if (MoverExtension::IsReachedDestination(*_movement->navAgentMover, *_aside)) {
            _usingMobile = true;
            context.CanSwitchAction = false; // until he has hung up
            Talk(true);
        }
        return;
    }
    const Ref<NPCAdvancedElement> wishes = context.TryGet<NPCAdvancedElement>();
    if (!context.CanSwitchAction && wishes) {
        wishes->talkOnMobile = std::max(0.0f, wishes->talkOnMobile - relief * context.GetDeltaTime());
        if (wishes->talkOnMobile <= 0.0f) {
            context.CanSwitchAction = true;
            Talk(false);
        }
    }
}

void UsingMobileAIAction::StopAction(AIContext& context) {
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = true;
    Talk(false);
}

void UsingMobileAIAction::Talk(bool isOn) { Animate(*_animation, animations::talkOnMobile, isOn); }

// --- Eating ---

void EatAIAction::Initialize(AIContext& context) {
    PassengerAction::Initialize(context);
    _queueResolver = std::make_unique<QueueResolver>(context, false);
    _queueResolver->OnReachedFirstQueuePoint.Add(this, &EatAIAction::BeginEating);
}

bool EatAIAction::StartAction(AIContext& context) {
    const Ref<GridEntityElement> here = context.TryGet<GridEntityElement>();
    _foodPoint = here ? GridData::TryGetNearestEntity<FoodPoint>(
                            *here, [](const FoodPoint& point) { return point.IsAvailable(); }, searchRadius)
                      : nullptr;
    if (!_foodPoint) {
        return false;
    }
    _queueResolver->StartAction(*_movement->navAgentMover, _foodPoint, _foodPoint->requiresQueue);
    return true;
}

void EatAIAction::BeginEating() {
    const FoodData chosen = _foodPoint ? _foodPoint->GetRandomFood() : FoodData();
    if (chosen.food && _npc->rightHandHolder) {
        _currentFood = &engine::Instantiate(*chosen.food, {}, {}, _npc->rightHandHolder.Get());
        _currentFood->SetLocalPose(chosen.food->GetLocalPosition(), chosen.food->GetLocalRotation());
    }
    _npc->state = _npc->state | NPCState::Eating;
    Animate(*_animation, animations::eating, true);
}

void EatAIAction::UpdateAction(AIContext& context) {
    constexpr float relief = 20.0f * NPCBaseElement::HUNGER_THRESHOLD; // of the hunger, a second
    _queueResolver->UpdateAction();
    if (_npc->Has(NPCState::Eating)) {
        _npc->hunger = std::max(0.0f, _npc->hunger - relief * context.GetDeltaTime());
        if (_npc->hunger <= 0.0f) {
            EndEating();
        }
    }
}

void EatAIAction::EndEating() {
    if (!_npc->Has(NPCState::Eating)) {
        return;
    }
    _foodPoint = nullptr;
    _npc->state = Without(_npc->state, NPCState::Eating);
    Animate(*_animation, animations::eating, false);
    if (_currentFood) {
        _currentFood->Destroy();
    }
    _currentFood = nullptr;
}

void EatAIAction::StopAction(AIContext& /*context*/) {
    _queueResolver->StopAction();
    EndEating();
    _foodPoint = nullptr;
}

} // namespace people
