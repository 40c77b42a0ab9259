// Out of jams: first another target, then back up; nose to nose, one of the two makes room.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/DeadlockRegistry.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float formingTime = 0.5f;          // seconds until two who face each other decide
constexpr float deadlockScale = 2.5f;        // of the time that a reverse takes
constexpr float opposingScale = 1.5f;        // from the other half of the road
constexpr float longestBehindPlayer = 15.0f; // seconds until it turns round, unseen
constexpr float spareForPullOut = 2.0f;      // metres that it drives until its wheels are turned

} // namespace

VehicleContext::BlockerClass VehicleContext::ClassifyBlocker() const {
    BlockerClass blocker;
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool isNear = lead.Has && lead.Distance < JamBlockAheadDistance;
    if (!lead.Has || !IsVehicleLike(lead.Class) || lead.Distance >= StopGap + 3) {
        blocker.isBlockedAhead = isNear || _bb.Place.StaticBlocking;
        return blocker;
    }
    const bool hasHeading = _hasController && lead.Heading.SquareLength() > 0.1f;
    const float agreement = hasHeading ? Dot(lead.Heading, GetBodyForward()) : 1.0f;
    VehicleIntent other;
    const bool isMutual = VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, other) &&
                          other.ForwardBlockerId == GetVehicleId() && std::abs(other.Speed) < PlayerStalledSpeed;
    const bool goesAlong = agreement > 0.3f && !isMutual, isOpposing = goesAlong && InOpposingHalf();
    blocker.isQueuing = goesAlong && !isOpposing;
    blocker.isFacing = isMutual || agreement < -0.2f;
    blocker.isPlayerStandoff =
        blocker.isFacing && lead.Class == ObstacleClass::Player && _bb.Situation.BlockerSpeed < PlayerStalledSpeed;
    blocker.isBlockedAhead = isOpposing || isNear || _bb.Place.StaticBlocking;
    return blocker;
}

NodeStatus VehicleContext::RecoveryWatchdog() {
    RecoveryState& recovery = _bb.Recovery;
    const BlockerClass blocker = ClassifyBlocker();
    _bb.Control.StopThisTick = IsHeldByControl();
    if (_hasController && _controller->IsFrozen()) {
        NoteProgress();
        recovery.HopelessAnchor = GetPosition();
        recovery.HopelessAnchorSet = true;
        recovery.HopelessTime = 0;
        return NodeStatus::Success;
    }
    const bool standsForControl = recovery.StopIsControl && !blocker.isPlayerStandoff;
    if (standsForControl || Distance(GetPosition(), recovery.LastProgressPos) > ProgressDistance) {
        NoteProgress();
    } else {
        recovery.NoProgressTime += _bb.TickDelta;
    }
    recovery.WantsMove = GetRoute().size() >= 2 && _bb.Wishes.BaseCruiseSpeed > 0.1f && !blocker.isQueuing &&
                         (!recovery.StopIsControl || (blocker.isPlayerStandoff && !_bb.Agenda.HoldActive));
    TickHopelessTime(blocker);
    if (recovery.Reversing) {
        TickReverse(blocker);
        return NodeStatus::Success;
    }
    if (Time::GetNow() < recovery.YieldHoldUntil) {
        recovery.StopIsControl = true;
        _bb.Wishes.DesiredSpeed = 0;
        _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::Recovery, 0, "has backed up"));
    }
    if (!AnswerRequestForRoom() && !RecoveryWantedNow()) {
        recovery.Cause = StuckCause::None;
        recovery.Stage = RecoveryStage::None;
    }
    return NodeStatus::Success;
}

