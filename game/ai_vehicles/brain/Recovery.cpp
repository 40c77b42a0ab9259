/*
 * Notices when a vehicle no longer gets on, and frees it by another target, a reverse or a request
 * for room. RecoveryWatchdog keeps the clocks, carries on a reverse that has begun and answers
 * requests of others. TickRecoveryLadder picks the next step: first a new target, then a contest
 * with one who faces it, or a reverse. They share `_bb.Recovery`, whose stage tells the ladder
 * what has been tried. A reverse normally ends by time or once the way is open; MakeRoom adds one
 * that ends by distance.
 */
#include "game/ai_vehicles/brain/Recovery.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/DeadlockRegistry.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/FreePass.h"
#include "game/ai_vehicles/brain/HeldUp.h"
#include "game/ai_vehicles/brain/LaneChange.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float formingTime = 0.5f;          // seconds until two who face each other decide
constexpr float deadlockScale = 2.5f;        // of the time that a reverse takes
constexpr float opposingScale = 1.5f;        // from the other half of the road
constexpr float longestBehindPlayer = 15.0f; // seconds until it turns round, unseen
constexpr float spareForPullOut = 2.0f;      // metres that it drives until its wheels are turned

} // namespace

Recovery::Recovery(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes,
                   RoutePlanner& planner, HeldUp& heldUp, LaneChange& laneChange, FreePass& freePass)
    : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads), _passes(passes), _planner(planner),
      _heldUp(heldUp), _laneChange(laneChange), _freePass(freePass) {}

// Sorts out who stands ahead. Queuing means that waiting will help, facing that one of the two has
// to give way, and blocked that it has to get round something. One who stands across may be
// neither queuing nor facing.
Recovery::BlockerClass Recovery::ClassifyBlocker() const {
    BlockerClass blocker;
    const PerceptionHit& lead = GetLead();
    const bool isNear = lead.Has && lead.Distance < _settings.JamBlockAheadDistance;
    if (!lead.Has || !IsVehicleLike(lead.Class) || lead.Distance >= _settings.StopGap + 3) {
        blocker.isBlockedAhead = isNear || _bb.Place.StaticBlocking;
        return blocker;
    }
    const bool hasHeading = _own.HasController() && lead.Heading.SquareLength() > 0.1f;
    // Without a usable heading it assumes that the other goes the same way, so it rather waits
    // than starts a contest.
    const float agreement = hasHeading ? Dot(lead.Heading, _own.GetBodyForward()) : 1.0f;
    VehicleIntent other;
    // The other names this vehicle as what blocks him, and stands. Then they hold each other up,
    // whichever way he looks.
    const bool isMutual = VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, other) &&
                          other.ForwardBlockerId == _own.GetVehicleId() &&
                          std::abs(other.Speed) < _settings.PlayerStalledSpeed;
    // On the wrong half of the road a vehicle that goes the same way is no queue to wait in, but
    // an obstacle.
    const bool goesAlong = agreement > 0.3f && !isMutual, isOpposing = goesAlong && _route.InOpposingHalf();
    blocker.isQueuing = goesAlong && !isOpposing;
    blocker.isFacing = isMutual || agreement < -0.2f;
    blocker.isPlayerStandoff = blocker.isFacing && lead.Class == ObstacleClass::Player &&
                               _bb.Situation.BlockerSpeed < _settings.PlayerStalledSpeed;
    blocker.isBlockedAhead = isOpposing || isNear || _bb.Place.StaticBlocking;
    return blocker;
}

