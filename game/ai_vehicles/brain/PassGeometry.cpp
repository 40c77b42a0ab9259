/*
 * Measures how the vehicle lies to the one it passes or follows, and turns that into gaps, creep
 * speeds and stops. Two kinds of pass are told apart on the blackboard: the graph pass into the
 * next lane, and the free pass with its own lead and state. `LateralGapTo` and `TurnedFrom` give
 * the position beside the lead; from these come the room to swing out and the speed for creeping
 * past, which go to the arbiter as intents to follow. `BeginPass` sets the times that `PullingOut`
 * and `ExtendDeadline` work with, and `GiveUpPass` ends the pass. Its own memory is the last lead
 * and the passer for whom it keeps a slot.
 */
#include "game/ai_vehicles/brain/PassGeometry.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Time;

namespace {

constexpr float farthestTurn = 1.5f;    // radians
constexpr float longestPullOut = 25.0f; // metres
constexpr float roomToComeBack = 12.0f; // metres, for somebody who comes past this lead from the other way
constexpr float roomToPullOut = 2.0f;   // metres more than the bend itself takes

} // namespace

// Forgets the people, not the pass: what the blackboard holds about that stays.
void PassGeometry::Reset() {
    _slotPasserBody = _lastLeadBody = nullptr;
    _slotPasserId = _lastLeadId = VehicleId::None;
}

// Stays true for `LaneChangeEaseTime` after the last stamp of a lane change, also after one that
// `GiveUpPass` set, while the vehicle may still be moving sideways. An ease of 1 cm or less
// doesn't count.
bool PassGeometry::LateralManeuverActive() const {
    const ManeuverState& maneuver = _bb.Maneuver;
    return (_bb.Place.EaseOffset > 0.01f && !_bb.Place.KeepOnlyEase) || _bb.FreePass.Overtaking ||
           _bb.Place.GiveWaySide != LaneSide::Unknown || maneuver.Overtaking ||
           maneuver.PendingSide != LaneSide::Unknown || maneuver.RouteLaneSide != LaneSide::Unknown ||
           Time::GetNow() - maneuver.LastLaneChangeTime < _settings.LaneChangeEaseTime;
}

bool PassGeometry::PullingOut() const { return Time::GetNow() < _bb.Pass.PullOutUntil; }

// On its way round a standing lead into the next lane. It finishes that before it thinks of anything else.
bool PassGeometry::PassingStandingLead() const {
    return _bb.Maneuver.Overtaking && !_bb.FreePass.Overtaking && _bb.GraphPass.LeadBody &&
           !OwnVehicle::BodyMoving(_bb.GraphPass.LeadBody) &&
           _leads.BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen);
}

bool PassGeometry::GraphPassCanStart() const {
    const PerceptionHit& lead = GetLead();
    if (!lead.Has) {
        return true;
    }
    // Too close to turn out, whether the lead stands or drives.
    if (lead.Distance < _settings.PullOutMinGap) {
        return false;
    }
    // A lead who drives makes room himself, and without a body nothing can be measured; the
    // steering geometry decides only behind one who stands.
    if (!_leads.LeadStands() || !_own.HasBody()) {
        return true;
    }
    // The creep gap isn't there for swinging out: 9 m to the lead with a creep gap of 1 m leaves 8
    // m.
    return _own.CanSteerClear(lead.Distance - _settings.PassCreepGap, LateralGapTo(lead.Body, lead.Point),
                              _leads.LeadHalfWidth(), TurnedFrom(lead.Body));
}

bool PassGeometry::GraphPassProgressing() const {
    // Once past him, his speed no longer matters and the own speed decides. Before that it must
    // gain more than 0.5 m/s on him along the lane: 12 against 11.6 m/s is no progress.
    if (!_leads.BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen)) {
        return _bb.Vehicle.Speed > _settings.PassProgressSpeed;
    }
    return _bb.Vehicle.Speed - Dot(OwnVehicle::BodyVelocity(_bb.GraphPass.LeadBody), _route.GetLaneForward()) > 0.5f;
}