// A light beyond somebody who just stands there isn't what it waits for.
bool VehicleContext::IsHeldByControl() const {
    const DrivingIntent* stop = _bb.Arbiter.FindStop(IntentPriority::TrafficControl);
    if (!stop) {
        return false;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const float way = Distance(GetPosition(), stop->StopPosition) - stop->StopGap;
    return !lead.Has || !_bb.Situation.LeadIsStationary || lead.Distance + _bb.Vehicle.BumperAhead >= way;
}

void VehicleContext::NoteProgress() {
    _bb.Recovery.LastProgressPos = GetPosition();
    _bb.Recovery.NoProgressTime = 0;
}

// Of two who face each other, the one with the greater id keeps hoping longer.
void VehicleContext::TickHopelessTime(const BlockerClass& blocker) {
    RecoveryState& recovery = _bb.Recovery;
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (!recovery.HopelessAnchorSet || Distance(GetPosition(), recovery.HopelessAnchor) > HopelessRadius) {
        recovery.HopelessAnchor = GetPosition();
        recovery.HopelessAnchorSet = true;
        recovery.HopelessTime = 0;
        return;
    }
    if (_tightPass && !_tightPass->IsOver()) {
        return; // it has a plan, or waits for its turn
    }
    if (IsShutOffByPlayer()) {
        recovery.HopelessTime += _bb.TickDelta * HopelessDespawnTime / longestBehindPlayer;
        return;
    }
    const bool facesOther =
        blocker.isFacing && lead.Class != ObstacleClass::Player && !IsFreePassing(lead.OtherVehicleId);
    if (recovery.WantsMove && (facesOther || !lead.Has || !IsVehicleLike(lead.Class))) {
        const bool isPatient =
            facesOther && lead.OtherVehicleId != VehicleId::None && GetVehicleId() > lead.OtherVehicleId;
        recovery.HopelessTime += _bb.TickDelta * (isPatient ? 0.5f : 1.0f);
    }
}

// His bus stands across the road, and nothing leads past it.
bool VehicleContext::IsShutOffByPlayer() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    return _bb.Vehicle.Speed < 0.5f && lead.Class == ObstacleClass::Player && _tightPass &&
           _tightPass->IsShutBy(lead.Body);
}

void VehicleContext::TickReverse(const BlockerClass& blocker) {
    RecoveryState& recovery = _bb.Recovery;
    if (_bb.Control.StopThisTick && !blocker.isPlayerStandoff) {
        recovery.Reversing = recovery.ReverseRequested = _isMakingRoom = false;
        recovery.Stage = RecoveryStage::None;
        return;
    }
    // Backwards it looks straight ahead, where a lead that stands askew may be out of sight.
    const bool needsMore = _isMakingRoom ? Distance(GetPosition(), _backedUpFrom) < _roomToMake
                                         : blocker.isBlockedAhead || recovery.Cause == StuckCause::OffRoute ||
                                               recovery.Cause == StuckCause::ClearButStuck ||
                                               recovery.Cause == StuckCause::StaticObstacle || // to steer round it
                                               PinnedBehindStoppedLead();
    if (Time::GetNow() < recovery.ReverseUntil && RearIsClear() && needsMore) {
        RequestReverse();
        return;
    }
    recovery.Reversing = recovery.ReverseRequested = _isMakingRoom = false;
    recovery.NoProgressTime = 0;
    recovery.Stage = RecoveryStage::None;
    recovery.YieldHoldUntil = Time::GetNow() + ReverseYieldHold;
}

// Backs up for somebody ahead, or passes his request on to the next one. True when it did either.
bool VehicleContext::AnswerRequestForRoom() {
    const double now = Time::GetNow();
    RecoveryState& recovery = _bb.Recovery;
    if (!DeadlockRegistry::HasHelpRequest(GetVehicleId(), now)) {
        return false;
    }
    HelpRequest request;
    const AgendaState& agenda = _bb.Agenda;
    const bool isBusy = _maneuverSlot && _maneuverSlot->IsBusy();
    if (!recovery.StopIsControl && !agenda.HoldActive && !agenda.ReverseActive && _bb.Vehicle.Speed < 1 && !isBusy &&
        RearIsClear()) {
        if (!DeadlockRegistry::TryConsumeHelpRequest(GetVehicleId(), now, request)) {
            return false;
        }
        StartReverse(recovery, 1);
        return true;
    }
    const PerceptionHit& rear = _bb.Perception.Snapshot.Rear;
    if (rear.OtherVehicleId == VehicleId::None || rear.Class == ObstacleClass::Player ||
        !DeadlockRegistry::TryConsumeHelpRequest(GetVehicleId(), now, request) || request.Hops < 2) {
        return false;
    }
    DeadlockRegistry::PostNeedRoom(rear.OtherVehicleId, GetVehicleId(), static_cast<std::uint8_t>(request.Hops - 1),
                                   now);
    return true;
}