// RecoveryWatchdog and its helpers rely on order: progress first, then WantsMove, which
// TickHopelessTime reads, and only then the reverse.
NodeStatus Recovery::RecoveryWatchdog() {
    RecoveryState& recovery = _bb.Recovery;
    const BlockerClass blocker = ClassifyBlocker();
    // While it is frozen it can't move, so that time mustn't count as being stuck. Both clocks
    // start again from here.
    if (_own.HasController() && _own.GetController()->IsFrozen()) {
        NoteProgress();
        recovery.HopelessAnchor = _own.GetPosition();
        recovery.HopelessAnchorSet = true;
        recovery.HopelessTime = 0;
        return NodeStatus::Success;
    }
    // Waiting at a control is as good as progress. A standoff with the player isn't, or else it
    // would wait for ever.
    const bool standsForControl = recovery.StopIsControl && !blocker.isPlayerStandoff;
    if (standsForControl || Distance(_own.GetPosition(), recovery.LastProgressPos) > _settings.ProgressDistance) {
        NoteProgress();
    } else {
        recovery.NoProgressTime += _bb.TickDelta;
    }
    // It has somewhere to go and means to drive. Behind a queue it doesn't, so the time there
    // doesn't make it hopeless.
    recovery.WantsMove = _route.GetWaypoints().size() >= 2 && _bb.Wishes.BaseCruiseSpeed > 0.1f && !blocker.isQueuing &&
                         (!recovery.StopIsControl || (blocker.isPlayerStandoff && !_bb.Agenda.HoldActive));
    TickHopelessTime(blocker);
    if (recovery.Reversing) {
        TickReverse(blocker);
        return NodeStatus::Success;
    }
    // Stays back for a moment after a reverse. Otherwise it would roll up to the same obstacle at
    // once, before the other could use the room.
    if (Time::GetNow() < recovery.YieldHoldUntil) {
        _own.NoteControlStop();
        _bb.Wishes.DesiredSpeed = 0;
        _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::Recovery, 0, "has backed up"));
    }
    if (_heldUp.AtRestBehindStoppedLead() && _heldUp.PinnedBehindStoppedLead() &&
        GetLead().Class == ObstacleClass::Player) {
        AskForRoomBehind(); // he may stand there for long
    }
    // AnswerRequestForRoom comes first since it may start a reverse, whose stage mustn't be
    // cleared here.
    if (!AnswerRequestForRoom() && !_heldUp.RecoveryWantedNow()) {
        recovery.Cause = StuckCause::None;
        recovery.Stage = RecoveryStage::None;
    }
    return NodeStatus::Success;
}

// A light beyond somebody who just stands there isn't what it waits for.
bool Recovery::IsHeldByControl() const {
    const DrivingIntent* stop = _bb.Arbiter.FindStop(IntentPriority::TrafficControl);
    if (!stop) {
        return false;
    }
    const PerceptionHit& lead = GetLead();
    const float way = Distance(_own.GetPosition(), stop->StopPosition) - stop->StopGap;
    return !lead.Has || !_bb.Situation.LeadIsStationary || lead.Distance + _bb.Vehicle.BumperAhead >= way;
}

void Recovery::NoteProgress() {
    _bb.Recovery.LastProgressPos = _own.GetPosition();
    _bb.Recovery.NoProgressTime = 0;
}

// Of two vehicles that face each other, the one with the greater id keeps hoping longer.
void Recovery::TickHopelessTime(const BlockerClass& blocker) {
    RecoveryState& recovery = _bb.Recovery;
    const PerceptionHit& lead = GetLead();
    // The anchor stays until it gets really away from there. Creeping to and fro on the spot
    // doesn't start the clock anew.
    if (!recovery.HopelessAnchorSet ||
        Distance(_own.GetPosition(), recovery.HopelessAnchor) > _settings.HopelessRadius) {
        recovery.HopelessAnchor = _own.GetPosition();
        recovery.HopelessAnchorSet = true;
        recovery.HopelessTime = 0;
        return;
    }
    if (!_tightPass.IsOver()) {
        return; // it has a plan, or waits for its turn
    }
    if (IsShutOffByPlayer()) {
        // Runs faster, so that the full time is reached after longestBehindPlayer: if
        // HopelessDespawnTime were 60, each second would count as 4.
        recovery.HopelessTime += _bb.TickDelta * _settings.HopelessDespawnTime / longestBehindPlayer;
        return;
    }
    // One who is passing somebody will be gone soon, and the player is dealt with above.
    const bool facesOther =
        blocker.isFacing && lead.Class != ObstacleClass::Player && !Leads::IsFreePassing(lead.OtherVehicleId);
    if (recovery.WantsMove && (facesOther || !lead.Has || !IsVehicleLike(lead.Class))) {
        // Of 7 and 12, after 30 seconds 7 has counted 30 and 12 only 15. So they don't both give
        // up at the same moment.
        const bool isPatient =
            facesOther && lead.OtherVehicleId != VehicleId::None && _own.GetVehicleId() > lead.OtherVehicleId;
        recovery.HopelessTime += _bb.TickDelta * (isPatient ? 0.5f : 1.0f);
    }
}

// The player's bus stands across the road, and nothing leads past that.
bool Recovery::IsShutOffByPlayer() const {
    const PerceptionHit& lead = GetLead();
    // Only at rest: while it still rolls it may yet find a way.
    return _bb.Vehicle.Speed < 0.5f && lead.Class == ObstacleClass::Player && _tightPass.IsShutBy(lead.Body);
}