// --- What it remembers ---

void PassGeometry::BeginPass(const Ref<Body>& lead, float leadHalfWidth) {
    const double now = Time::GetNow();
    _bb.Pass.LastLeadBody = lead;
    _bb.Pass.LastLeadHalfWidth = leadHalfWidth;
    _bb.Pass.PullOutUntil = now + _settings.PullOutTime;
    _bb.Pass.Deadline = now + _settings.PassAbortTime;
}

// The stamp of a lane change keeps `LateralManeuverActive` true while it swings back, and the zero
// closes the pull-out window at once.
void PassGeometry::GiveUpPass() {
    SetOvertaking(false);
    NoteLaneChange();
    _bb.Pass.PullOutUntil = 0;
    RetryLater();
}

void PassGeometry::SetOvertaking(bool isOvertaking) { _bb.Maneuver.Overtaking = isOvertaking; }

void PassGeometry::ExtendDeadline() {
    // Leaves at least half the abort time from now, and doesn't shorten what is left. Of 20 s with
    // 4 s left it makes 10 s; 15 s left stay 15 s.
    _bb.Pass.Deadline = std::max(_bb.Pass.Deadline, Time::GetNow() + _settings.PassAbortTime * 0.5f);
}

void PassGeometry::RetryLater() { _bb.Pass.RetryAfter = Time::GetNow() + _settings.PassRetryDelay; }

void PassGeometry::StampPassFailure(float seconds) {
    // The later end wins, so a short failure can't cut a longer one short.
    _bb.Pass.FailedUntil = std::max(_bb.Pass.FailedUntil, Time::GetNow() + seconds);
}

void PassGeometry::NoteLaneChange() { _bb.Maneuver.LastLaneChangeTime = Time::GetNow(); }

void PassGeometry::RefusalCooldown() {
    double& last = _bb.Maneuver.LastLaneChangeTime;
    // Sets the stamp back so that the cooldown ends after the refusal's retry time. With a
    // cooldown of 8 s, a retry of 2 s and now at 100 s, the stamp becomes 94 and the wait ends at
    // 102. A later real stamp stays.
    last = std::max(last, Time::GetNow() - _settings.LaneChangeCooldown + _settings.PassRefusalRetry);
}

// --- Whether somebody is the one that is being passed ---

bool PassGeometry::IsBesideGraphPass(const Ref<Body>& body) const {
    return body && _bb.Maneuver.Overtaking && body == _bb.GraphPass.LeadBody && _bb.GraphPass.Side != LaneSide::Unknown;
}

bool PassGeometry::IsGraphPassLeadOfLaneLeft(const PerceptionHit& lead) const {
    return _bb.Maneuver.Overtaking && _bb.GraphPass.LeadBody && lead.Body == _bb.GraphPass.LeadBody &&
           Time::GetNow() - _bb.GraphPass.CommitTime < GraphPassCreepWindow &&
           IsSlowOrClear(GraphPassLateralGap(), _bb.GraphPass.LeadHalfWidth);
}

// Either slow enough for the gap there is, with 0.8 m/s of tolerance, or so far aside that the
// speed doesn't matter.
bool PassGeometry::IsSlowOrClear(float lateralGap, float leadHalfWidth) const {
    return _bb.Vehicle.Speed <= PassCreepSpeed(lateralGap, leadHalfWidth) + 0.8f ||
           lateralGap >= _own.BodyHalfWidth() + leadHalfWidth + _settings.PassLateralMargin;
}

bool PassGeometry::IsFreePassLead(const PerceptionHit& lead) const {
    if (!_bb.FreePass.Overtaking || _bb.FreePass.Aborted) {
        return false;
    }
    // The collider serves only where the lead has no vehicle id. The tests against `None` keep two
    // obstacles without an identity from passing for the same one.
    return _bb.FreePass.LeadId != VehicleId::None
               ? lead.OtherVehicleId == _bb.FreePass.LeadId
               : _bb.FreePass.LeadCollider != ColliderId::None && lead.ColliderId == _bb.FreePass.LeadCollider;
}