bool VehicleContext::RecoveryBusy() const {
    const RecoveryState& recovery = _bb.Recovery;
    return recovery.Reversing ||
           (recovery.Stage == RecoveryStage::RefreshTarget && Time::GetNow() < recovery.RefreshUntil);
}

bool VehicleContext::TickRecoveryLadder() {
    RecoveryState& recovery = _bb.Recovery;
    if (recovery.Reversing) {
        return true;
    }
    if (!RecoveryWantedNow()) {
        recovery.Cause = StuckCause::None;
        recovery.Stage = RecoveryStage::None;
        return false;
    }
    const BlockerClass blocker = ClassifyBlocker();
    recovery.Cause = blocker.isBlockedAhead ? StuckCause::ForwardBlocked
                     : TargetIsBehind()     ? StuckCause::OffRoute
                                            : StuckCause::ClearButStuck;
    if (recovery.Stage == RecoveryStage::None && ChooseOtherTarget()) {
        return true;
    }
    if (recovery.Stage == RecoveryStage::RefreshTarget && Time::GetNow() < recovery.RefreshUntil) {
        return true;
    }
    if (blocker.isFacing) {
        recovery.Cause = StuckCause::Deadlock;
        ResolveDeadlock();
    } else if (!RearIsClear() || (!blocker.isBlockedAhead && !IsHeldByUnseen())) {
        recovery.Stage = RecoveryStage::None;
    } else {
        const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
        if ((lead.Has && !IsVehicleLike(lead.Class)) || _bb.Place.StaticBlocking) {
            recovery.Cause = StuckCause::StaticObstacle;
        }
        StartReverse(recovery, InOpposingHalf() ? opposingScale : 1.0f);
    }
    return true;
}

// Another target didn't help, and nothing is to be seen: a bumper hangs on something.
bool VehicleContext::IsHeldByUnseen() const { return _bb.Recovery.NoProgressTime >= JamResolveTime + 2 * RefreshHold; }

// True when that is all for now.
bool VehicleContext::ChooseOtherTarget() {
    RecoveryState& recovery = _bb.Recovery;
    recovery.Stage = RecoveryStage::RefreshTarget;
    if (RefreshRouteTarget()) {
        recovery.RefreshUntil = Time::GetNow() + RefreshHold;
        return true;
    }
    recovery.RefreshUntil = 0;
    recovery.Cause = StuckCause::OffRoute;
    if (RearIsClear()) {
        StartReverse(recovery, 1);
        return true;
    }
    return false;
}