void Recovery::TickReverse(const BlockerClass& blocker) {
    RecoveryState& recovery = _bb.Recovery;
    // A control ends the reverse at once and without a hold afterwards, as the stop itself keeps
    // it there.
    if (IsHeldByControl() && !blocker.isPlayerStandoff) {
        recovery.Reversing = recovery.ReverseRequested = false;
        recovery.Stage = RecoveryStage::None;
        return;
    }
    // Backwards it looks straight ahead, where a lead that stands askew may be out of sight.
    const bool needsMore = _isMakingRoom ? Distance(_own.GetPosition(), _backedUpFrom) < _roomToMake
                                         : blocker.isBlockedAhead || recovery.Cause == StuckCause::OffRoute ||
                                               recovery.Cause == StuckCause::ClearButStuck ||
                                               recovery.Cause == StuckCause::StaticObstacle || // to steer round it
                                               _heldUp.PinnedBehindStoppedLead();
    // Each of the three can end it: the time is up, somebody is behind it, or it has enough room.
    // The request is made anew every tick.
    if (Time::GetNow() < recovery.ReverseUntil && _own.RearIsClear() && needsMore) {
        RequestReverse();
        return;
    }
    recovery.Reversing = recovery.ReverseRequested = false;
    // Gives it the whole JamResolveTime again to try its new position before the ladder starts
    // over.
    recovery.NoProgressTime = 0;
    recovery.Stage = RecoveryStage::None;
    recovery.YieldHoldUntil = Time::GetNow() + _settings.ReverseYieldHold;
}

// Backs up for somebody ahead, or passes his request on to the next one. True when it did either.
bool Recovery::AnswerRequestForRoom() {
    const double now = Time::GetNow();
    RecoveryState& recovery = _bb.Recovery;
    // Only looks whether there is a request. It is taken off the registry further down, once it is
    // clear who can deal with it.
    if (!DeadlockRegistry::HasHelpRequest(_own.GetVehicleId(), now)) {
        return false;
    }
    HelpRequest request;
    const AgendaState& agenda = _bb.Agenda;
    // Backs up itself only when nothing else has a claim on it: no control, no agenda, no
    // manoeuvre, nearly at rest and nobody behind.
    if (!recovery.StopIsControl && !agenda.HoldActive && !agenda.ReverseActive && _bb.Vehicle.Speed < 1 &&
        !_bb.Maneuver.IsBusy && _own.RearIsClear()) {
        if (!DeadlockRegistry::TryConsumeHelpRequest(_own.GetVehicleId(), now, request)) {
            return false;
        }
        StartReverse(recovery, 1);
        return true;
    }
    const PerceptionHit& rear = _bb.Perception.Snapshot.Rear;
    // The order matters: with nobody to hand it to, the request stays for a later tick. Once
    // taken, one with a single hop left is dropped.
    if (rear.OtherVehicleId == VehicleId::None || rear.Class == ObstacleClass::Player ||
        !DeadlockRegistry::TryConsumeHelpRequest(_own.GetVehicleId(), now, request) || request.Hops < 2) {
        return false;
    }
    // Each vehicle takes one hop off, so a request doesn't travel down a queue without end: 3
    // becomes 2, 2 becomes 1, and 1 isn't passed on. This vehicle now appears as the one who asks.
    DeadlockRegistry::PostNeedRoom(rear.OtherVehicleId, _own.GetVehicleId(),
                                   static_cast<std::uint8_t>(request.Hops - 1), now);
    return true;
}

bool Recovery::RecoveryBusy() const {
    const RecoveryState& recovery = _bb.Recovery;
    return recovery.Reversing ||
           (recovery.Stage == RecoveryStage::RefreshTarget && Time::GetNow() < recovery.RefreshUntil);
}

// One step per tick; true means that recovery has the say. A reverse that is under way is left to
// TickReverse.
bool Recovery::TickRecoveryLadder() {
    RecoveryState& recovery = _bb.Recovery;
    if (recovery.Reversing) {
        return true;
    }
    if (!_heldUp.RecoveryWantedNow()) {
        recovery.Cause = StuckCause::None;
        recovery.Stage = RecoveryStage::None;
        return false;
    }
    const BlockerClass blocker = ClassifyBlocker();
    recovery.Cause = blocker.isBlockedAhead    ? StuckCause::ForwardBlocked
                     : _route.TargetIsBehind() ? StuckCause::OffRoute
                                               : StuckCause::ClearButStuck;
    // Only from the start of the ladder. The stage then stays at RefreshTarget, so that after the
    // hold it goes on to the harder means below and doesn't choose targets for ever.
    if (recovery.Stage == RecoveryStage::None && ChooseOtherTarget()) {
        return true;
    }
    if (recovery.Stage == RecoveryStage::RefreshTarget && Time::GetNow() < recovery.RefreshUntil) {
        return true;
    }
    if (blocker.isFacing) {
        recovery.Cause = StuckCause::Deadlock;
        ResolveDeadlock();
    } else if (!blocker.isBlockedAhead && !IsHeldByUnseen()) {
        // Nothing ahead and not stuck for long: back to the start, where the next tick may choose
        // a target again.
        recovery.Stage = RecoveryStage::None;
    } else if (!_own.RearIsClear()) {
        AskForRoomBehind();
        recovery.Stage = RecoveryStage::None;
    } else {
        const PerceptionHit& lead = GetLead();
        if ((lead.Has && !IsVehicleLike(lead.Class)) || _bb.Place.StaticBlocking) {
            // TickReverse goes on with this cause until the time is up, though the obstacle may no
            // longer be near.
            recovery.Cause = StuckCause::StaticObstacle;
        }
        StartReverse(recovery, _route.InOpposingHalf() ? opposingScale : 1.0f);
    }
    return true;
}

