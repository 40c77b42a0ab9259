// Past somebody without a lane to change into: the vehicle keeps its route and drives beside it for a while. Where even
// that doesn't fit, it squeezes through by the smallest shift that clears the obstacle.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/DeadlockRegistry.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Time;

namespace {

// Kept free beside the body when GetPassRoom works out the shift: 4 m of half width and a body 1 m
// to each side leave 2.7 m.
constexpr float roadMargin = 0.3f; // metres to the edge

} // namespace

// Without a destination nothing speaks against a pass. With one, the setting must allow it, the
// agenda must not be reversing, and both an active hold place and the end of the route must be at
// least FreePassStopClearance away, so that the vehicle isn't still out beside its lane where it
// has to stop.
bool VehicleContext::DestinationAllowsFreePass() const {
    if (!HasDestination()) {
        return true;
    }
    const AgendaState& agenda = _bb.Agenda;
    if (!AllowFreePassWithDestination || agenda.ReverseActive || GetRoute().empty() ||
        (agenda.HoldActive && Distance(GetPosition(), agenda.HoldPos) < FreePassStopClearance)) {
        return false;
    }
    // An empty route was refused above, so size minus one is a valid index. The distance is taken
    // between the two points, not along the route.
    return Distance(GetPosition(), WaypointPos(static_cast<int>(GetRoute().size()) - 1)) >= FreePassStopClearance;
}

// Gate before any attempt. LastLaneChangeTime is stamped by finished passes and also by attempts
// that were cancelled, refused after indicating or put off by a contest nearby, so
// LaneChangeCooldown spaces all of these.
bool VehicleContext::FreePassReady() const {
    return DestinationAllowsFreePass() && !_bb.FreePass.Overtaking && !_bb.Closure.SlowActive && !OnClosureLeg() &&
           !PassingStandingLead() && Time::GetNow() - _bb.Maneuver.LastLaneChangeTime >= LaneChangeCooldown &&
           GetRoute().size() >= 2 && _query;
}

// RetryAfter is set when ManageFreeOvertake aborts, which keeps the same pass from starting again
// straight away. A lead that is itself passing is left alone too.
bool VehicleContext::MayPassNow() const {
    const double now = Time::GetNow();
    return now >= _bb.Pass.RetryAfter && now >= _bb.Recovery.YieldHoldUntil && !_bb.Control.PassBlocked &&
           !OvertakeTicket::IsPassing(_bb.Perception.Snapshot.Forward.OtherVehicleId) && !LeadBlocksPassing();
}

// Two reasons lead here: a lead worth passing at the right distance, or a wait long enough for a
// squeeze. A lead beside the path or an oncoming lane that may be borrowed rules out both.
bool VehicleContext::FreePassDesired() {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool isBesidePath = lead.Has && lead.ColliderId == _bb.Place.OffPathColliderId;
    if (_bb.FreePass.Overtaking || isBesidePath || MayBorrowOncomingLane()) {
        return false;
    }
    // Nearer than the start gap there is no room to swing out, so from there only SqueezeWanted
    // can still say yes.
    const bool isNear = lead.Distance < PassTriggerDistance() && lead.Distance >= FreePassStartGap();
    return (AllowFreeOvertake && lead.Has && LeadWorthPassing(lead) && isNear && MayPassNow()) || SqueezeWanted();
}

// With both at rest a shorter gap will do, because the vehicle pulls out slowly. A lead that faces
// it keeps the full gap even when standing, since it may come closer.
float VehicleContext::FreePassStartGap() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    // A heading of length zero counts as unknown and so not as facing. The limit of -0.2 means
    // more than about 101 degrees away from its own direction.
    const bool isFacing = lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, GetBodyForward()) < -0.2f;
    const bool isAtRest = _bb.Vehicle.Speed < 0.5f && _bb.Situation.BlockerSpeed < 1 && !isFacing;
    // The minimum lets the setting for rest only shorten the gap, never lengthen it.
    return isAtRest ? std::min(PullOutMinGap, PullOutMinGapAtRest) : PullOutMinGap;
}