bool PassGeometry::PassCreepLead(const PerceptionHit& lead) const {
    if (!lead.Has || OwnVehicle::BodyMoving(lead.Body)) {
        return false;
    }
    // A player needs more than being the standing lead: the vehicle must also be slow or clear of
    // him.
    const bool isFreePassLead = IsFreePassLead(lead) && _bb.FreePass.LeadStationary &&
                                (lead.Class != ObstacleClass::Player || FreePassPlayerClear(lead));
    return isFreePassLead || IsGraphPassLeadOfLaneLeft(lead);
}

bool PassGeometry::FreePassPlayerClear(const PerceptionHit& lead) const {
    // Without a body the gap can't be measured, so the speed alone decides.
    if (!_own.HasBody()) {
        return _bb.Vehicle.Speed <= GraphCreepSpeed + 0.3f;
    }
    return IsSlowOrClear(LateralGapTo(_bb.FreePass.LeadBody, lead.Point), _bb.FreePass.LeadHalfWidth);
}

bool PassGeometry::DrivesBesideLead(const PerceptionHit& lead) {
    // Within 60 degrees of the vehicle's own direction; a heading near zero tells no direction.
    const bool goesAlong = lead.Heading.SquareLength() > 0.1f && Dot(_own.GetBodyForward(), lead.Heading) > 0.5f;
    if (LateralManeuverActive() && IsVehicleLike(lead.Class) && OwnVehicle::BodyMoving(lead.Body) && goesAlong &&
        LateralGapTo(lead.Body, lead.Point) > _leads.MinUsefulPassOffset() && !_leads.TakesSameLane(lead.Body)) {
        return true;
    }
    if (!IsFreePassLead(lead) || !(IsVehicleLike(lead.Class) || _bb.FreePass.Squeezing)) {
        return false;
    }
    const float gap = LateralGapTo(_bb.FreePass.LeadBody, lead.Point);
    // Starting from rest beside a standing lead and not yet clear of him, it also submits the
    // creeping intents. So this is more than a question: asking has an effect on the arbiter and
    // perhaps on the target.
    if (_bb.FreePass.LeadStationary && _bb.FreePass.FromRest && _own.HasBody() &&
        gap < _own.BodyHalfWidth() + _bb.FreePass.LeadHalfWidth + _settings.PassLateralMargin) {
        PassCreep(lead, gap, _bb.FreePass.LeadHalfWidth, SignOf(_bb.FreePass.Side));
    }
    return true; // the pass itself minds its lead
}

// --- Room ---

// From its nose to the lead's middle line; below 0 until the nose has crossed that on its way into the next lane.
float PassGeometry::LateralGapTo(const Ref<Body>& body, Vector3 fallback) const {
    // No body, no measure: 0 reads as no gap at all, the most cautious answer for the creep speed.
    if (!_own.HasBody()) {
        return 0;
    }
    const Vector3 nose = _own.GetPosition() + _own.GetBodyForward() * _bb.Vehicle.BumperAhead;
    if (!body) {
        return std::abs(Dot(nose - fallback, _own.GetBodyRight()));
    }
    const float aside = Dot(nose - body->GetObject().GetPosition(), RightOf(_leads.GetWayPast(body)));
    // The sign counts only for the lead of the graph pass; for others the plain distance does. On
    // a pass to the right, a nose 0.5 m left of his middle gives -0.5, which is still less than 0.
    return IsBesideGraphPass(body) ? aside * SignOf(_bb.GraphPass.Side) : std::abs(aside);
}

float PassGeometry::GraphPassLateralGap() const {
    return _bb.GraphPass.LeadBody ? LateralGapTo(_bb.GraphPass.LeadBody, {}) : 0.0f;
}

float PassGeometry::GraphPassClearNeed() const {
    return _own.BodyHalfWidth() + _bb.GraphPass.LeadHalfWidth + _settings.PassLateralMargin;
}

