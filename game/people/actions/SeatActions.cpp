#include "game/people/actions/BoardingActions.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Movers.h"
#include "game/vehicle/BusEvents.h"

namespace people {

using foundation::AIContext;
using vehicle::BusEvents;

COMPONENT_CODE(GoAndSitOnSeatAIAction)
COMPONENT_CODE(SittingOnBusAIAction)

// --- To the seat ---

bool GoAndSitOnSeatAIAction::StartAction(AIContext& context) {
    if (!_agent->TryClaimSeat()) {
        _npc->OnHide.Raise(); // a full bus: he stands where nobody sees him
        return false;
    }
    if (!_walker || !_walker->IsWalking()) {
        _movement->pointToPointMover->Enable(context);
        _movement->pointToPointMover->SetDestination(*_agent->sittingRow);
    }
    context.CanSwitchAction = ShouldLeaveSeat();
    return true;
}

void GoAndSitOnSeatAIAction::UpdateAction(AIContext& context) {
    if (ShouldLeaveSeat()) {
        context.CanSwitchAction = true;
    }
    if (_playerAgent && _walker && _walker->IsInRow() &&
        (_playerAgent->HasHandLuggage() || _walker->GetSitShare() > 0.6f)) {
        _playerAgent->ToggleLuggage(false); // it lies under the seat, or at his back
    }
    bool isThere = _walker && _walker->IsAtEnd();
    if (!_walker || !_walker->IsWalking()) {
        _movement->pointToPointMover->Update(context);
        isThere = !_agent->sittingRow ||
                  MoverExtension::IsReachedDestination(*_movement->pointToPointMover, *_agent->sittingRow);
    }
    if (isThere) {
        _npc->state = Without(_npc->state, NPCState::ReachedSitPoint) | NPCState::Sitting;
        context.CanSwitchAction = true;
        context.ResetDecisionTime();
    }
}

void GoAndSitOnSeatAIAction::StopAction(AIContext& context) {
    context.CanSwitchAction = true;
    _movement->pointToPointMover->Disable(context);
}

// --- In the seat ---

bool SittingOnBusAIAction::StartAction(AIContext& context) {
    if (!_agent->bus) {
        return false;
    }
    if (!_agent->TryClaimSeat()) {
        _npc->OnHide.Raise(); // as above
        return false;
    }
    _animation->ToggleCustomAnimation(true);
    if (const engine::Ref<GPUAnimator> animator = _animation->GetAnimator()) {
        if (_agent->sittingRow->isSleeper) {
            animator->SetBool(animations::lie, true);
        } else {
            _pastimes.Begin(*animator, *_agent->sittingRow, *_agent->GetSeat());
            BusEvents::OnSuddenBrake.Add(this, &SittingOnBusAIAction::WakeUp);
            BusEvents::OnAccident.Add(this, &SittingOnBusAIAction::WakeUp);
        }
    }
    if (_walker) {
        _walker->End();
    }
    const engine::SceneObject& seat = *_agent->GetSeat()->point;
    context.GetSelf().SetPose(seat.GetPosition(), seat.GetRotation());
    _movement->navAgentMover->Disable(context);
    _movement->pointToPointMover->Disable(context);
    if (_playerAgent) {
        _playerAgent->ToggleLuggage(false);
    }
    context.CanSwitchAction = ShouldLeaveSeat();
    return true;
}

void SittingOnBusAIAction::UpdateAction(AIContext& context) {
    if (ShouldLeaveSeat()) {
        context.CanSwitchAction = true;
    }
    _pastimes.Update();
}

void SittingOnBusAIAction::StopAction(AIContext& context) {
    context.CanSwitchAction = true;
    BusEvents::OnSuddenBrake.Remove(this, &SittingOnBusAIAction::WakeUp);
    BusEvents::OnAccident.Remove(this, &SittingOnBusAIAction::WakeUp);
    _pastimes.End();
    _animation->ToggleCustomAnimation(false);
    if (const engine::Ref<GPUAnimator> animator = _animation->GetAnimator()) {
        animator->SetBool(animations::lie, false);
        animator->SetBool(animations::sit, false);
    }
    _npc->state = Without(_npc->state, NPCState::Sitting);
}

} // namespace people