// Relies on StillBlockedTime, which starts anew when another obstacle takes the lead's place.
// People on foot are never squeezed past; a player with a body doesn't count as one.
bool VehicleContext::SqueezeWanted() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool isPerson =
        lead.Class == ObstacleClass::Pedestrian || (lead.Class == ObstacleClass::Player && !lead.Body);
    return lead.Has && _bb.Held.StillBlockedTime >= SqueezeWaitTime && !isPerson && MayPassNow();
}

// At least the usual lane offset, more if the lead is wide, but the room on the road has the last
// word: with 3 m usual, 3.6 m needed past the lead and 3.2 m of room it returns 3.2.
float VehicleContext::PassOffsetFor(LaneSide side) const {
    float left, right;
    if (!UseRoadWidth || !TryGetTravelHalfWidths(GetIndex(), left, right)) {
        return OvertakeLaneOffset;
    }
    return std::min(std::max(OvertakeLaneOffset, FindOffsetPastLead(side)), GetPassRoom(GetIndex(), side));
}

// How far its middle may go aside there.
float VehicleContext::GetPassRoom(int index, LaneSide side) const {
    float left, right;
    TryGetTravelHalfWidths(index, left, right);
    // Comes out negative where the body and its margin don't fit: 1.2 m of half width for a body
    // of 1 m to each side gives -0.1.
    return (side == LaneSide::Right ? right : left) - BodyHalfWidth() - roadMargin;
}

// Away from the lead, when that stands to one side.
LaneSide VehicleContext::PickFreePassSide() {
    LaneSide first = OvertakeSide;
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (lead.Has && _hasController) {
        VehicleIntent intent;
        // The published position is preferred, as the hit point is only a spot on the lead's
        // surface and may lie at one of its corners.
        const bool isKnown = VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent);
        const float beside = Dot((isKnown ? intent.Position : lead.Point) - GetPosition(), GetBodyRight());
        // A lead almost straight ahead gives no hint, so OvertakeSide stays the first choice.
        if (std::abs(beside) > PassSideBiasLateral) {
            first = beside > 0 ? LaneSide::Left : LaneSide::Right;
        }
    }
    // The other side is tried only if the first is unusable. Unknown tells BeginFreePassAttempt
    // that just a squeeze may be left.
    for (const LaneSide side : {first, Opposite(first)}) {
        if (FreePassSideUsable(side)) {
            return side;
        }
    }
    return LaneSide::Unknown;
}

// Tries growing shifts on the side away from the lead, then on the other. The first that clears
// wins, so a smaller shift on the second side is not looked for. The outputs are written only on
// success.
bool VehicleContext::PickSqueeze(LaneSide& side, float& shift) const {
    if (!_hasSensor || !_hasController) {
        return false;
    }
    const float beside = Dot(_bb.Perception.Snapshot.Forward.Point - _sensor->GetFrontOrigin(), GetBodyRight());
    const LaneSide away = beside > 0 ? LaneSide::Left : LaneSide::Right;
    for (const LaneSide each : {away, Opposite(away)}) {
        // The extra millimetre keeps rounding from dropping a step that fits exactly: 0.95 m of
        // room with a margin of 0.2 and steps of 0.25 still lets 0.75 be tried.
        const float room = SideRoom(each) - _bb.FreePass.SqueezeMargin + 0.001f;
        for (float offset = SqueezeStep; offset <= room; offset += SqueezeStep) {
            if (SqueezeClear(each, offset)) {
                side = each;
                shift = offset;
                return true;
            }
        }
    }
    return false;
}

