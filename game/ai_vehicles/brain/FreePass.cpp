/*
 * Carries out a pass beside the lane when there is no lane to change into, and a squeeze past a
 * lead that has blocked the way for long. BeginFreePassAttempt picks a side and an offset,
 * indicates and claims a ticket; TickFreePassAttempt waits until the indicating is over, checks
 * the road afresh and then commits or gives up. While Overtaking is set, ManageFreeOvertake
 * follows the lead, aborts when time or oncoming traffic demands it, and ends the pass once the
 * home lane can be entered. The state lives in the shared blackboard under _bb.FreePass, and
 * _corridorFitMin carries the width found by the latest corridor scan into the offset. TickWedge
 * separately measures how long the vehicle has been stuck behind one lead.
 */
#include "game/ai_vehicles/brain/FreePass.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/DeadlockRegistry.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/HeldUp.h"
#include "game/ai_vehicles/brain/LaneChange.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/NarrowRoads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ai_vehicles {

using engine::Time;

void FreePass::Reset() {
    _squeezePending = _stuckEscape = false;
    _freePassLeadPoint = {};
    _passHardDeadline = 0;
    _wedgedLeadId = ColliderId::None;
    // A squeeze or a narrow corridor may have left a smaller offset here.
    _bb.FreePass.Offset = _settings.OvertakeLaneOffset;
}

bool FreePass::DestinationAllowsFreePass() const {
    if (!_route.HasDestination()) {
        return true;
    }
    // With a destination, a pass may begin only while both the end of the route and an active hold
    // position are at least FreePassStopClearance away.
    const AgendaState& agenda = _bb.Agenda;
    if (!_settings.AllowFreePassWithDestination || agenda.ReverseActive || _route.GetWaypoints().empty() ||
        (agenda.HoldActive && Distance(_own.GetPosition(), agenda.HoldPos) < _settings.FreePassStopClearance)) {
        return false;
    }
    return Distance(_own.GetPosition(), _route.GetEnd()) >= _settings.FreePassStopClearance;
}

bool FreePass::FreePassReady() const {
    return DestinationAllowsFreePass() && !_bb.FreePass.Overtaking && !_bb.Closure.SlowActive &&
           !_route.OnClosureLeg() && !_passes.PassingStandingLead() &&
           Time::GetNow() - _bb.Maneuver.LastLaneChangeTime >= _settings.LaneChangeCooldown &&
           _route.GetWaypoints().size() >= 2 && _route.GetQuery();
}

bool FreePass::MayPassNow() const {
    const double now = Time::GetNow();
    return now >= _bb.Pass.RetryAfter && now >= _bb.Recovery.YieldHoldUntil && !_bb.Control.PassBlocked &&
           !OvertakeTicket::IsPassing(GetLead().OtherVehicleId) && !_leads.LeadBlocksPassing();
}

bool FreePass::FreePassDesired() {
    const PerceptionHit& lead = GetLead();
    // A lead that is the collider noted as off the path needs no passing.
    const bool isBesidePath = lead.Has && lead.ColliderId == _bb.Place.OffPathColliderId;
    if (_bb.FreePass.Overtaking || isBesidePath || _narrowRoads.MayBorrowOncomingLane() ||
        _narrowRoads.WaitsInNarrowQueue()) {
        return false;
    }
    // The gap has an upper and a lower bound: too far away a pass is premature, too close there is
    // no room to pull out. SqueezeWanted is joined by "or" and so depends neither on this band nor
    // on AllowFreeOvertake.
    const bool isNear = lead.Distance < _laneChange.PassTriggerDistance() && lead.Distance >= FreePassStartGap();
    return (_settings.AllowFreeOvertake && lead.Has && _laneChange.LeadWorthPassing(lead) && isNear && MayPassNow()) ||
           SqueezeWanted();
}