void VehicleContext::ResolveDeadlock() {
    RecoveryState& recovery = _bb.Recovery;
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const double now = Time::GetNow();
    if (lead.Class == ObstacleClass::Player) {
        if (RearIsClear() && _bb.Situation.BlockerSpeed < PlayerStalledSpeed) {
            StartReverse(recovery, deadlockScale);
        }
        return;
    }
    const VehicleId own = GetVehicleId(), other = lead.OtherVehicleId;
    VehicleIntent ownIntent, otherIntent;
    const bool isOwnKnown = VehicleIntentBoard::TryGetIntent(own, ownIntent);
    const bool isOtherKnown = VehicleIntentBoard::TryGetIntent(other, otherIntent);
    DeadlockContest& contest = DeadlockRegistry::Touch(own, other, now);
    if (contest.State == ContestState::Forming && now - contest.FormedAt >= formingTime) {
        contest.YielderId = isOwnKnown && isOtherKnown
                                ? DeadlockNegotiator::ResolveYielderId(own, ownIntent, other, otherIntent)
                                : std::min(own, other);
        contest.State = ContestState::Resolved;
        contest.ResolvedAt = now;
    }
    const bool isOtherReversing = isOtherKnown && otherIntent.Reversing;
    bool isYielder = contest.State == ContestState::Resolved && contest.YielderId == own;
    if (!isYielder && contest.State == ContestState::Resolved && !contest.RoleSwapped && RearIsClear() &&
        !isOtherReversing && now - contest.ResolvedAt >= DeadlockYieldGrace) {
        contest.YielderId = own;
        contest.RoleSwapped = isYielder = true;
    }
    const bool isEscalated = !isOtherReversing && recovery.NoProgressTime >= JamResolveTime + DeadlockYieldGrace;
    if (DeadlockNegotiator::ShouldYield(isYielder, RearIsClear(), isEscalated)) {
        StartReverse(recovery, deadlockScale);
        return;
    }
    const PerceptionHit& rear = _bb.Perception.Snapshot.Rear;
    if (!RearIsClear() && isYielder && rear.OtherVehicleId != VehicleId::None && rear.Class != ObstacleClass::Player) {
        DeadlockRegistry::PostNeedRoom(rear.OtherVehicleId, own, NeedRoomHops, now);
    }
}

void VehicleContext::AbandonRecoveryLadder() {
    if (!_bb.Recovery.Reversing) {
        _bb.Recovery.Cause = StuckCause::None;
        _bb.Recovery.Stage = RecoveryStage::None;
    }
}

void VehicleContext::StartReverse(RecoveryState& recovery, float durationScale) {
    recovery.Stage = RecoveryStage::Reverse;
    recovery.Reversing = true;
    recovery.ReverseUntil = Time::GetNow() + JamReverseTime * durationScale;
    if (_hasController) {
        _controller->SetBlinker(BlinkerState::Hazard);
    }
    RequestReverse();
}

void VehicleContext::RequestReverse() {
    _bb.Recovery.ReverseRequested = true;
    _bb.Wishes.DesiredSpeed = std::max(_bb.Wishes.DesiredSpeed, JamReverseSpeedKMH / 3.6f);
}

bool VehicleContext::BackUpPermittedHere() const {
    if (_bb.Agenda.HoldActive || _bb.Recovery.Reversing) {
        return false;
    }
    return ContactBackupDue() ||
           (MayLeaveRoute() && !PassAbandoned() && LaneChangeAllowedHere() && Time::GetNow() >= _bb.Pass.RetryAfter);
}

bool VehicleContext::PassViableAfterBackup() {
    return WedgeGivenUp() || PickPassSide() != LaneSide::Unknown ||
           (AllowFreeOvertake && !LeadBlocksPassing() && PickFreePassSide() != LaneSide::Unknown);
}

// As far as it takes to steer round the lead. When that wasn't enough it may try again after a while.
void VehicleContext::BeginBackUpBurst() {
    if (WedgeGivenUp()) {
        _bb.Held.WedgedTime = 0;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const float needed = ForwardRoomToClear(LateralGapTo(lead.Body, lead.Point), LeadHalfWidth());
    _backedUpFrom = GetPosition();
    _roomToMake = std::max(needed + PassCreepGap - lead.Distance, 0.0f) + spareForPullOut;
    _isMakingRoom = true;
    StartReverse(_bb.Recovery, PinnedReverseScale);
}

// Within the circles that it can't turn into.
bool VehicleContext::UnreachableForward(Vector3 point) const {
    const float radius = MinTurnRadius();
    const Vector3 aside = GetBodyRight() * radius;
    return radius > 0 && std::min(DistXZ(point, GetPosition() + aside), DistXZ(point, GetPosition() - aside)) < radius;
}

} // namespace ai_vehicles
