// Changes of lane for its own reasons: to pass somebody, to leave a lane that ends, and to come home to the kerb.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Time;

namespace {

constexpr float inLane = 1.0f;     // metres from the middle of a lane: who is there has taken it
constexpr float besideLane = 1.5f; // metres from the middle of a lane: who stands there leaves most of it free
constexpr float standing = 1.0f;   // m/s below which a lead is passed like a parked one

} // namespace

// Who has a destination keeps to his way there, unless somebody stands in it.
bool VehicleContext::MayLeaveRoute() const {
    const AgendaState& agenda = _bb.Agenda;
    return !HasDestination() ||
           (HasIdleLead() && !agenda.HoldActive && !agenda.ReverseActive &&
            Distance(GetPosition(), WaypointPos(static_cast<int>(GetRoute().size()) - 1)) >= FreePassStopClearance);
}

bool VehicleContext::LaneChangeReady() const {
    return MayLeaveRoute() && !_bb.FreePass.Overtaking && _bb.Place.GiveWaySide == LaneSide::Unknown &&
           !PassingStandingLead() && Time::GetNow() - _bb.Maneuver.LastLaneChangeTime >= LaneChangeCooldown &&
           GetRoute().size() >= 2 && _query;
}

bool VehicleContext::HasCloseLead() const {
    return _bb.Situation.LeadIsVehicleLike && _bb.Perception.Snapshot.Forward.Distance <= OvertakeClearDistance;
}

bool VehicleContext::HasStandingLead() const {
    return _bb.Situation.LeadIsVehicleLike && _bb.Situation.BlockerSpeed < standing &&
           _bb.Perception.Snapshot.Forward.Distance <= EarlyLaneChangeDistance;
}

// It stands there for no reason that this one can see.
bool VehicleContext::HasIdleLead() const {
    return HasStandingLead() && !LeadInControlQueue(_bb.Perception.Snapshot.Forward);
}

bool VehicleContext::LaneChangeDesired() {
    if (HasIdleLead() && IsOnNarrowRoad()) {
        return false; // there is no lane to change into, and each refusal would put off the way round its lead
    }
    return RouteEndBlocked() || GraphLeadSlowEnoughToPass() || PassAbandoned() ||
           (_bb.Maneuver.KeepsLane && !HasCloseLead() && _bb.Vehicle.Speed >= 1);
}

bool VehicleContext::LeadWorthPassing(const PerceptionHit& lead) const {
    if (!_bb.Situation.LeadIsVehicleLike || MovingOpposite(lead)) {
        return false;
    }
    float ratio = OvertakeSpeedRatio;
    if (HeldBehindSlowLead()) {
        ratio = std::max(ratio, HeldOvertakeSpeedRatio);
    }
    if (PassTargetVehicleId != VehicleId::None && PassTargetVehicleId == lead.OtherVehicleId) {
        ratio = std::max(ratio, PassTargetSpeedRatio);
    }
    return _bb.Situation.LeadSpeed < ratio * _bb.Wishes.BaseCruiseSpeed;
}

float VehicleContext::PassTriggerDistance() const {
    const SituationState& situation = _bb.Situation;
    const float closing = std::max(_bb.Vehicle.Speed - situation.LeadSpeed, 0.0f);
    float trigger = std::max(OvertakeTriggerDistance, std::min(PassDecisionSeconds * closing, PassTriggerMax));
    if (situation.BlockerSpeed < standing) {
        trigger = std::max(trigger, std::min(BrakeNoticeDistance(StopGap), PassTriggerMax));
    }
    return HeldBehindSlowLead() ? std::max(trigger, HeldFollowRange()) : trigger;
}

float VehicleContext::GraphPassTriggerDistance() const {
    const float trigger = PassTriggerDistance();
    return _bb.Situation.BlockerSpeed < standing ? std::max(trigger, EarlyLaneChangeDistance) : trigger;
}

bool VehicleContext::GraphLeadSlowEnoughToPass() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    return lead.Has && LeadWorthPassing(lead) && lead.Distance < GraphPassTriggerDistance() && !GraphQueuedForControl();
}

