/*
 * Takes the vehicle into a neighbouring lane to pass a slow lead, to get out of a closed lane or
 * to return after a pass. BeginLaneChangeAttempt picks the side and starts the indicator;
 * TickLaneChangeAttempt waits for that to run out, checks the traffic anew and then replaces the
 * route. PendingSide on the blackboard marks an attempt under way, while _passPending and
 * _escapePending tell its kind; with neither set it is a return. A pass also claims an
 * OvertakeTicket, so an attempt has to be dropped through CancelLaneChangeAttempt, which gives the
 * ticket back.
 */
#include "game/ai_vehicles/brain/LaneChange.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Closures.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Footprint.h"
#include "game/ai_vehicles/brain/HeldUp.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"

#include <algorithm>
#include <utility>

namespace ai_vehicles {

using engine::Clamp;
using engine::Time;

LaneChange::LaneChange(OwnVehicle& own, OwnRoute& route, Footprint& footprint, Leads& leads, PassGeometry& passes,
                       JunctionRules& junctions, RoomBeside& room, LanePlace& place, RoutePlanner& planner,
                       Closures& closures, HeldUp& heldUp)
    : DriverPart(own), _route(route), _footprint(footprint), _leads(leads), _passes(passes), _junctions(junctions),
      _room(room), _place(place), _planner(planner), _closures(closures), _heldUp(heldUp) {
    _laneProbeScratch.reserve(48);
}

void LaneChange::Reset() { _passPending = _escapePending = false; }

// With a destination it keeps to its way there, unless somebody stands in it.
bool LaneChange::MayLeaveRoute() const {
    const AgendaState& agenda = _bb.Agenda;
    return !_route.HasDestination() ||
           (_leads.HasIdleLead() && !agenda.HoldActive && !agenda.ReverseActive &&
            Distance(_own.GetPosition(), _route.GetEnd()) >= _settings.FreePassStopClearance);
}

bool LaneChange::LaneChangeReady() const {
    return MayLeaveRoute() && !_bb.FreePass.Overtaking && _bb.Place.GiveWaySide == LaneSide::Unknown &&
           !_passes.PassingStandingLead() &&
           Time::GetNow() - _bb.Maneuver.LastLaneChangeTime >= _settings.LaneChangeCooldown &&
           _route.GetWaypoints().size() >= 2 && _route.GetQuery();
}

bool LaneChange::LaneChangeDesired() {
    if (_leads.HasIdleLead() && _route.IsOnNarrowRoad()) {
        return false; // there is no lane to change into, and each refusal would put off the way round its lead
    }
    // The last case is the way home: it has changed lanes, nobody is close ahead any more and it
    // is moving.
    return _closures.RouteEndBlocked() || GraphLeadSlowEnoughToPass() || PassAbandoned() ||
           (_bb.Maneuver.KeepsLane && !_leads.HasCloseLead() && _bb.Vehicle.Speed >= 1);
}

bool LaneChange::LeadWorthPassing(const PerceptionHit& lead) const {
    if (!_bb.Situation.LeadIsVehicleLike || _leads.MovingOpposite(lead)) {
        return false;
    }
    // The later cases can only raise the ratio. At a cruise speed of 14 m/s, 0.7 makes leads below
    // 9.8 m/s worth passing, and 0.9 those below 12.6 m/s.
    float ratio = _settings.OvertakeSpeedRatio;
    if (_heldUp.HeldBehindSlowLead()) {
        ratio = std::max(ratio, _settings.HeldOvertakeSpeedRatio);
    }
    if (_settings.PassTargetVehicleId != VehicleId::None && _settings.PassTargetVehicleId == lead.OtherVehicleId) {
        ratio = std::max(ratio, _settings.PassTargetSpeedRatio);
    }
    return _bb.Situation.LeadSpeed < ratio * _bb.Wishes.BaseCruiseSpeed;
}

float LaneChange::PassTriggerDistance() const {
    const SituationState& situation = _bb.Situation;
    const float closing = std::max(_bb.Vehicle.Speed - situation.LeadSpeed, 0.0f);
    // The faster it closes in, the earlier it decides: closing at 10 m/s with 4 s to decide gives
    // 40 m, if the maximum allows that. The maximum caps this term and the braking distance, not
    // the basic trigger or the range when held up.
    float trigger = std::max(_settings.OvertakeTriggerDistance,
                             std::min(_settings.PassDecisionSeconds * closing, _settings.PassTriggerMax));
    if (_leads.LeadStands()) {
        trigger = std::max(trigger, std::min(_own.BrakeNoticeDistance(_settings.StopGap), _settings.PassTriggerMax));
    }
    return _heldUp.HeldBehindSlowLead() ? std::max(trigger, _heldUp.HeldFollowRange()) : trigger;
}

float LaneChange::GraphPassTriggerDistance() const {
    const float trigger = PassTriggerDistance();
    return _leads.LeadStands() ? std::max(trigger, _settings.EarlyLaneChangeDistance) : trigger;
}

bool LaneChange::GraphLeadSlowEnoughToPass() const {
    const PerceptionHit& lead = GetLead();
    return lead.Has && LeadWorthPassing(lead) && lead.Distance < GraphPassTriggerDistance() && !GraphQueuedForControl();
}

// A lead that stands before a red light without waiting for it is passed all the same.
bool LaneChange::GraphQueuedForControl() const {
    if (_bb.Control.BlocksPass && !_leads.LeadStands()) {
        return true;
    }
    return _bb.Control.PassBlocked && Leads::LeadInControlQueue(GetLead());
}

bool LaneChange::ControlInPassWindow(const PerceptionHit& lead) const {
    if (_bb.Control.StopAhead) {
        return true;
    }
    // The longer of two estimates: the way covered in the passing time at the present speed, and
    // the plain geometry. For a lead 10 m ahead, a length of 4.5 m and a clearance of 3 m the
    // latter is 10 + 9 + 6 = 25 m.
    const float pass = std::max(_room.EstimatePassTime() * _bb.Vehicle.Speed,
                                lead.Distance + 2 * _own.OwnLength() + 2 * _settings.PassPastClearance);
    const float window = std::min(_own.BrakeNoticeDistance(_settings.StopGap) + pass, PassControlScanMax);
    bool hasControl = false;
    _route.WalkAhead([&](int index, float distance) {
        hasControl =
            distance <= window && OwnRoute::HasControlAt(_route.GetWaypoints()[static_cast<std::size_t>(index)]);
        return distance <= window && !hasControl;
    });
    return hasControl;
}

bool LaneChange::PassAbandoned() const {
    return _bb.Maneuver.Overtaking && _leads.HasCloseLead() && Time::GetNow() > _bb.Pass.Deadline;
}

bool LaneChange::BeginLaneChangeAttempt() {
    const bool isAllowed = LaneChangeAllowedHere(), isAbandoned = PassAbandoned();
    // A waiting time that already reaches beyond the deadline is left alone, so that repeated
    // attempts don't keep pushing it back.
    if (isAbandoned && _bb.Pass.RetryAfter < _bb.Pass.Deadline) {
        _passes.RetryLater();
    }
    const bool isLaneClosed = isAllowed && _closures.RouteEndBlocked();
    if (isAllowed && !isLaneClosed && !isAbandoned && TryBeginPass()) {
        return true;
    }
    // Being shut in at a junction counts even where lane changes aren't allowed;
    // TickLaneChangeAttempt makes the same exception.
    if (isLaneClosed || IsShutInAtJunction()) {
        const LaneSide side = PickOpenLaneSide();
        if (side == LaneSide::Unknown) {
            _passes.RefusalCooldown();
            return false;
        }
        _escapePending = true;
        IndicateLaneChange(side);
        return true;
    }
    const bool wantsHome = isAbandoned || (_bb.Maneuver.KeepsLane && !_leads.HasCloseLead() && _bb.Vehicle.Speed >= 1);
    return isAllowed && wantsHome && TryBeginReturn(isAbandoned);
}

void LaneChange::IndicateLaneChange(LaneSide side) {
    _bb.Maneuver.PendingSide = side;
    _bb.Maneuver.IndicateUntil = Time::GetNow() + _settings.LaneChangeIndicateTime;
}

bool LaneChange::TryBeginPass() {
    // A lead that is itself passing somebody is not overtaken.
    if (!GraphLeadSlowEnoughToPass() || Time::GetNow() < _bb.Pass.RetryAfter ||
        OvertakeTicket::IsPassing(GetLead().OtherVehicleId) || !_passes.GraphPassCanStart()) {
        return false;
    }
    const LaneSide side = PickPassSide();
    if (side == LaneSide::Unknown) {
        return false;
    }
    _passPending = true;
    // The trigger shrinks as the closing speed falls. The latched value keeps the pass from being
    // given up for that while it indicates.
    _passes.LatchTrigger(GraphPassTriggerDistance());
    IndicateLaneChange(side);
    // Outlasts the indicator by half a second, so that the ticket still holds at the tick that
    // commits.
    OvertakeTicket::Claim(_own.GetVehicleId(), _settings.LaneChangeIndicateTime + 0.5f);
    return true;
}

bool LaneChange::TryBeginReturn(bool isAbandoned) {
    const LaneSide home = Opposite(_settings.OvertakeSide);
    // An abandoned pass may return without having got past its lead, since it then falls in
    // behind. The checks of the home lane itself apply to both.
    if ((!isAbandoned && _bb.Maneuver.Overtaking &&
         _leads.BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen)) ||
        _leads.LeadStandsInLane(home) || _room.SideBlocked(home) || !_room.RearApproachSafe(home, -1, true) ||
        !_room.LaneClearBehind(home, -1, -1, {})) {
        _passes.RefusalCooldown();
        return false;
    }
    // No lane to move to on that side means it is already in the outermost one, so the overtaking
    // ends without a lane change.
    if (!_room.HasLaneLinkAhead(home, false)) {
        _passes.SetOvertaking(false); // it is home
        _passes.NoteLaneChange();
        return false;
    }
    if (LaneClosedAhead(home)) {
        _passes.NoteLaneChange();
        return false;
    }
    // An abandoned pass accepts slow traffic in the home lane, as it has to leave the passing lane
    // anyway.
    if (!isAbandoned && KerbLaneBlockedAhead(home)) {
        _passes.RefusalCooldown();
        return false;
    }
    IndicateLaneChange(home);
    return true;
}