float FreePass::FreePassStartGap() const {
    const PerceptionHit& lead = GetLead();
    // The first test rules out a missing heading. For unit vectors -0.2 means more than about 102
    // degrees apart, so somebody standing crosswise doesn't yet count as facing. Before one who
    // faces it, the vehicle keeps the full gap even at rest.
    const bool isFacing = lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, _own.GetBodyForward()) < -0.2f;
    const bool isAtRest = _bb.Vehicle.Speed < 0.5f && _leads.LeadStands() && !isFacing;
    return isAtRest ? std::min(_settings.PullOutMinGap, _settings.PullOutMinGapAtRest) : _settings.PullOutMinGap;
}

bool FreePass::SqueezeWanted() const {
    const PerceptionHit& lead = GetLead();
    // A player without a body is treated as a person on foot, one with a body as an obstacle that
    // may be squeezed past.
    const bool isPerson =
        lead.Class == ObstacleClass::Pedestrian || (lead.Class == ObstacleClass::Player && !lead.Body);
    return lead.Has && _bb.Held.StillBlockedTime >= _settings.SqueezeWaitTime && !isPerson && MayPassNow();
}

// Away from the lead, when that stands to one side.
LaneSide FreePass::PickFreePassSide() {
    LaneSide first = _settings.OvertakeSide;
    const PerceptionHit& lead = GetLead();
    if (lead.Has && _own.HasController()) {
        VehicleIntent intent;
        const bool isKnown = VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent);
        // Positive is to the right. If the bias is 0.5 m, a lead 0.8 m to the right makes the left
        // side come first, while one 0.3 m to the right leaves the configured side first.
        const float beside = Dot((isKnown ? intent.Position : lead.Point) - _own.GetPosition(), _own.GetBodyRight());
        if (std::abs(beside) > _settings.PassSideBiasLateral) {
            first = beside > 0 ? LaneSide::Left : LaneSide::Right;
        }
    }
    // The second side is scanned only if the first one fails, so _corridorFitMin belongs to the
    // side that is returned.
    for (const LaneSide side : {first, Opposite(first)}) {
        if (FreePassSideUsable(side)) {
            return side;
        }
    }
    return LaneSide::Unknown;
}

bool FreePass::PickSqueeze(LaneSide& side, float& shift) const {
    if (!_own.HasSensor() || !_own.HasController()) {
        return false;
    }
    const float beside = Dot(GetLead().Point - _own.GetSensor()->GetFrontOrigin(), _own.GetBodyRight());
    const LaneSide away = beside > 0 ? LaneSide::Left : LaneSide::Right;
    for (const LaneSide each : {away, Opposite(away)}) {
        // The small extra keeps rounding from losing the last step when the room is an exact
        // multiple of it. With steps of 0.25 m and 0.6 m of room, 0.25 and 0.5 are tried, and the
        // smallest clear shift wins.
        const float room = _room.SideRoom(each) - _bb.FreePass.SqueezeMargin + 0.001f;
        for (float offset = SqueezeStep; offset <= room; offset += SqueezeStep) {
            if (_room.SqueezeClear(each, offset)) {
                side = each;
                shift = offset;
                return true;
            }
        }
    }
    return false;
}