// Who stands ahead of a red light without waiting for it is passed all the same.
bool VehicleContext::GraphQueuedForControl() const {
    if (_bb.Control.BlocksPass && _bb.Situation.BlockerSpeed >= standing) {
        return true;
    }
    return _bb.Control.PassBlocked && LeadInControlQueue(_bb.Perception.Snapshot.Forward);
}

bool VehicleContext::ControlInPassWindow(const PerceptionHit& lead) const {
    if (_bb.Control.StopAhead) {
        return true;
    }
    const float pass =
        std::max(EstimatePassTime() * _bb.Vehicle.Speed, lead.Distance + 2 * OwnLength() + 2 * PassPastClearance);
    const float window = std::min(BrakeNoticeDistance(StopGap) + pass, PassControlScanMax);
    Vector3 from = GetPosition();
    float walked = 0;
    for (int i = std::max(0, GetIndex()); i < static_cast<int>(GetRoute().size()); ++i) {
        walked += Distance(from, WaypointPos(i));
        from = WaypointPos(i);
        if (walked > window) {
            return false;
        }
        if (HasControlAt(GetRoute()[static_cast<std::size_t>(i)])) {
            return true;
        }
    }
    return false;
}

bool VehicleContext::LeadInQueue(const PerceptionHit& lead) {
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) && intent.Queued;
}

// Whether the first of those who stand there waits for a light or a junction.
bool VehicleContext::LeadInControlQueue(const PerceptionHit& lead) { return WaitsForControl(lead.OtherVehicleId); }

bool VehicleContext::WaitsForControl(VehicleId vehicle) {
    for (int i = 0; i < QueueWalkMax; ++i) {
        VehicleIntent intent;
        if (!VehicleIntentBoard::TryGetIntent(vehicle, intent)) {
            return false;
        }
        if (intent.ControlStop) {
            return true;
        }
        vehicle = intent.ForwardBlockerId;
    }
    return vehicle != VehicleId::None;
}

bool VehicleContext::PassAbandoned() const {
    return _bb.Maneuver.Overtaking && HasCloseLead() && Time::GetNow() > _bb.Pass.Deadline;
}

bool VehicleContext::BeginLaneChangeAttempt() {
    const double now = Time::GetNow();
    const bool isAllowed = LaneChangeAllowedHere(), isAbandoned = PassAbandoned();
    if (isAbandoned && _bb.Pass.RetryAfter < _bb.Pass.Deadline) {
        _bb.Pass.RetryAfter = now + PassRetryDelay;
    }
    if (isAllowed && !isAbandoned && TryBeginPass()) {
        return true;
    }
    if (isAllowed && RouteEndBlocked()) {
        const LaneSide side = PickOpenLaneSide();
        if (side == LaneSide::Unknown) {
            RefusalCooldown();
            return false;
        }
        _escapePending = true;
        IndicateLaneChange(side);
        return true;
    }
    const bool wantsHome = isAbandoned || (_bb.Maneuver.KeepsLane && !HasCloseLead() && _bb.Vehicle.Speed >= 1);
    return isAllowed && wantsHome && TryBeginReturn(isAbandoned);
}

void VehicleContext::IndicateLaneChange(LaneSide side) {
    _bb.Maneuver.PendingSide = side;
    _bb.Maneuver.IndicateUntil = Time::GetNow() + LaneChangeIndicateTime;
}

bool VehicleContext::TryBeginPass() {
    if (!GraphLeadSlowEnoughToPass() || Time::GetNow() < _bb.Pass.RetryAfter ||
        OvertakeTicket::IsPassing(_bb.Perception.Snapshot.Forward.OtherVehicleId) || !GraphPassCanStart()) {
        return false;
    }
    const LaneSide side = PickPassSide();
    if (side == LaneSide::Unknown) {
        return false;
    }
    _passPending = true;
    _bb.Pass.TriggerLatched = GraphPassTriggerDistance();
    IndicateLaneChange(side);
    OvertakeTicket::Claim(GetVehicleId(), LaneChangeIndicateTime + 0.5f);
    return true;
}

