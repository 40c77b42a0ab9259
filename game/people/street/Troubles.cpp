// What people do when something is wrong.

#include "game/people/figures/Figures.h"
#include "game/people/street/PedActions.h"

namespace people {

using foundation::EventBus;

COMPONENT_CODE(HidePedAction)
COMPONENT_CODE(InvestigateNoisePedAction)
COMPONENT_CODE(AskForHelpPedAction)
COMPONENT_CODE(CallForHelpPedAction)
COMPONENT_CODE(FightPedAction)

AskForHelpPedAction::Departure AskForHelpPedAction::SetOut() {
    // HasNearbyNPC alone isn't enough, for the target is dereferenced here. He heads for where the
    // other one stands as he sets out.
    return _threat->HasNearbyNPC && _threat->ConversationTarget ? GoToPoint(_threat->ConversationTarget->GetPosition())
                                                                : Departure::Declined;
}

void AskForHelpPedAction::Finish() { EventBus::Publish(PedEventKeys::HelpRequest, _pedCtx->GetMoverId()); }

CallForHelpPedAction::Departure CallForHelpPedAction::SetOut() {
    // IsThere means that he waves on the spot, so he must not walk on along an old path.
    _pedMove->Stop();
    return Departure::IsThere;
}

CallForHelpPedAction::Doing CallForHelpPedAction::GetDoing() const {
    return {.seconds = {2, 2}, .pastime = animations::waveHand};
}

// Listeners get only his mover id and must look up the rest themselves.
void CallForHelpPedAction::Finish() { EventBus::Publish(PedEventKeys::Alert, _pedCtx->GetMoverId()); }

FightPedAction::Departure FightPedAction::SetOut() {
    // CalmDown takes 0.15 a second off the level, so after a shock of 1.0 he is willing for about
    // two seconds.
    if (!_threat->CanFight || _threat->ThreatLevel < 0.7f) {
        return Departure::Declined;
    }
    _pedMove->Stop();
    return Departure::IsThere;
}

void FightPedAction::Finish() { EventBus::Publish(PedEventKeys::Fight, _pedCtx->GetMoverId()); }

} // namespace people