LaneChange::LaneChangeCommit LaneChange::TickLaneChangeAttempt() {
    ManeuverState& maneuver = _bb.Maneuver;
    const double now = Time::GetNow();
    if (maneuver.PendingSide == LaneSide::Unknown) {
        return LaneChangeCommit::Done;
    }
    if (!MayLeaveRoute() || _route.GetWaypoints().size() < 2 || !_route.GetQuery()) {
        CancelLaneChangeAttempt();
        _passes.NoteLaneChange();
        return LaneChangeCommit::Done;
    }
    if (now < maneuver.IndicateUntil) {
        return LaneChangeCommit::Indicating;
    }
    // The marks are taken out before the checks, so the attempt is over whether it commits or not.
    const LaneSide side = std::exchange(maneuver.PendingSide, LaneSide::Unknown);
    const bool isPass = std::exchange(_passPending, false), isEscape = std::exchange(_escapePending, false);
    const float clearance = isPass || isEscape ? _room.PullOutClearance() : _settings.MergeBackClearance;
    // Everything is checked again because the traffic has moved on while it indicated.
    // TryLaneChange must stay last: it replaces the route, and the conditions before it keep that
    // from happening for a change that is then refused.
    const bool commits = IsLaneChangeStillWanted(isPass, isEscape) && _room.LaneClearBehind(side, clearance, -1, {}) &&
                         (LaneChangeAllowedHere() || IsShutInAtJunction()) && !_leads.LeadStandsInLane(side) &&
                         !_room.SideBlocked(side) && _room.RearApproachSafe(side, -1, true) &&
                         TryLaneChange(side, isEscape);
    _passes.NoteLaneChange();
    if (commits) {
        const bool getsPast = isPass || _leads.HasStandingLead(); // whatever it left the lane for
        maneuver.LaneChanged = true;
        RememberPass(getsPast, side);
    } else if (isPass) {
        OvertakeTicket::Release(_own.GetVehicleId());
    }
    return LaneChangeCommit::Done;
}