// Sweeps a box as wide as the body plus the margin on both sides, from the shifted nose along the
// route until SqueezeLookPast beyond the lead. After that the road edge decides, or the level of
// the ground where no road width is known.
bool VehicleContext::SqueezeClear(LaneSide side, float shift) const {
    Vector3 line, way;
    const bool hasLine = RoutePointAhead(0, line, way);
    const Vector3 forward = hasLine ? way : GetBodyForward();
    const Vector3 nose = _sensor->GetFrontOrigin(), from = nose + RightOf(forward) * (shift * SignOf(side));
    const VehicleSensorProfile& profile = _sensor->GetProfile();
    const float length = _bb.Perception.Snapshot.Forward.Distance + SqueezeLookPast;
    engine::Hit hit;
    if (engine::Physics::BoxCast(from, {BodyHalfWidth() + _bb.FreePass.SqueezeMargin, profile.forwardHalfHeight, 0.1f},
                                 Quaternion::LookRotation(forward), forward, length, hit,
                                 {.layers = profile.GetObstacleQueryMask(), .ignored = _body}) &&
        !PartOf(hit.body, _body)) {
        return false;
    }
    float left, right;
    if (UseRoadWidth && hasLine && TryGetTravelHalfWidths(GetIndex(), left, right)) {
        // Measured from the route line and positive to the right, so that a vehicle already off
        // the line is judged by where it would really be. With 0.8 m to the right, a half width of
        // 1 and a margin of 0.2, a right half of 2.1 m is enough: 1.8 against 1.9.
        const float beside = Dot(from - line, RightOf(way));
        return BodyHalfWidth() + std::abs(beside) <= (beside >= 0 ? right : left) - _bb.FreePass.SqueezeMargin;
    }
    // Halfway and at the far end are both probed, since a kerb or ditch may begin between them.
    return GroundLevelWith(from + forward * (length / 2), nose) && GroundLevelWith(from + forward * length, nose);
}

// No kerb and no ditch between both.
bool VehicleContext::GroundLevelWith(Vector3 probe, Vector3 reference) {
    // The first ray starts 2 m above the probe and reaches 2 m below it, so it finds higher and
    // lower ground alike. A ray that hits nothing, or something with a body, counts as not level.
    engine::Hit there, here;
    return engine::Physics::Raycast({probe + Vector3::Up() * 2, Vector3::Down()}, 4, there) && !there.body &&
           engine::Physics::Raycast({reference + Vector3::Up() * 0.2f, Vector3::Down()}, 3, here) && !here.body &&
           std::abs(there.point.y - here.point.y) <= SqueezeKerbTolerance;
}

// Picks side and offset and starts to indicate; true means that an attempt is pending. Nothing is
// driven yet: TickFreePassAttempt checks again after indicating and only then commits.
bool VehicleContext::BeginFreePassAttempt() {
    const double now = Time::GetNow();
    if (!LaneChangeAllowedHere()) {
        return false;
    }
    if (_hasController &&
        DeadlockRegistry::AnyContestNear(GetPosition() + GetBodyForward() * 15, 20, GetVehicleId(), now)) {
        // Stamped although nothing was tried, so that FreePassReady holds further attempts off for
        // LaneChangeCooldown.
        _bb.Maneuver.LastLaneChangeTime = now;
        return false;
    }
    LaneSide side = AllowFreeOvertake || _stuckEscape ? PickFreePassSide() : LaneSide::Unknown;
    float shift = 0;
    // Who has waited for long gets past with less room.
    constexpr float patience = 12.0f; // seconds
    // Has to be set before PickSqueeze, which reads it, as CanSqueezeNow does later for the same
    // attempt. With a margin of 0.3 it becomes 0.15 after 12 seconds of standing.
    _bb.FreePass.SqueezeMargin = _bb.Held.StillBlockedTime < patience ? SqueezeMargin : 0.5f * SqueezeMargin;
    // A squeeze is for places with no lane beside, or with one in which a lead is standing.
    const bool leavesRoom = !HasLaneBeside() || LeadStandsInLane(LaneSide::Left) || LeadStandsInLane(LaneSide::Right);
    // PickSqueeze comes last because it fills in side and shift. If an earlier condition fails,
    // side stays Unknown and the attempt is refused below.
    _squeezePending =
        side == LaneSide::Unknown && !_stuckEscape && leavesRoom && SqueezeWanted() && PickSqueeze(side, shift);
    if (side == LaneSide::Unknown) {
        RefusalCooldown();
        StampPassFailure(PassRefusalRetry);
        return false;
    }
    IndicateLaneChange(side);
    // A squeeze keeps exactly the shift that was found clear, while an ordinary pass is cut down
    // to what the corridor allows.
    _bb.FreePass.Offset = _squeezePending ? shift : std::min(PassOffsetFor(side), _corridorFitMin);
    // Remembered so that a trigger distance that shrinks while indicating doesn't call off the
    // pass; CanFreePassNow uses the larger of both.
    _bb.Pass.TriggerLatched = PassTriggerDistance();
    _bb.FreePass.Pending = true;
    // Lasts half a second longer than the indicating, so the claim still stands when the attempt
    // is decided.
    OvertakeTicket::Claim(GetVehicleId(), LaneChangeIndicateTime + 0.5f);
    return true;
}