// Another target didn't help, and it sees nothing ahead: a bumper hangs on something.
bool Recovery::IsHeldByUnseen() const {
    // Enough time for the first wait and two holds of a new target. With 6 and 2 seconds that
    // would be 10.
    return _bb.Recovery.NoProgressTime >= _settings.JamResolveTime + 2 * _settings.RefreshHold;
}

// True when that is all for now.
bool Recovery::ChooseOtherTarget() {
    RecoveryState& recovery = _bb.Recovery;
    recovery.Stage = RecoveryStage::RefreshTarget;
    if (_planner.RefreshRouteTarget()) {
        recovery.RefreshUntil = Time::GetNow() + _settings.RefreshHold;
        return true;
    }
    // No hold without a new target, so when it can't back up either the ladder goes on in the same
    // tick. The cause keeps TickReverse going though nothing blocks the way.
    recovery.RefreshUntil = 0;
    recovery.Cause = StuckCause::OffRoute;
    if (_own.RearIsClear()) {
        StartReverse(recovery, 1);
        return true;
    }
    return false;
}

// Both vehicles run this, each for itself, and the contest in the registry settles which one backs
// up.
void Recovery::ResolveDeadlock() {
    RecoveryState& recovery = _bb.Recovery;
    const PerceptionHit& lead = GetLead();
    const double now = Time::GetNow();
    // The player takes part in no contest, so this one gives way, but not while he still moves.
    if (lead.Class == ObstacleClass::Player) {
        if (!_own.RearIsClear()) {
            AskForRoomBehind();
        } else if (_bb.Situation.BlockerSpeed < _settings.PlayerStalledSpeed) {
            StartReverse(recovery, deadlockScale);
        }
        return;
    }
    const VehicleId own = _own.GetVehicleId(), other = lead.OtherVehicleId;
    VehicleIntent ownIntent, otherIntent;
    const bool isOwnKnown = VehicleIntentBoard::TryGetIntent(own, ownIntent);
    const bool isOtherKnown = VehicleIntentBoard::TryGetIntent(other, otherIntent);
    DeadlockContest& contest = DeadlockRegistry::Touch(own, other, now);
    if (contest.State == ContestState::Forming && now - contest.FormedAt >= formingTime) {
        // When one of the two isn't on the board the lower id yields. Both sides would come to
        // that same answer.
        contest.YielderId = isOwnKnown && isOtherKnown
                                ? DeadlockNegotiator::ResolveYielderId(own, ownIntent, other, otherIntent)
                                : std::min(own, other);
        contest.State = ContestState::Resolved;
        contest.ResolvedAt = now;
    }
    const bool isOtherReversing = isOtherKnown && otherIntent.Reversing;
    bool isYielder = contest.State == ContestState::Resolved && contest.YielderId == own;
    // The other one should have backed up but hasn't within the grace time, so this one does it.
    // RoleSwapped allows that once per contest, else the duty would go to and fro.
    if (!isYielder && contest.State == ContestState::Resolved && !contest.RoleSwapped && _own.RearIsClear() &&
        !isOtherReversing && now - contest.ResolvedAt >= _settings.DeadlockYieldGrace) {
        contest.YielderId = own;
        contest.RoleSwapped = isYielder = true;
    }
    // Stuck for so long that it backs up whatever the contest says, unless the other one is
    // already doing so.
    const bool isEscalated =
        !isOtherReversing && recovery.NoProgressTime >= _settings.JamResolveTime + _settings.DeadlockYieldGrace;
    if (DeadlockNegotiator::ShouldYield(isYielder, _own.RearIsClear(), isEscalated)) {
        StartReverse(recovery, deadlockScale);
        return;
    }
    // It has to yield but can't, so whoever is behind it must move first.
    if (isYielder) {
        AskForRoomBehind();
    }
}