bool VehicleContext::TryBeginReturn(bool isAbandoned) {
    const LaneSide home = Opposite(OvertakeSide);
    ManeuverState& maneuver = _bb.Maneuver;
    if ((!isAbandoned && maneuver.Overtaking && BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen)) ||
        LeadStandsInLane(home) || SideBlocked(home) || !RearApproachSafe(home, -1, true) ||
        !LaneClearBehind(home, -1, -1, {})) {
        RefusalCooldown();
        return false;
    }
    if (!HasLaneLinkAhead(home, false)) {
        maneuver.Overtaking = false; // it is home
        maneuver.LastLaneChangeTime = Time::GetNow();
        return false;
    }
    if (LaneClosedAhead(home)) {
        maneuver.LastLaneChangeTime = Time::GetNow();
        return false;
    }
    if (!isAbandoned && KerbLaneBlockedAhead(home)) {
        RefusalCooldown();
        return false;
    }
    IndicateLaneChange(home);
    return true;
}

VehicleContext::LaneChangeCommit VehicleContext::TickLaneChangeAttempt() {
    ManeuverState& maneuver = _bb.Maneuver;
    const double now = Time::GetNow();
    if (maneuver.PendingSide == LaneSide::Unknown) {
        return LaneChangeCommit::Done;
    }
    if (!MayLeaveRoute() || GetRoute().size() < 2 || !_query) {
        CancelLaneChangeAttempt();
        maneuver.LastLaneChangeTime = now;
        return LaneChangeCommit::Done;
    }
    if (now < maneuver.IndicateUntil) {
        return LaneChangeCommit::Indicating;
    }
    const LaneSide side = std::exchange(maneuver.PendingSide, LaneSide::Unknown);
    const bool isPass = std::exchange(_passPending, false), isEscape = std::exchange(_escapePending, false);
    const float clearance = isPass || isEscape ? PullOutClearance() : MergeBackClearance;
    const bool commits = IsLaneChangeStillWanted(isPass, isEscape) && LaneClearBehind(side, clearance, -1, {}) &&
                         LaneChangeAllowedHere() && !LeadStandsInLane(side) && !SideBlocked(side) &&
                         RearApproachSafe(side, -1, true) && TryLaneChange(side, isEscape);
    maneuver.LastLaneChangeTime = now;
    if (commits) {
        const bool getsPast = isPass || HasStandingLead(); // whatever it left the lane for
        maneuver.LaneChanged = true;
        maneuver.Overtaking = getsPast;
        RememberPass(getsPast, side);
    } else if (isPass) {
        OvertakeTicket::Release(GetVehicleId());
    }
    return LaneChangeCommit::Done;
}

bool VehicleContext::IsLaneChangeStillWanted(bool isPass, bool isEscape) const {
    if (isEscape) {
        return RouteEndBlocked();
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (isPass) {
        return lead.Has && LeadWorthPassing(lead) &&
               lead.Distance < std::max(GraphPassTriggerDistance(), _bb.Pass.TriggerLatched) &&
               !GraphQueuedForControl();
    }
    return PassAbandoned() || (!HasCloseLead() && _bb.Maneuver.KeepsLane);
}

// What the rest of the way past the lead needs to know of its beginning.
void VehicleContext::RememberPass(bool isPass, LaneSide side) {
    const double now = Time::GetNow();
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    _isDrivingBy = false;
    _bb.GraphPass.CommitTime = now;
    _bb.GraphPass.CommitPos = GetPosition();
    _bb.GraphPass.LanePoint = _bb.Wishes.Target;
    _bb.GraphPass.Axis = GetLaneForward();
    _bb.GraphPass.Side = isPass ? side : LaneSide::Unknown;
    _bb.GraphPass.LeadBody = isPass ? lead.Body : Ref<Body>();
    _bb.GraphPass.LeadHalfLen = isPass ? RearToCentre(lead) : 0;
    _bb.GraphPass.LeadHalfWidth = isPass ? HalfWidthToPass(lead) : 0;
    if (!isPass) {
        return;
    }
    _bb.Pass.LastLeadBody = lead.Body;
    _bb.Pass.LastLeadHalfWidth = _bb.GraphPass.LeadHalfWidth;
    BeginPassTimes();
}

// Driving by somebody beside its lane, it came upon somebody else who stands in it and has to be passed first.
bool VehicleContext::IsPassSpoilt(const PerceptionHit& lead) const {
    return _isDrivingBy && lead.Body && !(lead.Body == _bb.GraphPass.LeadBody) && HasIdleLead() &&
           !LeadStandsInLane(LaneSide::Left) && !LeadStandsInLane(LaneSide::Right);
}

// Whom it wanted to pass has come into the lane that it took for that: he is somebody to follow now.
bool VehicleContext::HasPassLeadPulledOut() const {
    return _bb.Maneuver.Overtaking && !_bb.FreePass.Overtaking && _bb.GraphPass.Side != LaneSide::Unknown &&
           BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen) &&
           std::abs(BesideRoute(_bb.GraphPass.LeadBody->GetObject().GetPosition())) < inLane;
}