bool FreePass::BeginFreePassAttempt() {
    const double now = Time::GetNow();
    if (!_laneChange.LaneChangeAllowedHere()) {
        return false;
    }
    if (_own.HasController() && DeadlockRegistry::AnyContestNear(_own.GetPosition() + _own.GetBodyForward() * 15, 20,
                                                                 _own.GetVehicleId(), now)) {
        // Nothing has been indicated or claimed yet, so this refusal and the one below have
        // nothing to take back.
        _passes.NoteLaneChange();
        return false;
    }
    // Out of a jam a side is looked for even where free overtaking is switched off. Otherwise the
    // side stays Unknown then, and only a squeeze can still fill it in.
    LaneSide side = _settings.AllowFreeOvertake || _stuckEscape ? PickFreePassSide() : LaneSide::Unknown;
    float shift = 0;
    // After a long wait it makes do with less room.
    constexpr float patience = 12.0f; // seconds
    // With a margin of 0.4 m, 0.2 m is enough after twelve seconds. It is stored because
    // CanSqueezeNow must measure with the same margin once the indicating is over.
    _bb.FreePass.SqueezeMargin =
        _bb.Held.StillBlockedTime < patience ? _settings.SqueezeMargin : 0.5f * _settings.SqueezeMargin;
    // With a lane beside it a squeeze makes sense only if the lead reaches into a neighbouring
    // lane as well.
    const bool leavesRoom =
        !_room.HasLaneBeside() || _leads.LeadStandsInLane(LaneSide::Left) || _leads.LeadStandsInLane(LaneSide::Right);
    // PickSqueeze must come last, since it writes side and shift. It also relies on SqueezeWanted
    // having made sure that there is a lead.
    _squeezePending =
        side == LaneSide::Unknown && !_stuckEscape && leavesRoom && SqueezeWanted() && PickSqueeze(side, shift);
    if (side == LaneSide::Unknown) {
        _passes.RefusalCooldown();
        _passes.StampPassFailure(_settings.PassRefusalRetry);
        return false;
    }
    _laneChange.IndicateLaneChange(side);
    // Where the scan found no measured width, _corridorFitMin is still the largest float and the
    // wanted offset stands. With 3 m wanted and 2.4 m at the narrowest place it becomes 2.4 m.
    _bb.FreePass.Offset = _squeezePending ? shift : std::min(_room.PassOffsetFor(side), _corridorFitMin);
    _passes.LatchTrigger(_laneChange.PassTriggerDistance());
    _bb.FreePass.Pending = true;
    // The claim outlasts the indicating by half a second, so it still holds when
    // TickFreePassAttempt decides.
    OvertakeTicket::Claim(_own.GetVehicleId(), _settings.LaneChangeIndicateTime + 0.5f);
    return true;
}

bool FreePass::TickFreePassAttempt() {
    ManeuverState& maneuver = _bb.Maneuver;
    const double now = Time::GetNow();
    // Nothing pending counts as settled, so true says only that there is nothing left to wait for,
    // not that a pass has begun.
    if (maneuver.PendingSide == LaneSide::Unknown || !_bb.FreePass.Pending) {
        return true;
    }
    if (!DestinationAllowsFreePass() || _route.GetWaypoints().size() < 2 || !_route.GetQuery()) {
        CancelFreePassAttempt();
        _passes.NoteLaneChange();
        return true;
    }
    if (now < maneuver.IndicateUntil) {
        return false;
    }
    // The pending flags are taken and cleared before the decision, so neither outcome leaves half
    // an attempt behind.
    const LaneSide side = std::exchange(maneuver.PendingSide, LaneSide::Unknown);
    const bool isSqueeze = std::exchange(_squeezePending, false), isEscape = std::exchange(_stuckEscape, false);
    _bb.FreePass.Pending = false;
    _passes.NoteLaneChange();
    if (isSqueeze && !isEscape ? CanSqueezeNow(side) : CanFreePassNow(side, isEscape)) {
        CommitFreePass(side, isSqueeze);
    } else {
        // Only a refusal gives the ticket back here; a committed pass goes on without releasing
        // it.
        OvertakeTicket::Release(_own.GetVehicleId());
        _passes.StampPassFailure(_settings.LaneChangeCooldown);
    }
    return true;
}

void FreePass::CancelFreePassAttempt() {
    _stuckEscape = false;
    _squeezePending = false;
    _bb.FreePass.Offset = _settings.OvertakeLaneOffset;
    // PendingSide is shared with other changes of lane, so it is cleared, and the ticket released,
    // only if the pending one is a free pass.
    if (std::exchange(_bb.FreePass.Pending, false)) {
        _bb.Maneuver.PendingSide = LaneSide::Unknown;
        OvertakeTicket::Release(_own.GetVehicleId());
    }
}

bool FreePass::CanSqueezeNow(LaneSide side) const {
    // Others may have moved while it was indicating, so all is measured again for the shift
    // already chosen. The centimetre of tolerance covers the millimetre that PickSqueeze added,
    // and rounding.
    return _laneChange.LaneChangeAllowedHere() &&
           _room.SideRoom(side) - _bb.FreePass.SqueezeMargin >= _bb.FreePass.Offset - 0.01f &&
           _room.SqueezeClear(side, _bb.FreePass.Offset) && _room.RearApproachSafe(side, _bb.FreePass.Offset, false) &&
           SqueezeWanted() && _room.OncomingClear(side, _bb.FreePass.Offset);
}