// How far it looks away from the line of a lead that it passes, in radians, towards the side of the pass.
float PassGeometry::TurnedFrom(const Ref<Body>& body) const {
    const bool isFreePass = _bb.FreePass.Overtaking && body && body == _bb.FreePass.LeadBody;
    // Towards somebody it isn't passing there is no side to turn to, hence 0.
    if (!isFreePass && !IsBesideGraphPass(body)) {
        return 0;
    }
    const float degrees = engine::SignedAngle(_leads.GetWayPast(body), Flat(_own.GetBodyForward()), Vector3::Up());
    // 30 degrees towards the side of the pass give 0.52. The bound of about 86 degrees stays short
    // of a right angle.
    return Clamp(degrees * engine::degreesToRadians * SignOf(isFreePass ? _bb.FreePass.Side : _bb.GraphPass.Side),
                 -farthestTurn, farthestTurn);
}

// Metres from where it sees somebody who stands across several lanes back to his tail: there it can turn off.
float PassGeometry::FindWayToTail(const PerceptionHit& lead) const {
    constexpr float across = 0.9f; // cosine
    if (!lead.Body || OwnVehicle::BodyMoving(lead.Body)) {
        return 0;
    }
    const engine::SceneObject& object = lead.Body->GetObject();
    const Vector3 way = _leads.GetWayPast(lead.Body);
    // Within about 26 degrees of the way, forwards or backwards, he stands lengthwise and needs no
    // extra metres.
    if (std::abs(Dot(way, Flat(object.GetForward()).Normalized())) > across) {
        return 0;
    }
    // If he is seen 1 m beyond his middle and reaches 1.25 m along the way, his tail is 2.25 m
    // back. Seen at the tail itself, it is 0.
    return std::max(0.0f, Dot(lead.Point - object.GetPosition(), way) + OwnVehicle::HalfExtentAlong(lead.Body, way, 0));
}

// Behind somebody who stands for no reason it leaves enough room to pull out.
float PassGeometry::FindGapBehind(const PerceptionHit& lead) const {
    const float toTail = FindWayToTail(lead);
    // Reckoned from the front axle, hence the part for the bumper.
    float gap = _settings.StopGap + _bb.Vehicle.BumperAhead + toTail;
    if (_bb.Situation.LeadIsStationary && IsVehicleLike(lead.Class)) {
        const float room = _own.ForwardRoomToClear(LateralGapTo(lead.Body, lead.Point), _leads.LeadHalfWidth());
        // In a queue at a light the extra room is capped, so that the queue stays closed up: a
        // stop gap of 3 m allows 5 m at most. Elsewhere 8 m of need make 10 m, and 40 m are capped
        // to 27 m, each plus the bumper and the way to the tail.
        gap = std::max(gap, _bb.Vehicle.BumperAhead +
                                (Leads::LeadInControlQueue(lead)
                                     ? std::min(room + _settings.PassCreepGap + PullOutSlack, _settings.StopGap + 2)
                                     : std::min(room, longestPullOut) + roomToPullOut + toTail));
    }
    // Such a lead is a vehicle on a free pass that faces this one.
    if (Leads::IsFreePassing(lead.OtherVehicleId) && Dot(lead.Heading, _own.GetBodyForward()) < 0) {
        return gap + roomToComeBack;
    }
    return OvertakeTicket::IsPassing(lead.OtherVehicleId) ? gap + _settings.PullOutMinGap : gap;
}

float PassGeometry::PassCreepSpeed(float centreGap, float leadHalfWidth) const {
    const float clearance = centreGap - _own.BodyHalfWidth() - leadHalfWidth;
    // Slowest at 5 cm of clearance, full speed alongside at `PassAlongsideClear`. If that were
    // 1.05 m, a clearance of 0.55 m would give the speed halfway between.
    return engine::Lerp(GraphCreepSpeed, PassAlongsideSpeed, (clearance - 0.05f) / (PassAlongsideClear - 0.05f));
}