bool LaneChange::IsLaneChangeStillWanted(bool isPass, bool isEscape) const {
    if (isEscape) {
        return _closures.RouteEndBlocked();
    }
    const PerceptionHit& lead = GetLead();
    if (isPass) {
        // With 40 m latched and a trigger of now 30 m, a lead at 35 m still counts.
        return lead.Has && LeadWorthPassing(lead) &&
               lead.Distance < std::max(GraphPassTriggerDistance(), _bb.Pass.TriggerLatched) &&
               !GraphQueuedForControl();
    }
    return PassAbandoned() || (!_leads.HasCloseLead() && _bb.Maneuver.KeepsLane);
}

void LaneChange::CancelLaneChangeAttempt() {
    if (_bb.Maneuver.PendingSide == LaneSide::Unknown) {
        return;
    }
    _bb.Maneuver.PendingSide = LaneSide::Unknown;
    _escapePending = false;
    if (std::exchange(_passPending, false)) {
        OvertakeTicket::Release(_own.GetVehicleId());
    }
}

bool LaneChange::TryLaneChange(LaneSide side, bool leavingClosedLane) {
    const int size = static_cast<int>(_route.GetWaypoints().size());
    if (side == LaneSide::Unknown || _route.GetIndex() < 0 || _route.GetIndex() >= size || !_own.HasController() ||
        !TryPlanLaneWalk(side, _routeScratch, leavingClosedLane)) {
        return false;
    }
    Vector3 place;
    const int landing = _routeScratch.front();
    // Whoever leaves a closed lane skips the test of the path across.
    if (!leavingClosedLane && _route.GetQuery()->TryGetWaypointPosition(landing, place) &&
        _footprint.HopPathBlocked(place)) {
        return false;
    }
    if (_route.HasDestination()) {
        // With a destination the lane walk just supplies the landing point; the way from there is
        // planned anew. Without one, the walk itself becomes the route, marked as incomplete.
        const bool isPlanned = _planner.PlanTo(_route.GetDestination(), true, landing);
        _route.AimAtRoute();
        return isPlanned;
    }
    _bb.Route.Waypoints.assign(_routeScratch.begin(), _routeScratch.end());
    _bb.Route.Complete = false;
    _route.SetIndex(0);
    _route.AimAtRoute();
    return true;
}