// On its way out of a lane it may meet another one who stands there, or come by one in the next lane.
void VehicleContext::AdoptPassLead(const PerceptionHit& lead) {
    if (IsPassSpoilt(lead) || HasPassLeadPulledOut()) {
        _bb.Maneuver.Overtaking = false;
        RememberPass(false, LaneSide::Unknown);
        OvertakeTicket::Release(GetVehicleId());
        return;
    }
    if (_bb.FreePass.Overtaking || !HasStandingLead() || !lead.Body || IsBesideGraphPass(lead.Body) ||
        lead.Distance > PassTriggerMax ||
        Dot(lead.Heading, GetBodyForward()) < 0.7f) { // who crosses the road stands in no lane
        return;
    }
    const LaneSide itsSide = LeadStandsInLane(LaneSide::Left)    ? LaneSide::Left
                             : LeadStandsInLane(LaneSide::Right) ? LaneSide::Right
                                                                 : LaneSide::Unknown;
    Vector3 lane, way;
    if (itsSide == LaneSide::Unknown || !RoutePointAhead(lead.Distance + _bb.Vehicle.BumperAhead + 10, lane, way)) {
        return;
    }
    // He may only be on his way there, his tail still in the own lane, and beside that there may be something else.
    const float itsHalfWidth = HalfWidthToPass(lead);
    const float missing = BodyHalfWidth() + itsHalfWidth + PassLateralMargin -
                          std::abs(BesideRoute(lead.Body->GetObject().GetPosition()));
    const bool leavesRoom = StandsAskew(lead.Body) ? HasRoomPast(lead.Body, Opposite(itsSide))
                                                   : missing <= 0 || (_bb.Held.StillBlockedTime >= SqueezeWaitTime &&
                                                                      !OvertakeTicket::IsPassing(lead.OtherVehicleId) &&
                                                                      SqueezeClear(Opposite(itsSide), missing));
    if (!leavesRoom) {
        return;
    }
    _bb.Maneuver.Overtaking = true;
    RememberPass(true, Opposite(itsSide));
    _bb.GraphPass.LanePoint = lane;
    _bb.GraphPass.Axis = way;
    _isDrivingBy = true;
}

void VehicleContext::BeginPassTimes() {
    const double now = Time::GetNow();
    _bb.Held.WedgeBackupSpent = false;
    _bb.Pass.PullOutUntil = now + PullOutTime;
    _bb.Pass.Deadline = now + PassAbortTime;
    OvertakeTicket::Claim(GetVehicleId(), PassTicketTime);
    if (_hasController) {
        _controller->FlashPass(0.25f);
    }
}

void VehicleContext::CancelLaneChangeAttempt() {
    if (_bb.Maneuver.PendingSide == LaneSide::Unknown) {
        return;
    }
    _bb.Maneuver.PendingSide = LaneSide::Unknown;
    _escapePending = false;
    if (std::exchange(_passPending, false)) {
        OvertakeTicket::Release(GetVehicleId());
    }
}

bool VehicleContext::TryLaneChange(LaneSide side, bool leavingClosedLane) {
    const int size = static_cast<int>(GetRoute().size());
    if (side == LaneSide::Unknown || GetIndex() < 0 || GetIndex() >= size || !_hasController ||
        !TryPlanLaneWalk(side, _routeScratch, leavingClosedLane)) {
        return false;
    }
    Vector3 place;
    const int landing = _routeScratch.front();
    if (!leavingClosedLane && _query->TryGetWaypointPosition(landing, place) && HopPathBlocked(place)) {
        return false;
    }
    if (HasDestination()) {
        const bool isPlanned = PlanTo(GetDestination(), true, landing);
        AimAtRoute();
        return isPlanned;
    }
    _bb.Route.Waypoints.assign(_routeScratch.begin(), _routeScratch.end());
    _bb.Route.Complete = false;
    SetIndex(0);
    AimAtRoute();
    return true;
}

