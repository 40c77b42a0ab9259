#include "game/people/street/PedActionBase.h"

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "game/people/figures/Motions.h"
#include "game/people/street/PedBlackboard.h"

namespace people {

using engine::infinity;
using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(PedActionBase)
COMPONENT_CODE(PedErrand)

void PedActionBase::Initialize(AIContext& context) {
    _pedCtx = context.TryGet<PedestrianContextElement>();
    _pedMove = context.TryGet<PedestrianMovementElement>();
    _needs = context.TryGet<PedestrianNeedsElement>();
    _threat = context.TryGet<PedestrianThreatElement>();
    _anim = context.TryGet<PedestrianAnimationElement>();
    _voice = context.TryGet<PedVoiceElement>();
}

void PedActionBase::StopAction(AIContext& context) {
    if (_pedCtx) {
        _pedCtx->State = PedState::Idle;
    }
    Release(context);
}

bool PedActionBase::SomeoneIsWaiting() const {
    PedYieldRequest request;
    return PedBlackboard::TryGetRequest(_pedCtx->GetMoverId(), request);
}

// --- Errands ---

bool PedErrand::StartAction(AIContext& context) {
    _isThere = false;
    _away = infinity;
    _heldUp = 0.0f;
    switch (SetOut()) {
    case Departure::Declined:
        LeavePlace();
        return false;
    case Departure::OnTheWay:
        _pedCtx->DestinationReached = false;
        _pedCtx->State = PedState::Walking;
        Hold(context);
        return true;
    case Departure::IsThere:
        BeginDoing(context);
        return true;
    }
    return false;
}

void PedErrand::BeginDoing(AIContext& context) {
    _doing = GetDoing();
    _isThere = true;
    _left = engine::Random::Shared().Range(_doing.seconds.x, _doing.seconds.y);
    _pedCtx->State = _doing.state;
    _isBusy = false;
    if (_place) {
        _pedCtx->Resting = _rest;
        _pedCtx->IsThere = _pedCtx->IsSettled = false;
    }
    Hold(context);
    Arrive();
}

// Others may stand in his place, as passengers do before the benches of a stand.
bool PedErrand::IsKeptOut(float deltaTime) {
    constexpr float near = 8.0f, step = 0.3f, patience = 10.0f; // metres and seconds
    const float away = _place ? Flat(_rest.GetFront() - _pedCtx->GetCtx().GetPosition()).Length() : infinity;
    if (away > near || away < _away - step) {
        _away = away;
        _heldUp = 0.0f;
    }
    _heldUp += deltaTime;
    return _heldUp > patience;
}

void PedErrand::UpdateAction(AIContext& context) {
    if (!_isThere && _pedCtx->DestinationReached) {
        BeginDoing(context);
        return;
    }
    if (context.CanSwitchAction) {
        return; // done
    }
    if (!_isThere || (_place && !_pedCtx->IsSettled)) { // on his way, or he still turns round
        if (IsKeptOut(context.GetDeltaTime())) {
            Release(context);
        }
        return;
    }
    if (!std::exchange(_isBusy, true)) {
        _anim->SetPastime(_doing.pastime);
    }
    _left -= context.GetDeltaTime();
    DoMore(context.GetDeltaTime());
    if (IsDone()) {
        Finish();
        Release(context);
    } else if (_doing.isPolite && SomeoneIsWaiting()) {
        Release(context);
    }
}

void PedErrand::StopAction(AIContext& context) {
    PedActionBase::StopAction(context);
    if (!_pedCtx) {
        return;
    }
    if (std::exchange(_isBusy, false)) {
        _anim->SetPastime(0);
        _pedCtx->GettingUp = _doing.state == PedState::Sitting ? GetInfo(Motion::StandUp).length : 0.0f;
    }
    _pedCtx->Resting.reset();
    LeavePlace();
}

void PedErrand::LeavePlace() {
    if (_place) {
        _place->GiveBackPlace(_pedCtx->GetMoverId());
    }
    _place = nullptr;
}

PedErrand::Departure PedErrand::GoTo(int waypoint) {
    return waypoint >= 0 && _pedMove->TrySetDestination(waypoint) ? Departure::OnTheWay : Departure::Declined;
}

PedErrand::Departure PedErrand::GoToPoint(Vector3 place) {
    return _pedMove->TrySetDestinationWorld(place) ? Departure::OnTheWay : Departure::Declined;
}

PedErrand::Departure PedErrand::GoToPlace(int waypoint, PedPoiType type) {
    _place = waypoint >= 0 ? PedPoiMarker::FindAt(waypoint, type) : nullptr;
    if (!_place || !_place->TryTakePlace(_pedCtx->GetMoverId(), _rest.position, _rest.facing)) {
        _place = nullptr; // whoever relaxes where he is doesn't wait for this seat
        return Departure::Declined;
    }
    _rest.depth = type == PedPoiType::Bench ? seatDepth : 0.0f;
    if (_pedMove->TrySetDestination(waypoint, _rest.GetFront())) {
        return Departure::OnTheWay;
    }
    LeavePlace(); // for others
    return Departure::Declined;
}

void PedErrand::Relieve(float& need, float amount) { need = engine::Clamp01(need - amount); }

} // namespace people
