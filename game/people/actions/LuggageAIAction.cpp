#include "engine/animation/Tween.h"
#include "game/people/actions/BoardingActions.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Luggage.h"
#include "game/people/passengers/Movers.h"

namespace people {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(LuggageAIAction)

bool LuggageAIAction::StartAction(AIContext& context) {
    const bool isCarrying = IsCarrying();
    _hold = isCarrying ? _agent->bus->TryGetLuggageContainer() : _playerAgent->luggageContainer;
    const SceneObject& bag = _playerAgent->GetLuggage()->GetObject();
    const Ref<SceneObject> piece = _hold ? _hold->FindPiece(bag, context.GetPosition(), !isCarrying) : nullptr;
    if (!piece) {
        KeepWithHim();
        return false;
    }
    const Vector3 before = _hold->GetPoint()->GetObject().GetLocalPosition();
    const Vector3 place = _hold->GetObject().TransformPoint({before.x, before.y, piece->GetLocalPosition().z});
    _place = std::make_unique<CustomDestination>(place, 0.35f);
    _onWay = _there = 0.0f;
    _movement->navAgentMover->Enable(context);
    _movement->navAgentMover->SetDestination(*_place);
    return true;
}

void LuggageAIAction::UpdateAction(AIContext& context) {
    constexpr float longestWay = 15.0f; // seconds after which he does without
    _movement->navAgentMover->Update(context);
    if (_there > 0.0f || _movement->navAgentMover->IsDestinationReached(*_place)) {
        BendAtHold(context);
        return;
    }
    _onWay += context.GetDeltaTime();
    if (_onWay > longestWay) {
        KeepWithHim();
    }
}

// Once he has begun, he does all of it.
void LuggageAIAction::BendAtHold(AIContext& context) {
    constexpr float turning = 0.5f, bending = 0.4f, gettingUp = 0.3f; // seconds
    const float before = std::exchange(_there, _there + context.GetDeltaTime());
    const auto passes = [&](float time) { return before <= time && _there > time; };
    if (before == 0.0f) {
        const SceneObject& hold = _hold->GetObject();
        context.CanSwitchAction = false;
        _movement->navAgentMover->LookAt(
            hold.TransformPoint({0, 0, hold.InverseTransformPoint(context.GetPosition()).z}));
    }
    if (passes(turning)) {
        Bend(true);
    }
    if (passes(turning + bending)) {
        ChangeHands();
        Bend(false);
    }
    if (passes(turning + bending + gettingUp)) {
        context.CanSwitchAction = true;
    }
}

// Between his hand and its place it slides. Others may have filled the hold on his way.
void LuggageAIAction::ChangeHands() {
    constexpr float seconds = 0.3f;
    const bool isCarrying = IsCarrying();
    const SceneObject& bag = _playerAgent->GetLuggage()->GetObject();
    const Ref<SceneObject> piece = _hold->FindPiece(bag, GetObject().GetPosition(), !isCarrying);
    if (!piece) {
        return KeepWithHim();
    }
    piece->SetActive(isCarrying);
    if (isCarrying) {
        const Vector3 place = piece->GetLocalPosition();
        piece->SetPosition(bag.GetPosition());
        LocalMoveTo(*piece, place, seconds);
    }
    _playerAgent->ToggleLuggage(!isCarrying);
    _playerAgent->luggageContainer = isCarrying ? _hold : nullptr;
}

// Without a hold, room in it, or a way to it.
void LuggageAIAction::KeepWithHim() {
    _playerAgent->keepsLuggage = true;
    _playerAgent->luggageContainer = nullptr;
    _playerAgent->ToggleLuggage(true);
}

void LuggageAIAction::Bend(bool isOn) {
    _animation->ToggleCustomAnimation(isOn);
    if (const Ref<GPUAnimator> animator = _animation->GetAnimator()) {
        animator->SetBool(animations::pick, isOn);
    }
}

void LuggageAIAction::StopAction(AIContext& context) {
    Bend(false);
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = true;
}

} // namespace people