bool FreePass::CanFreePassNow(LaneSide side, bool isEscape) {
    const PerceptionHit& lead = GetLead();
    // The larger of the present and the latched trigger distance counts, so a trigger that shrinks
    // during the indicating doesn't call off the attempt.
    const bool isWorth = lead.Has && _laneChange.LeadWorthPassing(lead) &&
                         lead.Distance < std::max(_laneChange.PassTriggerDistance(), _bb.Pass.TriggerLatched);
    // An escape skips the question of whether the lead is worth passing, PassBlocked and the
    // setting, but needs a lead close by and a strip proven empty.
    const bool isWanted = isEscape
                              ? lead.Has && lead.Distance < _settings.JamBlockAheadDistance && SidestepStripProven(side)
                              : isWorth && !_bb.Control.PassBlocked && _settings.AllowFreeOvertake;
    if (!isWanted || !_laneChange.LaneChangeAllowedHere() || _room.SideBlocked(side) ||
        !_room.RearApproachSafe(side, _bb.FreePass.Offset, true) || !_room.OncomingClear(side, _bb.FreePass.Offset) ||
        _room.LaneConnectionAhead(side) || !FreePassCorridorOk(side)) {
        return false;
    }
    // FreePassCorridorOk has just renewed _corridorFitMin. The offset can only shrink here: 3 m
    // planned and 2.7 m found gives 2.7 m.
    _bb.FreePass.Offset = std::min(_bb.FreePass.Offset, _corridorFitMin);
    return true;
}

void FreePass::CommitFreePass(LaneSide side, bool isSqueeze) {
    const PerceptionHit& lead = GetLead();
    _bb.FreePass.Overtaking = true;
    _passes.SetOvertaking(true);
    _bb.FreePass.Squeezing = isSqueeze;
    _bb.FreePass.Side = side;
    _bb.FreePass.Aborted = false;
    // The lead is copied because perception may lose it or report somebody else while the vehicle
    // is beside it.
    _bb.FreePass.LeadId = lead.OtherVehicleId;
    _bb.FreePass.LeadCollider = lead.ColliderId;
    _freePassLeadPoint = lead.Point;
    _bb.FreePass.LeadBody = lead.Body;
    _freePassLeadBodyStart = lead.Body ? lead.Body->GetObject().GetPosition() : Vector3{};
    _bb.FreePass.LeadStationary = _leads.LeadStands();
    _bb.FreePass.LeadHalfLen = _leads.RearToCentre(lead);
    _bb.FreePass.LeadHalfWidth = _leads.HalfWidthToPass(lead);
    _bb.FreePass.FromRest = _bb.Vehicle.Speed < 3;
    _laneChange.BeginPassTimes(_bb.FreePass.LeadHalfWidth);
    // ExtendDeadline can put off the ordinary deadline as long as there is progress; this one
    // stays fixed. An abort time of 8 s gives 24 s.
    _passHardDeadline = Time::GetNow() + 3 * _settings.PassAbortTime;
}

void FreePass::ManageFreeOvertake() {
    TrackFreePassLead();
    const double now = Time::GetNow();
    bool isAlongside;
    const bool isPassed = HasPassedFreely(isAlongside);
    // Past a standing lead any real movement is progress. Against a known body the vehicle must be
    // more than 0.5 m/s faster along the lane, so 8 against 7.6 is none. Without a body only its
    // own speed can be judged.
    const bool isProgressing =
        _bb.FreePass.LeadStationary ? _bb.Vehicle.Speed > 0.2f
        : _bb.FreePass.LeadBody
            ? _bb.Vehicle.Speed - Dot(OwnVehicle::BodyVelocity(_bb.FreePass.LeadBody), _route.GetLaneForward()) > 0.5f
            : _bb.Vehicle.Speed > _settings.PassProgressSpeed;
    if (isProgressing && !_bb.FreePass.Aborted) {
        _passes.ExtendDeadline();
    }
    // Beside a standing lead it doesn't abort, since turning back would lead into it, unless the
    // hard deadline is over. For oncoming traffic only the sideways way still to go is checked: 3
    // m planned and 1 m reached leaves 2 m.
    if (!_bb.FreePass.Aborted && (!isAlongside || now > _passHardDeadline) &&
        (now > _bb.Pass.Deadline ||
         !_room.OncomingClear(_bb.FreePass.Side, std::max(_bb.FreePass.Offset - _bb.Place.EaseOffset, 0.0f)))) {
        _bb.FreePass.Aborted = true;
        _passes.RetryLater();
        _passes.StampPassFailure(_settings.PassRetryDelay);
    }
    // An abort doesn't end the pass by itself. The vehicle stays out until MayEndFreePass lets it
    // back in.
    if (MayEndFreePass(isPassed)) {
        EndFreePass();
    }
}