LaneSide VehicleContext::PickPassSide() {
    for (const LaneSide side : {OvertakeSide, Opposite(OvertakeSide)}) {
        if (!LeadStandsInLane(side) && PassSideSafe(side, -1) && HasLaneLinkAhead(side, true) &&
            !LaneClosedAhead(side) && PassLaneGains(side)) {
            return side;
        }
    }
    return LaneSide::Unknown;
}

// Half way out of its lane, it may have somebody of the next one before it.
bool VehicleContext::LeadStandsInLane(LaneSide side) const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    return lead.Body && _bb.Situation.BlockerSpeed < standing &&
           BesideRoute(lead.Body->GetObject().GetPosition()) * SignOf(side) > besideLane;
}

LaneSide VehicleContext::PickOpenLaneSide() {
    for (const LaneSide side : {Opposite(OvertakeSide), OvertakeSide}) {
        if (!LeadStandsInLane(side) && OpenLaneUsable(side)) {
            return side;
        }
    }
    return LaneSide::Unknown;
}

void VehicleContext::RefusalCooldown() {
    double& last = _bb.Maneuver.LastLaneChangeTime;
    last = std::max(last, Time::GetNow() - LaneChangeCooldown + PassRefusalRetry);
}

bool VehicleContext::LaneClosedAhead(LaneSide side) {
    bool sawBlocked;
    if (FindLaneAnchor(side, sawBlocked, false, -engine::infinity) == noWaypoint) {
        return sawBlocked;
    }
    return !TryPlanLaneWalk(side, _laneProbeScratch, false);
}

bool VehicleContext::KerbLaneBlockedAhead(LaneSide kerb) const {
    const float range = Clamp(_bb.Wishes.BaseCruiseSpeed * MergeBackHoldSeconds, StopGap + 4, MergeBackLookAhead);
    float distance, speed;
    if (!AdjacentLaneLead(kerb, range, distance, speed)) {
        return false;
    }
    const bool isSlow = speed < _bb.Wishes.BaseCruiseSpeed * std::max(OvertakeSpeedRatio, HeldOvertakeSpeedRatio);
    return distance < StopGap + 4 || (isSlow && distance < (_bb.Wishes.BaseCruiseSpeed - speed) * MergeBackHoldSeconds);
}

float VehicleContext::RearToCentre(const PerceptionHit& lead) const {
    if (!lead.Body || !_hasController) {
        return 2.5f;
    }
    return std::max(Dot(lead.Body->GetObject().GetPosition() - lead.Point, GetBodyForward()), 1.0f);
}

// Who stands behind somebody and could pull out asks those in the next lane to let him in, until his nose is there.
void VehicleContext::AskForRoomToPass() {
    if (PassingStandingLead()) {
        const auto request = s_mergeRequests.find(GetVehicleId());
        if (request != s_mergeRequests.end() && GraphPassLateralGap() < OvertakeLaneOffset - 0.5f) {
            PostMergeRequest(request->second.Landing);
        }
        return;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (_bb.Vehicle.Speed > 0.5f || !lead.Has || _bb.Situation.BlockerSpeed > 0.5f || !MayLeaveRoute() ||
        !GraphLeadSlowEnoughToPass() || LeadInControlQueue(lead) || OvertakeTicket::IsPassing(lead.OtherVehicleId) ||
        !GraphPassCanStart() || !LaneChangeAllowedHere()) {
        return;
    }
    for (const LaneSide side : {OvertakeSide, Opposite(OvertakeSide)}) {
        bool sawBlocked;
        const int landing = FindLaneAnchor(side, sawBlocked, false, -engine::infinity);
        if (landing != noWaypoint && PassLaneGains(side)) {
            PostMergeRequest(landing);
            return;
        }
    }
}

} // namespace ai_vehicles