void PassGeometry::PassCreep(const PerceptionHit& lead, float lateralGap, float leadHalfWidth, float side) {
    const float room = _own.ForwardRoomToClear(lateralGap, leadHalfWidth, TurnedFrom(lead.Body)),
                radius = _own.MinTurnRadius();
    if (room > 0 && radius > 0 && lead.Distance - _settings.PassCreepGap < room + CreepFullLockSlack) {
        // Where the distance is hardly enough, it aims at the end of a quarter of its tightest
        // circle: with a radius of 6 m, 6 m ahead and 6 m aside.
        _bb.Wishes.Target = _own.GetPosition() + _own.GetBodyForward() * radius + _own.GetBodyRight() * (radius * side);
        _bb.Wishes.Next = _bb.Wishes.Target; // else the wheels turn back towards the old one
    }
    // The stop lies as far before the lead as the swing still needs, so the vehicle doesn't use up
    // the room by rolling straight on.
    _bb.Arbiter.Submit(DrivingIntent::StopAt(
        IntentPriority::Follow, lead.Point,
        _settings.PassCreepGap + std::min(room, _settings.PassTriggerMax) + _bb.Vehicle.BumperAhead, "creeping past"));
    _bb.Arbiter.Submit(
        DrivingIntent::SpeedCap(IntentPriority::Follow, PassCreepSpeed(lateralGap, leadHalfWidth), "creeping past"));
}

// Follows one who passes it as if he were its lead already, so that he finds his way back in.
void PassGeometry::KeepPasserSlot(const PerceptionHit& forward) {
    const bool hasVehicle = forward.Has && forward.OtherVehicleId != VehicleId::None;
    const Ref<Body> lead = hasVehicle ? forward.Body : Ref<Body>();
    // The passer is either the vehicle ahead now or the last one seen there, who has since left
    // that place.
    if (!_slotPasserBody) {
        if (hasVehicle && Leads::IsFreePassing(forward.OtherVehicleId)) {
            HoldSlotFor(lead, forward.OtherVehicleId);
        } else if (!(_lastLeadBody == lead) && Leads::IsFreePassing(_lastLeadId)) {
            HoldSlotFor(_lastLeadBody, _lastLeadId);
        }
    }
    // Only after the checks above, which compare with the lead of the call before.
    if (lead) {
        _lastLeadBody = lead;
        _lastLeadId = forward.OtherVehicleId;
    }
    if (!_slotPasserBody) {
        return;
    }
    const engine::SceneObject& passer = _slotPasserBody->GetObject();
    const Vector3 forwardWay = _own.GetBodyForward();
    const float ahead = Dot(passer.GetPosition() - _own.GetPosition(), forwardWay);
    const bool isOtherNearer =
        lead && !(lead == _slotPasserBody) && Dot(forward.Point - _own.GetPosition(), forwardWay) < ahead;
    // The slot ends when he is inactive, has finished his pass, looks 60 degrees or more away, is
    // no longer ahead, or another vehicle is nearer.
    if (!_slotPasserBody->IsActiveAndEnabled() || !Leads::IsFreePassing(_slotPasserId) ||
        Dot(passer.GetForward(), forwardWay) <= 0.5f || ahead <= 0 || isOtherNearer) {
        HoldSlotFor({}, VehicleId::None);
        return;
    }
    VehicleIntent intent;
    const bool isKnown = VehicleIntentBoard::TryGetIntent(_slotPasserId, intent) && intent.HalfLength > 0.05f;
    // Stops behind his tail, not his middle: 10 m ahead with the fallback half length of 2.5 m
    // puts the tail at 7.5 m.
    _bb.Arbiter.Submit(DrivingIntent::StopAt(
        IntentPriority::Follow, _own.GetPosition() + forwardWay * (ahead - (isKnown ? intent.HalfLength : 2.5f)),
        _settings.StopGap + _bb.Vehicle.BumperAhead, "room for one who passes"));
}

void PassGeometry::HoldSlotFor(const Ref<Body>& passer, VehicleId passerId) {
    _slotPasserBody = passer;
    _slotPasserId = passerId;
}

} // namespace ai_vehicles