void FreePass::TrackFreePassLead() {
    const PerceptionHit& lead = GetLead();
    if (_bb.FreePass.LeadBody) {
        const float moved = Distance(_bb.FreePass.LeadBody->GetObject().GetPosition(), _freePassLeadBodyStart);
        // Because of the "and", a lead that has once moved never counts as standing again during
        // this pass. A body is measured from where it stood at the commit, a mere hit point from
        // where it was last seen.
        _bb.FreePass.LeadStationary &=
            !OwnVehicle::BodyMoving(_bb.FreePass.LeadBody) && moved <= _settings.LeadMovedDistance;
    } else if (lead.Has && _passes.IsFreePassLead(lead)) {
        _bb.FreePass.LeadStationary &= Distance(lead.Point, _freePassLeadPoint) <= _settings.LeadMovedDistance;
        _freePassLeadPoint = lead.Point;
    }
}

bool FreePass::HasPassedFreely(bool& isAlongside) const {
    isAlongside = false;
    if (_bb.FreePass.LeadBody && _own.HasSensor()) {
        const bool isPassed = !_leads.BodyNotYetPassed(_bb.FreePass.LeadBody, _bb.FreePass.LeadHalfLen);
        const Vector3 lead = _bb.FreePass.LeadBody->GetObject().GetPosition() - _own.GetSensor()->GetFrontOrigin();
        // The front has come level with the lead's rear: a centre 3 m ahead with a half length of
        // 4 m gives -1.
        isAlongside = _bb.FreePass.LeadStationary && !isPassed &&
                      Dot(lead, _route.GetLaneForward()) - _bb.FreePass.LeadHalfLen < 0;
        return isPassed;
    }
    const PerceptionHit& lead = GetLead();
    const float rear =
        (_own.HasSensor() ? Dot(_own.GetPosition() - _own.GetSensor()->GetRearOrigin(), _own.GetBodyForward()) : 2.0f) +
        _settings.PassPastClearance;
    const float ahead = Dot(Flat(_freePassLeadPoint - _own.GetPosition()), _own.GetBodyForward());
    // With rear at 5 m, a point 7 m ahead is not yet reached, one 4 m ahead is alongside, and one
    // 6 m behind is left to the last test.
    if (_bb.FreePass.LeadStationary && _own.HasController() && ahead > -rear) {
        isAlongside = ahead < rear;
        return false;
    }
    return !(lead.Has && _passes.IsFreePassLead(lead) && lead.Distance <= _settings.OvertakeClearDistance);
}

bool FreePass::MayEndFreePass(bool isPassed) const {
    const LaneSide home = Opposite(_bb.FreePass.Side);
    if (_bb.FreePass.Aborted) {
        // After an abort it may end as soon as it is hardly out of its lane, when the hard
        // deadline is over, or when the home side is free. The road ahead isn't asked about,
        // because the lead is still there.
        return _bb.Place.EaseOffset < _own.BodyHalfWidth() || Time::GetNow() > _passHardDeadline ||
               (!_room.SideBlocked(home) && _room.LaneClearBehind(home, 4, _bb.Place.EaseOffset, {}));
    }
    return isPassed && !_room.SideBlocked(home) &&
           _room.LaneClearBehind(home, -1, _bb.Place.EaseOffset,
                                 _bb.FreePass.LeadStationary ? _bb.FreePass.LeadBody : Ref<Body>()) &&
           HomeLaneAheadClear(home, _bb.Place.EaseOffset);
}

