// What people do while they walk.

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "game/people/street/PedActions.h"
#include "game/people/street/PedBlackboard.h"
#include "game/traffic/movers/MoverManager.h"

namespace people {

using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(WanderPedAction)
COMPONENT_CODE(FleePedAction)
COMPONENT_CODE(GiveWayPedAction)
COMPONENT_CODE(PatrolPedAction)

// --- Strolling ---

bool WanderPedAction::StartAction(AIContext& context) {
    // Nothing is changed before a path is found, so a refusal leaves the state as it was.
    if (!_pedMove->TrySetRandomPath(_pedCtx->CurrentWaypointId, 5, 20)) {
        return false;
    }
    constexpr double longestStroll = 90.0; // seconds; then whoever walks slowly thinks again
    _longEnough = engine::Time::GetNow() + longestStroll;
    _pedCtx->DestinationReached = false;
    _pedCtx->State = PedState::Walking;
    Hold(context);
    return true;
}

void WanderPedAction::UpdateAction(AIContext& context) {
    constexpr float badly = 0.55f;    // what he needs so much he doesn't pass by ...
    constexpr double patience = 20.0; // seconds; ... but where all places are taken he goes on
    // On the road nothing tempts him, so he doesn't break off there. Thirst and hunger count above
    // 0.55, energy the other way round, below 0.45.
    const bool isTempted = !_pedCtx->IsOnRoad && engine::Time::GetNow() > _nextTemptation &&
                           ((_needs->Thirst > badly && _threat->DrinkSourceWaypointId >= 0) ||
                            (_needs->Hunger > badly && _threat->FoodSourceWaypointId >= 0) ||
                            (_needs->Energy < 1 - badly && _threat->NearbyBenchExists()) ||
                            (_threat->SocialUrge > badly && _threat->HasNearbyNPC));
    if (isTempted) {
        // StartAction doesn't reset this, so the patience reaches into the next stroll.
        _nextTemptation = engine::Time::GetNow() + patience;
    }
    const bool isEnough = !_pedCtx->IsOnRoad && engine::Time::GetNow() > _longEnough;
    if (_pedCtx->DestinationReached || isTempted || isEnough) {
        Release(context);
    }
    // Only arriving makes him Idle here; if he is tempted the state stays as it is.
    if (_pedCtx->DestinationReached) {
        _pedCtx->State = PedState::Idle;
    }
}

// --- Running away ---

bool FleePedAction::RunOn() {
    if (!_pedMove->TrySetRandomPath(_pedCtx->CurrentWaypointId, 10, 30)) {
        return false;
    }
    _pedCtx->DestinationReached = false;
    _pedCtx->State = PedState::Running | PedState::Fleeing;
    return true;
}

bool FleePedAction::StartAction(AIContext& context) {
    if (!RunOn()) {
        return false;
    }
    Hold(context);
    return true;
}

void FleePedAction::UpdateAction(AIContext& context) {
    const bool isSafe = _threat->ThreatLevel <= SafeThreatLevel;
    // While the threat lasts, arriving makes RunOn look for the next path, and he is released only
    // if there is none. Being safe is tested first, so no new run begins then.
    if (isSafe || (_pedCtx->DestinationReached && !RunOn())) {
        Release(context);
    }
}

// --- Giving way ---

// Across the other one's way, but not onto the road.
Vector3 GiveWayPedAction::ChooseSide(Vector3 asker) const {
    const Vector3 place = _pedCtx->GetCtx().GetPosition();
    const Vector3 away = Flat(place - asker);
    // At right angles to the line between them: away (0, 0, 2) gives (-1, 0, 0). If both stand on
    // one spot there is no direction to normalise, hence the fixed one.
    const Vector3 side = away.SquareLength() > 0.001f ? Vector3{-away.z, 0, away.x}.Normalized() : Vector3::Right();
    const Vector3 aside = side * SidestepDistance;
    return traffic::MoverManager::IsCarriageway(place + aside) ? place - aside : place + aside;
}

bool GiveWayPedAction::StartAction(AIContext& context) {
    PedYieldRequest request;
    if (!PedBlackboard::TryGetRequest(_pedCtx->GetMoverId(), request)) {
        return false;
    }
    if (!_pedMove->TrySetDestinationWorld(ChooseSide(request.RequesterPosition))) {
        // Otherwise the next try would find the same request again.
        PedBlackboard::Clear(_pedCtx->GetMoverId());
        return false;
    }
    _pedCtx->DestinationReached = false;
    _pedCtx->State = PedState::Walking;
    _timer = GiveWayTimeout;
    Hold(context);
    return true;
}

void GiveWayPedAction::UpdateAction(AIContext& context) {
    _timer -= context.GetDeltaTime();
    if (_pedCtx->DestinationReached || _timer <= 0) {
        _pedCtx->State = PedState::Idle;
        Release(context);
    }
}

void GiveWayPedAction::StopAction(AIContext& context) {
    // Cleared when the action stops and not at its start, so that the request stands while he
    // steps aside. Left in place, it could start the action again.
    PedBlackboard::Clear(_pedCtx->GetMoverId());
    PedActionBase::StopAction(context);
}

// --- On patrol ---

bool PatrolPedAction::GoOn() {
    const std::vector<int>& round = _threat->PatrolWaypointIds;
    // Empty comes first, as a remainder by zero is undefined. The remainder keeps an old index
    // usable when the round has become shorter: 7 in a round of 3 gives 1.
    if (round.empty() ||
        !_pedMove->TrySetDestination(round[static_cast<std::size_t>(_threat->CurrentPatrolIndex) % round.size()])) {
        return false;
    }
    _pedCtx->DestinationReached = false;
    _pedCtx->State = PedState::Patrolling;
    return true;
}

bool PatrolPedAction::StartAction(AIContext& context) {
    // GoOn comes last because it sets the path and the state, which only a guard on duty should
    // get.
    if (!_threat->IsOnDuty || _threat->JobType != PedJobType::Guard || !GoOn()) {
        return false;
    }
    Hold(context);
    return true;
}

void PatrolPedAction::UpdateAction(AIContext& context) {
    if (!_threat->IsOnDuty) {
        Release(context);
    } else if (_pedCtx->DestinationReached) {
        // After the last waypoint of four, index 3, comes 0. With an empty round the divisor is 1,
        // and GoOn then refuses and ends the patrol.
        _threat->CurrentPatrolIndex =
            (_threat->CurrentPatrolIndex + 1) % std::max(static_cast<int>(_threat->PatrolWaypointIds.size()), 1);
        if (!GoOn()) {
            _pedCtx->State = PedState::Idle;
            Release(context);
        }
    }
}

} // namespace people