// Whoever stands too close behind it to let it back up.
void Recovery::AskForRoomBehind() const {
    const PerceptionHit& rear = _bb.Perception.Snapshot.Rear;
    // Asks nobody when the way back is free, when the one behind is unknown, or when it is the
    // player, who doesn't answer requests.
    if (!_own.RearIsClear() && rear.OtherVehicleId != VehicleId::None && rear.Class != ObstacleClass::Player) {
        DeadlockRegistry::PostNeedRoom(rear.OtherVehicleId, _own.GetVehicleId(), NeedRoomHops, Time::GetNow());
    }
}

void Recovery::AbandonRecoveryLadder() {
    // A reverse has to end through TickReverse, which also clears the request and sets the hold.
    if (!_bb.Recovery.Reversing) {
        _bb.Recovery.Cause = StuckCause::None;
        _bb.Recovery.Stage = RecoveryStage::None;
    }
}

void Recovery::StartReverse(RecoveryState& recovery, float durationScale) {
    recovery.Stage = RecoveryStage::Reverse;
    recovery.Reversing = true;
    // An earlier MakeRoom mustn't decide when this one ends.
    _isMakingRoom = false;
    recovery.ReverseUntil = Time::GetNow() + _settings.JamReverseTime * durationScale;
    if (_own.HasController()) {
        _own.GetController()->SetBlinker(BlinkerState::Hazard);
    }
    RequestReverse();
}

void Recovery::RequestReverse() {
    _bb.Recovery.ReverseRequested = true;
    // Only raises the wish: 9 km/h are 2.5 m/s, and a faster one stays.
    _bb.Wishes.DesiredSpeed = std::max(_bb.Wishes.DesiredSpeed, _settings.JamReverseSpeedKMH / 3.6f);
}

bool Recovery::BackUpPermittedHere() const {
    if (_bb.Agenda.HoldActive || _bb.Recovery.Reversing) {
        return false;
    }
    // Backing up from contact needs no leave to change lanes. Otherwise it makes sense only where
    // a pass could follow.
    return _heldUp.ContactBackupDue() || (_laneChange.MayLeaveRoute() && !_laneChange.PassAbandoned() &&
                                          _laneChange.LaneChangeAllowedHere() && Time::GetNow() >= _bb.Pass.RetryAfter);
}

// Backing up for a pass is worth it only when some side is open afterwards. A wedge that it gave
// up on counts as reason enough.
bool Recovery::PassViableAfterBackup() {
    return _heldUp.WedgeGivenUp() || _laneChange.PickPassSide() != LaneSide::Unknown ||
           (_settings.AllowFreeOvertake && !_leads.LeadBlocksPassing() &&
            _freePass.PickFreePassSide() != LaneSide::Unknown);
}

// As far as it takes to steer round the lead. When that wasn't enough it may try again after a while.
void Recovery::BeginBackUpBurst() {
    if (_heldUp.WedgeGivenUp()) {
        // Otherwise the same wedge would ask for the next burst right away.
        _bb.Held.WedgedTime = 0;
    }
    const PerceptionHit& lead = GetLead();
    const float needed = _own.ForwardRoomToClear(_passes.LateralGapTo(lead.Body, lead.Point), _leads.LeadHalfWidth());
    // If steering round him needs 6 metres, the creep gap is 1 and he is 3 away, it backs up 4 and
    // the spare 2. With enough room already, only the spare remains.
    MakeRoom(std::max(needed + _settings.PassCreepGap - lead.Distance, 0.0f) + spareForPullOut);
}

void Recovery::StandFartherBack() {
    constexpr float worthIt = 2.0f; // metres
    const PerceptionHit& lead = GetLead();
    // FindGapBehind counts from the vehicle's middle and the distance from its nose, hence
    // BumperAhead.
    const float missing = _passes.FindGapBehind(lead) - _bb.Vehicle.BumperAhead - lead.Distance;
    if (!_own.RearIsClear()) {
        AskForRoomBehind();
    } else if (lead.Has && missing > worthIt) {
        MakeRoom(missing);
    }
}

void Recovery::MakeRoom(float metres) {
    _backedUpFrom = _own.GetPosition();
    _roomToMake = metres;
    // StartReverse clears `_isMakingRoom`, so the flag has to be set after it. The distance ends
    // this reverse, but the time limit and somebody behind it still can, too.
    StartReverse(_bb.Recovery, PinnedReverseScale);
    _isMakingRoom = true;
}

} // namespace ai_vehicles