// Returns false only while the vehicle is still indicating. True means that the attempt is over,
// be it committed, refused or cancelled.
bool VehicleContext::TickFreePassAttempt() {
    ManeuverState& maneuver = _bb.Maneuver;
    const double now = Time::GetNow();
    if (maneuver.PendingSide == LaneSide::Unknown || !_bb.FreePass.Pending) {
        return true;
    }
    if (!DestinationAllowsFreePass() || GetRoute().size() < 2 || !_query) {
        CancelFreePassAttempt();
        maneuver.LastLaneChangeTime = now;
        return true;
    }
    if (now < maneuver.IndicateUntil) {
        return false;
    }
    // The pending marks are taken and cleared before the checks, so none of them survives into the
    // next attempt, however this one ends.
    const LaneSide side = std::exchange(maneuver.PendingSide, LaneSide::Unknown);
    const bool isSqueeze = std::exchange(_squeezePending, false), isEscape = std::exchange(_stuckEscape, false);
    _bb.FreePass.Pending = false;
    maneuver.LastLaneChangeTime = now;
    // An escape goes through the ordinary check even if a squeeze was marked as well.
    if (isSqueeze && !isEscape ? CanSqueezeNow(side) : CanFreePassNow(side, isEscape)) {
        CommitFreePass(side, isSqueeze);
    } else {
        OvertakeTicket::Release(GetVehicleId());
        StampPassFailure(LaneChangeCooldown);
    }
    return true;
}

// Everything is asked again because traffic has moved on while the vehicle indicated. The stored
// offset isn't searched anew: it must still fit, with a centimetre to spare for rounding.
bool VehicleContext::CanSqueezeNow(LaneSide side) const {
    return LaneChangeAllowedHere() && SideRoom(side) - _bb.FreePass.SqueezeMargin >= _bb.FreePass.Offset - 0.01f &&
           SqueezeClear(side, _bb.FreePass.Offset) && RearApproachSafe(side, _bb.FreePass.Offset, false) &&
           SqueezeWanted() && OncomingClear(side, _bb.FreePass.Offset);
}

bool VehicleContext::CanFreePassNow(LaneSide side, bool isEscape) {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool isWorth =
        lead.Has && LeadWorthPassing(lead) && lead.Distance < std::max(PassTriggerDistance(), _bb.Pass.TriggerLatched);
    // An escape needs neither a lead worth passing nor AllowFreeOvertake, but a close lead and a
    // side strip that is proven.
    const bool isWanted = isEscape ? lead.Has && lead.Distance < JamBlockAheadDistance && SidestepStripProven(side)
                                   : isWorth && !_bb.Control.PassBlocked && AllowFreeOvertake;
    if (!isWanted || !LaneChangeAllowedHere() || SideBlocked(side) ||
        !RearApproachSafe(side, _bb.FreePass.Offset, true) || !OncomingClear(side, _bb.FreePass.Offset) ||
        LaneConnectionAhead(side) || !FreePassCorridorOk(side)) {
        return false;
    }
    // Can only lower the offset: planned at 3 m with a fit of 2.6, the vehicle drives 2.6 m aside.
    _bb.FreePass.Offset = std::min(_bb.FreePass.Offset, _corridorFitMin);
    return true;
}