void FreePass::EndFreePass() {
    _bb.FreePass.Overtaking = _bb.FreePass.Squeezing = _bb.FreePass.Aborted = _bb.FreePass.LeadStationary = false;
    _bb.FreePass.Side = LaneSide::Unknown;
    _bb.FreePass.LeadId = VehicleId::None;
    _bb.FreePass.LeadCollider = ColliderId::None;
    // TrackFreePassLead and HasPassedFreely choose their way of measuring by this body, so it must
    // not outlive the pass.
    _bb.FreePass.LeadBody = {};
    _passes.SetOvertaking(false);
    _passes.NoteLaneChange();
}

// Free, or behind somebody whom it could follow.
bool FreePass::HomeLaneAheadClear(LaneSide home, float offset) const {
    if (!_own.HasController() || !_own.HasSensor()) {
        return true;
    }
    const Vector3 way = _route.GetLaneForward();
    const Vector3 from = _own.GetSensor()->GetFrontOrigin() + _room.GetWayAside(home, offset);
    const float least = _settings.StopGap + 4, range = std::max(least, _own.BrakeNoticeDistance(_settings.StopGap));
    engine::Hit hit;
    // A circle around the middle of the range covers all of it, so the sweep is spared when nobody
    // is near.
    if (!_own.NeighbourNear(from + way * (range / 2), range / 2) || !_own.SweepForVehicle(from, way, range, {}, hit)) {
        return true;
    }
    if (std::abs(_route.BesideRoute(hit.body->GetObject().GetPosition())) > _settings.OvertakeLaneOffset / 2) {
        return true; // in a bend it looks into another lane
    }
    const float closing =
        std::max(0.0f, _bb.Vehicle.Speed - Dot(OwnVehicle::BodyVelocity(hit.body), _own.GetBodyForward()));
    // Only the difference in speed has to be braked away: at 12 m/s behind somebody doing 9 it is
    // 3. A faster one ahead gives 0, not a negative value.
    return hit.distance > std::max(least, _own.BrakeGap(closing, ComfortableBrakes * _own.BrakingDeceleration()));
}

bool FreePass::LeadWedgedForPass() {
    if (_heldUp.ContactBackupDue()) {
        return true;
    }
    const PerceptionHit& lead = GetLead();
    if (!lead.Has || _passes.GraphPassCanStart() || _narrowRoads.WaitsInNarrowQueue() ||
        !_laneChange.LeadWorthPassing(lead) || _laneChange.GraphQueuedForControl() ||
        OvertakeTicket::IsPassing(lead.OtherVehicleId)) {
        return false;
    }
    // Here a free pass could still start, so the lead wedges it only if a lane connection ahead,
    // which makes CanFreePassNow refuse, lies on either side. Closer than the start gap, or with
    // free overtaking off, it is wedged anyway.
    if (_settings.AllowFreeOvertake && lead.Distance >= FreePassStartGap()) {
        return _room.LaneConnectionAhead(LaneSide::Left) || _room.LaneConnectionAhead(LaneSide::Right);
    }
    return true;
}

void FreePass::TickWedge() {
    const ColliderId lead = GetLead().Has ? GetLead().ColliderId : ColliderId::None;
    // The time belongs to one lead. Another collider, or none, starts it from zero, and so does
    // each tick on which the conditions below fail, so WedgedTime measures an unbroken wait.
    if (lead != _wedgedLeadId) {
        _wedgedLeadId = lead;
        _bb.Held.WedgedTime = 0;
    }
    const bool isWedged = _heldUp.AtRestBehindStoppedLead() && _own.RearIsClear() &&
                          !_narrowRoads.WaitsInNarrowQueue() &&
                          (_heldUp.PinnedBehindStoppedLead() || LeadWedgedForPass());
    _bb.Held.WedgedTime = isWedged ? _bb.Held.WedgedTime + _bb.TickDelta : 0;
}

} // namespace ai_vehicles