LaneSide LaneChange::PickPassSide() {
    // Tries the usual overtaking side first; PickOpenLaneSide goes the other way round and prefers
    // the home side.
    for (const LaneSide side : {_settings.OvertakeSide, Opposite(_settings.OvertakeSide)}) {
        if (!_leads.LeadStandsInLane(side) && _room.PassSideSafe(side, -1) && _room.HasLaneLinkAhead(side, true) &&
            !LaneClosedAhead(side) && _room.PassLaneGains(side)) {
            return side;
        }
    }
    return LaneSide::Unknown;
}

LaneSide LaneChange::PickOpenLaneSide() {
    for (const LaneSide side : {Opposite(_settings.OvertakeSide), _settings.OvertakeSide}) {
        if (!_leads.LeadStandsInLane(side) && OpenLaneUsable(side)) {
            return side;
        }
    }
    return LaneSide::Unknown;
}

bool LaneChange::LaneClosedAhead(LaneSide side) {
    bool sawBlocked;
    // Without an anchor the lane is closed only if something blocked was seen; a lane that isn't
    // there doesn't count as closed.
    if (FindLaneAnchor(side, sawBlocked, false, -engine::infinity) == noWaypoint) {
        return sawBlocked;
    }
    // Plans into a buffer of its own, so that the probe leaves _routeScratch alone.
    return !TryPlanLaneWalk(side, _laneProbeScratch, false);
}

bool LaneChange::KerbLaneBlockedAhead(LaneSide kerb) const {
    const float range =
        Clamp(_bb.Wishes.BaseCruiseSpeed * _settings.MergeBackHoldSeconds, _settings.StopGap + 4, MergeBackLookAhead);
    float distance, speed;
    if (!_room.AdjacentLaneLead(kerb, range, distance, speed)) {
        return false;
    }
    const bool isSlow =
        speed < _bb.Wishes.BaseCruiseSpeed * std::max(_settings.OvertakeSpeedRatio, _settings.HeldOvertakeSpeedRatio);
    // A lead within the gap plus 4 m blocks at whatever speed. A slow one also blocks if it would
    // be caught up with too soon: at a cruise speed of 14 m/s, a lead at 8 m/s and 5 s to hold the
    // lane, that is within 6 * 5 = 30 m.
    return distance < _settings.StopGap + 4 ||
           (isSlow && distance < (_bb.Wishes.BaseCruiseSpeed - speed) * _settings.MergeBackHoldSeconds);
}

} // namespace ai_vehicles
