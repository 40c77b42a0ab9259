// Standing together and talking.

#include "engine/core/Time.h"
#include "game/people/street/PedActions.h"
#include "game/people/street/PedConversationBoard.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/movers/MoverManager.h"

namespace people {

using engine::Time;
using engine::Vector3;
using foundation::AIContext;
using traffic::MoverManager;

COMPONENT_CODE(TalkingPedAction)
COMPONENT_CODE(StartConversationPedAction)
COMPONENT_CODE(GossipPedAction)

// --- What both have ---

void TalkingPedAction::BeginTalking() {
    _talking = true;
    _spokeForSpeakerAt = 0;
    _threat->IsInConversation = true;
    _pedCtx->State = PedState::InConversation;
    _anim->SetTalk(true);
}

void TalkingPedAction::EndTalking() {
    if (std::exchange(_talking, false)) {
        _anim->SetTalk(false);
        _pedCtx->State = PedState::Idle;
    }
    _threat->IsInConversation = false;
}

// One line each time that it is his turn.
void TalkingPedAction::Speak(const PedConversation& group, PedLineCategory category) {
    if (group.CurrentSpeakerId != _pedCtx->GetMoverId()) {
        _spokeForSpeakerAt = 0;
    } else if (std::exchange(_spokeForSpeakerAt, group.Id) != group.Id) {
        _voice->Say(category);
    }
}

bool TalkingPedAction::HasSaidAll(float deltaTime) {
    constexpr float socialUrgeSatisfied = 0.4f;
    _left -= deltaTime;
    if (_left > 0) {
        return false;
    }
    _threat->SocialUrge = engine::Clamp01(_threat->SocialUrge - socialUrgeSatisfied);
    return true;
}

void TalkingPedAction::StopAction(AIContext& context) {
    if (_pedCtx) {
        if (_left > 0) {
            PedConversationBoard::Leave(_pedCtx->GetMoverId());
        } else {
            PedConversationBoard::LeaveSoon(_pedCtx->GetMoverId(), Time::GetNow());
        }
        EndTalking();
        _pedCtx->ClearGaze();
    }
    PedActionBase::StopAction(context);
}

// --- Small talk ---

bool StartConversationPedAction::StartAction(AIContext& context) {
    if (!_threat->HasNearbyNPC || !_threat->ConversationTarget) {
        return false;
    }
    const int id = _pedCtx->GetMoverId();
    const Vector3 self = context.GetPosition(), other = _threat->ConversationTarget->GetPosition();
    if (PedConversation* const group = PedConversationBoard::TryFindNear(other, JoinRadius)) {
        PedConversationBoard::Join(group, id);
    } else {
        const auto partner = _threat->ConversationTarget->GetComponent<UtilityPedestrian>();
        if (!partner || !partner->MayTalk()) {
            return false;
        }
        const Vector3 centre = (self + other) * 0.5f;
        if (MoverManager::IsCarriageway(centre)) {
            return false;
        }
        PedConversationBoard::Create(id, centre, Time::GetNow(), PedConversationBoard::AngleFromCentre(centre, self));
        partner->ForceAction("ped_convo"); // joins, as the group is near
    }
    _talking = false;
    _left = ConversationDuration;
    if (!WalkToSlot()) {
        PedConversationBoard::Leave(id);
        return false;
    }
    Hold(context);
    return true;
}

bool StartConversationPedAction::WalkToSlot() {
    const PedConversation* group = PedConversationBoard::TryGetForPed(_pedCtx->GetMoverId());
    Vector3 slot;
    if (!group || !group->TryGetSlot(_pedCtx->GetMoverId(), slot)) {
        return false;
    }
    const auto canStand = [](Vector3 place) {
        return !MoverManager::IsCarriageway(place) && MoverManager::HasRoom(place);
    };
    for (int step = 0; step < 3 && !canStand(slot); ++step) {
        slot = Lerp(slot, group->Centre, 0.3f); // beside a road or a tree they stand closer
    }
    if (!_pedMove->TrySetDestinationWorld(slot)) {
        return false;
    }
    _slotForCount = group->GetCount();
    _pedCtx->DestinationReached = false;
    _pedCtx->State = PedState::Walking;
    return true;
}

void StartConversationPedAction::UpdateAction(AIContext& context) {
    PedConversationBoard::Tick(Time::GetNow());
    const PedConversation* group = PedConversationBoard::TryGetForPed(_pedCtx->GetMoverId());
    if (!group) {
        Release(context);
        return;
    }
    _pedCtx->LookAt(group->Centre);
    if (group->GetCount() != _slotForCount) {
        EndTalking();
        WalkToSlot();
    }
    if (!_pedCtx->DestinationReached) {
        return;
    }
    if (!group->IsLive()) {
        EndTalking();
        return; // waits for company
    }
    if (!_talking) {
        BeginTalking();
    }
    Speak(*group, PedLineCategory::SmallTalk);
    if (HasSaidAll(context.GetDeltaTime())) {
        Release(context);
    }
}

// --- Gossip ---

bool GossipPedAction::StartAction(AIContext& context) {
    const PedConversation* group = PedConversationBoard::TryGetForPed(_pedCtx->GetMoverId());
    if (!group || !group->IsLive()) {
        return false;
    }
    PedConversationBoard::Stay(_pedCtx->GetMoverId());
    _left = GossipDuration;
    _pedCtx->LookAt(group->Centre);
    BeginTalking();
    Hold(context);
    return true;
}

void GossipPedAction::UpdateAction(AIContext& context) {
    PedConversationBoard::Tick(Time::GetNow());
    const PedConversation* group = PedConversationBoard::TryGetForPed(_pedCtx->GetMoverId());
    if (!group || !group->IsLive()) {
        Release(context);
        return;
    }
    _pedCtx->LookAt(group->Centre);
    Speak(*group, PedLineCategory::Gossip);
    if (HasSaidAll(context.GetDeltaTime())) {
        Release(context);
    }
}

} // namespace people