// Takes down who is being passed, since the forward hit may show somebody else once the vehicle
// has swung out. The later steps judge the pass by these notes.
void VehicleContext::CommitFreePass(LaneSide side, bool isSqueeze) {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    _bb.FreePass.Overtaking = true;
    _bb.Maneuver.Overtaking = true;
    _bb.FreePass.Squeezing = isSqueeze;
    _bb.FreePass.Side = side;
    _bb.FreePass.Aborted = false;
    _bb.FreePass.LeadId = lead.OtherVehicleId;
    _bb.FreePass.LeadCollider = lead.ColliderId;
    _freePassLeadPoint = lead.Point;
    _bb.FreePass.LeadBody = lead.Body;
    _freePassLeadBodyStart = lead.Body ? lead.Body->GetObject().GetPosition() : Vector3{};
    // Can only be lost from here on: TrackFreePassLead clears it when the lead moves and never
    // sets it again.
    _bb.FreePass.LeadStationary = _bb.Situation.BlockerSpeed < 1;
    _bb.FreePass.LeadHalfLen = RearToCentre(lead);
    _bb.FreePass.LeadHalfWidth = HalfWidthToPass(lead);
    // EndFreePass leaves these two alone, so HeldUp can still tell later that it stands behind a
    // lead it has tried to pass.
    _bb.Pass.LastLeadBody = lead.Body;
    _bb.Pass.LastLeadHalfWidth = _bb.FreePass.LeadHalfWidth;
    _bb.FreePass.FromRest = _bb.Vehicle.Speed < 3;
    BeginPassTimes();
    // Unlike Pass.Deadline this one is never extended. With a PassAbortTime of 8 seconds it falls
    // 24 seconds after the start.
    _passHardDeadline = Time::GetNow() + 3 * PassAbortTime;
}

// The lead is tracked first, because both the progress and the test for having passed depend on
// LeadStationary.
void VehicleContext::ManageFreeOvertake() {
    TrackFreePassLead();
    const double now = Time::GetNow();
    bool isAlongside;
    const bool isPassed = HasPassedFreely(isAlongside);
    // Against a standing lead any movement counts, against a moving body only the speed gained on
    // it, and without a body a fixed speed has to do.
    const bool isProgressing =
        _bb.FreePass.LeadStationary ? _bb.Vehicle.Speed > 0.2f
        : _bb.FreePass.LeadBody ? _bb.Vehicle.Speed - Dot(BodyVelocity(_bb.FreePass.LeadBody), GetLaneForward()) > 0.5f
                                : _bb.Vehicle.Speed > PassProgressSpeed;
    if (isProgressing && !_bb.FreePass.Aborted) {
        // Progress keeps at least half of PassAbortTime on the clock: with 8 seconds, the deadline
        // is never nearer than 4 while the vehicle gains ground.
        _bb.Pass.Deadline = std::max(_bb.Pass.Deadline, now + PassAbortTime * 0.5f);
    }
    // Beside a standing lead there is no way back in, so until the hard deadline neither lost time
    // nor oncoming traffic aborts the pass. The oncoming check covers only the shift still to
    // come: 3 m planned and 2 m done leave 1.
    if (!_bb.FreePass.Aborted && (!isAlongside || now > _passHardDeadline) &&
        (now > _bb.Pass.Deadline ||
         !OncomingClear(_bb.FreePass.Side, std::max(_bb.FreePass.Offset - _bb.Place.EaseOffset, 0.0f)))) {
        _bb.FreePass.Aborted = true;
        _bb.Pass.RetryAfter = now + PassRetryDelay;
        StampPassFailure(PassRetryDelay);
    }
    // An abort doesn't end the pass by itself. The vehicle stays out until MayEndFreePass agrees.
    if (MayEndFreePass(isPassed)) {
        EndFreePass();
    }
}

void VehicleContext::TrackFreePassLead() {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (_bb.FreePass.LeadBody) {
        // A body is compared with where it stood at the start, so slow creeping adds up. Without a
        // body the hit point is compared with its last sighting.
        const float moved = Distance(_bb.FreePass.LeadBody->GetObject().GetPosition(), _freePassLeadBodyStart);
        _bb.FreePass.LeadStationary &= !BodyMoving(_bb.FreePass.LeadBody) && moved <= LeadMovedDistance;
    } else if (lead.Has && IsFreePassLead(lead)) {
        _bb.FreePass.LeadStationary &= Distance(lead.Point, _freePassLeadPoint) <= LeadMovedDistance;
        _freePassLeadPoint = lead.Point;
    }
}

// Only a standing lead can set isAlongside, which is what holds back an abort in
// ManageFreeOvertake.
bool VehicleContext::HasPassedFreely(bool& isAlongside) const {
    isAlongside = false;
    if (_bb.FreePass.LeadBody && _hasSensor) {
        const bool isPassed = !BodyNotYetPassed(_bb.FreePass.LeadBody, _bb.FreePass.LeadHalfLen);
        const Vector3 lead = _bb.FreePass.LeadBody->GetObject().GetPosition() - _sensor->GetFrontOrigin();
        // Alongside begins when the nose reaches the lead's rear: a centre 2 m ahead with a half
        // length of 2.5 gives -0.5.
        isAlongside =
            _bb.FreePass.LeadStationary && !isPassed && Dot(lead, GetLaneForward()) - _bb.FreePass.LeadHalfLen < 0;
        return isPassed;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const float rear =
        (_hasSensor ? Dot(GetPosition() - _sensor->GetRearOrigin(), GetBodyForward()) : 2.0f) + PassPastClearance;
    const float ahead = Dot(Flat(_freePassLeadPoint - GetPosition()), GetBodyForward());
    // Here the remembered point stands in for the body. With a rear of 3.3 m the vehicle is
    // alongside from 3.3 m before the point until 3.3 m past it, and only then may the pass count
    // as done.
    if (_bb.FreePass.LeadStationary && _hasController && ahead > -rear) {
        isAlongside = ahead < rear;
        return false;
    }
    return !(lead.Has && IsFreePassLead(lead) && lead.Distance <= OvertakeClearDistance);
}

bool VehicleContext::MayEndFreePass(bool isPassed) const {
    const LaneSide home = Opposite(_bb.FreePass.Side);
    if (_bb.FreePass.Aborted) {
        // After an abort it is enough to be hardly out of the lane or past the hard deadline;
        // otherwise the home side must be free. Whether the lead was passed no longer matters.
        return _bb.Place.EaseOffset < BodyHalfWidth() || Time::GetNow() > _passHardDeadline ||
               (!SideBlocked(home) && LaneClearBehind(home, 4, _bb.Place.EaseOffset, {}));
    }
    return isPassed && !SideBlocked(home) &&
           LaneClearBehind(home, -1, _bb.Place.EaseOffset,
                           _bb.FreePass.LeadStationary ? _bb.FreePass.LeadBody : Ref<Body>()) &&
           HomeLaneAheadClear(home, _bb.Place.EaseOffset);
}

void VehicleContext::EndFreePass() {
    _bb.FreePass.Overtaking = _bb.FreePass.Squeezing = _bb.FreePass.Aborted = _bb.FreePass.LeadStationary = false;
    _bb.FreePass.Side = LaneSide::Unknown;
    _bb.FreePass.LeadId = VehicleId::None;
    _bb.FreePass.LeadCollider = ColliderId::None;
    _bb.FreePass.LeadBody = {};
    _bb.Maneuver.Overtaking = false;
    // Starts the cooldown that FreePassReady waits for before another pass.
    _bb.Maneuver.LastLaneChangeTime = Time::GetNow();
}

// Free, or behind somebody whom it could follow.
bool VehicleContext::HomeLaneAheadClear(LaneSide home, float offset) const {
    if (!_hasController || !_hasSensor) {
        return true;
    }
    const Vector3 way = GetLaneForward();
    // A negative offset stands for the usual lane offset.
    const float shift = (offset < 0 ? OvertakeLaneOffset : offset) * SignOf(home);
    const Vector3 from = _sensor->GetFrontOrigin() + GetBodyRight() * shift;
    const float least = StopGap + 4, range = std::max(least, BrakeNoticeDistance(StopGap));
    engine::Hit hit;
    // The look at the neighbours spares the sweep when nobody is near the stretch.
    if (!NeighbourNear(from + way * (range / 2), range / 2) || !SweepForVehicle(from, way, range, {}, hit)) {
        return true;
    }
    if (std::abs(BesideRoute(hit.body->GetObject().GetPosition())) > OvertakeLaneOffset / 2) {
        return true; // in a bend it looks into another lane
    }
    const float closing = std::max(0.0f, _bb.Vehicle.Speed - Dot(BodyVelocity(hit.body), GetBodyForward()));
    // A lead that pulls away closes at 0, yet the least gap still holds: with a StopGap of 3, a
    // vehicle 6 m ahead keeps it out because 7 are needed.
    return hit.distance > std::max(least, BrakeGap(closing, 0.6f * BrakingDeceleration()));
}

} // namespace ai_vehicles
