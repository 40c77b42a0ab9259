// At junctions: lights, the contest for the right of way where there are none, and keeping the middle free.

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/traffic/control/ClaimPriority.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/IntersectionCoordinator.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/control/UncontrolledIntersection.h"

#include <algorithm>

namespace ai_vehicles {

using foundation::Request;
using traffic::ClaimPriority;
using traffic::IntersectionCoordinator;
using traffic::TrafficAgentKind;
using traffic::TrafficRuleSystem;

namespace {

constexpr float standing = 0.3f;         // m/s
constexpr float heldUp = 2.0f;           // m/s; then it stops even with its nose over the line
constexpr float overLine = 1.0f;         // metres, of its front wheels
constexpr float queuesBelow = 0.5f;      // m/s; a signal counts it as waiting
constexpr float sameMovement = 1.0f;     // metres by which entry and exit may differ
constexpr float unknownRadius = 12.0f;   // metres, of a junction without a box
constexpr float comfortableShare = 0.6f; // of the full brake
constexpr float yellowReaction = 0.1f;   // seconds

} // namespace

// Calls `visit` with the index, the waypoint and the distance to it until that returns false: for at least
// `ControlLookahead` waypoints, and all within the braking distance.
template <class Visit>
void VehicleContext::ScanForControls(Visit&& visit) const {
    const std::vector<int>& route = GetRoute();
    const float scan = _query ? BrakeNoticeDistance(GetStopLineGap()) : 0.0f;
    const int end = std::min(static_cast<int>(route.size()), GetIndex() + std::max(ControlLookahead, 1));
    Vector3 last = GetPosition();
    float walked = 0;
    for (int i = GetIndex(); i < static_cast<int>(route.size()) && (i < end || walked < scan); ++i) {
        const Vector3 position = WaypointPos(i);
        walked += Distance(last, position);
        last = position;
        if (!visit(i, route[static_cast<std::size_t>(i)], walked)) {
            return;
        }
    }
}

bool VehicleContext::HasControlAt(int waypoint) {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    return rules && rules->TryGetControl(waypoint);
}

bool VehicleContext::IsAtJunction() const {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    return _bb.Control.CurrentBox ||
           (rules && rules->TryGetIntersectionBoxAhead(GetPosition(), GetBodyForward(), IntersectionLookahead));
}

// --- Lights and crossings ---

NodeStatus VehicleContext::ObeyTrafficControl() {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    if (GetRoute().size() < 2 || !rules) {
        return NodeStatus::Success;
    }
    bool seesDecidedSignal = false;
    ScanForControls([&](int index, int waypoint, float /*distance*/) {
        const Vector3 line = WaypointPos(index);
        const char* reason = HasToStopAt(*rules, waypoint, line)     ? "traffic control"
                             : IsShutInBeyondZebra(*rules, waypoint) ? "keeps the zebra free"
                                                                     : nullptr;
        seesDecidedSignal |= waypoint == _decidedSignal;
        if (reason) {
            WaitAt(line, reason);
        }
        return !reason;
    });
    if (!seesDecidedSignal) {
        _decidedSignal = noWaypoint;
    }
    StayAtLineJustPassed(*rules);
    ReportSignalDemand(*rules);
    return NodeStatus::Success;
}

// Somebody has held it up with its front wheels on the line, and meanwhile the light has changed.
void VehicleContext::StayAtLineJustPassed(TrafficRuleSystem& rules) {
    if (_bb.Vehicle.Speed >= heldUp || GetIndex() < 1) {
        return;
    }
    const int passed = GetRoute()[static_cast<std::size_t>(GetIndex()) - 1];
    const Vector3 line = WaypointPos(GetIndex() - 1);
    if (rules.TryGetControl(passed).As<traffic::TrafficSignal>() && AheadOf(passed) > -overLine &&
        HasToStopAt(rules, passed, line)) {
        WaitAt(line, "traffic control");
    }
}

// At yellow a driver makes up his mind: who can stop in comfort stops, the others go through.
bool VehicleContext::HasToStopAt(TrafficRuleSystem& rules, int waypoint, Vector3 line) {
    traffic::TrafficRuleResult rule;
    rules.TryEvaluate(waypoint, TrafficAgentKind::Vehicle, rule);
    const bool hasYellow = rule.ControlType == traffic::TrafficControlType::Signal ||
                           rule.ControlType == traffic::TrafficControlType::Crosswalk;
    if (!rule.HasControl || !hasYellow) {
        return rule.RequiresStop();
    }
    if (rule.Phase == traffic::SignalPhase::Green) {
        if (_decidedSignal == waypoint) {
            _decidedSignal = noWaypoint;
        }
        return false;
    }
    const float brake = std::max(BrakingDeceleration(), 1.0f);
    const float needed =
        _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * comfortableShare * brake) + _bb.Vehicle.Speed * yellowReaction;
    const float toLine = Dot(line - GetPosition(), GetBodyForward());
    const bool canStop = needed < toLine + (_bb.Vehicle.Speed < heldUp ? overLine : -GetStopLineGap());
    if (rule.Phase == traffic::SignalPhase::Yellow && _decidedSignal != waypoint) {
        _decidedSignal = waypoint;
        _goesOnYellow = !canStop;
    }
    _goesOnYellow &= !canStop; // somebody has held it up meanwhile
    return _decidedSignal != waypoint || !_goesOnYellow;
}

// Those beyond a zebra wait, so that this one would stand on it, and people would have to walk round him.
bool VehicleContext::IsShutInBeyondZebra(TrafficRuleSystem& rules, int waypoint) const {
    constexpr float halfZebra = 2.0f; // metres along the road
    const Ref<traffic::Crosswalk> zebra = rules.TryGetControl(waypoint).As<traffic::Crosswalk>();
    if (!zebra || !_hasSensor || InOpposingHalf() || IsInTightPass()) {
        return false;
    }
    const float toZebra = DistXZ(_sensor->GetFrontOrigin(), zebra->GetObject().GetPosition());
    const float need = toZebra + halfZebra + OwnLength() + StopGap;
    float distance, speed;
    engine::Hit lead;
    if (!LaneLeadAlongRoute(0, need, false, distance, speed, lead) || distance < toZebra) {
        return false;
    }
    const float rollsOn = speed * std::abs(speed) / (2 * comfortableShare * std::max(BrakingDeceleration(), 1.0f));
    return distance + rollsOn < need && WaitsForControl(FindVehicleId(*lead.body));
}

// The line of a signal or a zebra is behind it only once the vehicle is past it: else who is held up right before it
// wouldn't see any more that the light has changed.
bool VehicleContext::IsStopHeld(int waypoint) const {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    traffic::TrafficRuleResult rule;
    return rules && rules->TryEvaluate(waypoint, TrafficAgentKind::Vehicle, rule) &&
           (rule.ControlType == traffic::TrafficControlType::Signal ||
            rule.ControlType == traffic::TrafficControlType::Crosswalk || rule.RequiresStop());
}

void VehicleContext::ReportSignalDemand(TrafficRuleSystem& rules) {
    const double now = engine::Time::GetNow();
    if (now < _nextDemandReport || !EnsureQuery()) {
        return;
    }
    _nextDemandReport = now + SignalDemandInterval;
    Vector3 last = GetPosition();
    float walked = 0;
    for (int i = GetIndex(); i < static_cast<int>(GetRoute().size()); ++i) {
        walked += Distance(last, WaypointPos(i));
        last = WaypointPos(i);
        if (walked > SignalDemandRange) {
            return;
        }
        const int waypoint = GetRoute()[static_cast<std::size_t>(i)];
        if (rules.TryGetControl(waypoint).As<traffic::TrafficSignal>()) {
            rules.ReportStopLineDemand(waypoint, GetAgentId(), walked, _bb.Vehicle.Speed < queuesBelow, false);
            return;
        }
    }
}

float VehicleContext::GetStopLineGap() const { return ControlStopGap + _bb.Vehicle.BumperAhead; }

// With the nose before the line. That runs across the road: it holds whoever is beside his lane to pass somebody, too.
void VehicleContext::WaitAt(Vector3 line, const char* reason) {
    const Vector3 right = GetBodyRight();
    line += right * engine::Clamp(Dot(GetPosition() - line, right), -OvertakeLaneOffset, OvertakeLaneOffset);
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, line, GetStopLineGap(), reason));
    if (HeldAtStopLine(line, GetStopLineGap())) {
        _bb.Recovery.StopIsControl = true;
    }
}

bool VehicleContext::HeldAtStopLine(Vector3 stopPosition, float gap) const {
    return Distance(GetPosition(), stopPosition) <= ControlWaitSlack + gap;
}

// --- Junctions without lights ---

NodeStatus VehicleContext::GiveWay() {
    _bb.Control.GiveWayHoldWaypoint = noWaypoint;
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    if (GetRoute().size() < 2 || !rules) {
        LeaveContest();
        return NodeStatus::Success;
    }
    Ref<traffic::UncontrolledIntersection> junction;
    int entry = noWaypoint;
    int entryIndex = 0;
    ScanForControls([&](int index, int waypoint, float /*distance*/) {
        junction = rules->TryGetControl(waypoint).As<traffic::UncontrolledIntersection>();
        entry = waypoint;
        entryIndex = index;
        return !junction;
    });
    if (!junction) {
        if (!IsStillInContest()) {
            LeaveContest();
        }
        return NodeStatus::Success;
    }
    if (junction != _bb.Control.Contesting) {
        LeaveContest();
        JoinContest(*junction);
    }
    ResolveJunctionMovement(*junction, entry, entryIndex);
    RefreshClaim();
    if (IsClaimConfirmed(*junction)) {
        WatchRightOfWay();
        return NodeStatus::Success;
    }
    _priorityStuckSince = -1;
    _bb.Control.GiveWayHoldWaypoint = entry;
    if (Vector3 line; _query && _query->TryGetWaypointPosition(entry, line)) {
        WaitAt(line, "gives way");
    }
    return NodeStatus::Success;
}

// While its nose or tail is inside.
bool VehicleContext::IsStillInContest() const {
    const Ref<IntersectionCoordinator> box =
        _bb.Control.Contesting ? _bb.Control.Contesting->GetCoordinator() : nullptr;
    if (!box) {
        return false;
    }
    const TrafficControlState& control = _bb.Control;
    const float radius =
        std::max(box->GetRadius(), control.HasMovementEntry ? DistXZ(box->GetCenter(), control.MovementEntry) : 0.0f);
    const Vector3 rear = _hasController ? _controller->GetObject().GetPosition() * 2 - GetPosition() : GetPosition();
    return DistXZ(box->GetCenter(), GetPosition()) <= radius || DistXZ(box->GetCenter(), rear) <= radius;
}

void VehicleContext::JoinContest(traffic::UncontrolledIntersection& junction) {
    _bb.Control.Contesting = &junction;
    _bb.Control.ArrivalTime = engine::Time::GetNow();
    _bb.Control.ArrivedAtEntry = false;
    if (!_contestReceiver) {
        _contestReceiver = std::make_unique<foundation::RequestReceiver>(
            [this](const Request& request) { return ConfirmClaim(request); });
    }
    RebuildClaim();
    junction.Contest.AddReceiver(_contestReceiver.get());
}

void VehicleContext::LeaveContest() {
    if (_bb.Control.Contesting && _contestReceiver) {
        _bb.Control.Contesting->Contest.RemoveReceiver(_contestReceiver.get());
    }
    _bb.Control.Contesting = nullptr;
    _priorityStuckSince = -1;
}

// From its entry to where the route leaves the junction again.
void VehicleContext::ResolveJunctionMovement(const traffic::UncontrolledIntersection& junction, int entryWaypoint,
                                             int entryIndex) {
    TrafficControlState& control = _bb.Control;
    Vector3 entry;
    control.HasMovementEntry = _query && _query->TryGetWaypointPosition(entryWaypoint, entry);
    if (!control.HasMovementEntry) {
        control.MovementExit = control.MovementEntry;
        return;
    }
    control.MovementEntry = control.MovementExit = entry;
    const Vector3 center = junction.GetObject().GetPosition();
    const Ref<IntersectionCoordinator> box = junction.GetCoordinator();
    const float radius = box ? box->GetRadius() + 2 : unknownRadius;
    bool wasInside = DistXZ(center, entry) <= radius;
    for (int i = std::max(entryIndex, 0) + 1; i < static_cast<int>(GetRoute().size()); ++i) {
        const bool isInside = DistXZ(center, WaypointPos(i)) <= radius;
        if (wasInside && !isInside) {
            control.MovementExit = WaypointPos(i);
            return;
        }
        wasInside |= isInside;
    }
}

void VehicleContext::RefreshClaim() {
    TrafficControlState& control = _bb.Control;
    const bool arrives = !control.ArrivedAtEntry && control.HasMovementEntry &&
                         Distance(GetPosition(), control.MovementEntry) <= GiveWayArriveDistance;
    if (arrives) {
        control.ArrivedAtEntry = true;
        control.ArrivalTime = engine::Time::GetNow();
    }
    if (arrives || _claimHasEntry != control.HasMovementEntry ||
        Distance(_claimEntry, control.MovementEntry) > sameMovement ||
        Distance(_claimExit, control.MovementExit) > sameMovement) {
        RebuildClaim();
    }
}

ClaimPriority VehicleContext::GetClaim() const {
    const TrafficControlState& control = _bb.Control;
    return {control.ArrivalTime,
            GetAgentId(),
            control.ArrivedAtEntry,
            control.MovementEntry,
            control.MovementExit,
            control.HasMovementEntry,
            _bb.Control.Contesting && _bb.Control.Contesting->IsSideStreet(control.MovementEntry)};
}

void VehicleContext::RebuildClaim() {
    _claimEntry = _bb.Control.MovementEntry;
    _claimExit = _bb.Control.MovementExit;
    _claimHasEntry = _bb.Control.HasMovementEntry;
    _claimRequest = {.Type = "GiveWay", .Parameters = GetClaim(), .Sender = _contestReceiver.get()};
}

// All others there must agree.
bool VehicleContext::IsClaimConfirmed(traffic::UncontrolledIntersection& junction) const {
    return std::ranges::all_of(junction.Contest.receivers, [this](const Ref<foundation::IReceiver>& receiver) {
        return !receiver || receiver.GetId() == _contestReceiver->GetId() || receiver->ConfirmRequest(_claimRequest);
    });
}

bool VehicleContext::ConfirmClaim(const Request& request) const {
    const auto* other = std::any_cast<ClaimPriority>(&request.Parameters);
    return other && (!ClaimPriority::Conflicts(*other, GetClaim()) || other->IsHigherThan(GetClaim()));
}

// Who may go and doesn't ranks behind the others after a while.
void VehicleContext::WatchRightOfWay() {
    const double now = engine::Time::GetNow();
    if (_bb.Vehicle.Speed >= standing) {
        _priorityStuckSince = -1;
    } else if (_priorityStuckSince < 0) {
        _priorityStuckSince = now;
    } else if (now - _priorityStuckSince > GiveWayDeadlockTime) {
        _bb.Control.ArrivalTime = now;
        RebuildClaim();
        _priorityStuckSince = -1;
    }
}

bool VehicleContext::InOpposingHalf() const {
    Vector3 point;
    Vector3 direction;
    if (!RoutePointAhead(0, point, direction)) {
        return false;
    }
    const float right = Dot(GetPosition() - point, RightOf(direction));
    return right * SignOf(OvertakeSide) > OvertakeLaneOffset * 0.5f;
}

// --- The middle of a junction ---

void VehicleContext::LeaveBox() {
    if (_bb.Control.CurrentBox) {
        _bb.Control.CurrentBox->Release(GetAgentId());
    }
    _bb.Control.CurrentBox = nullptr;
}

// Nobody drives in who can't drive out.
NodeStatus VehicleContext::IntersectionSpace() {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    const Vector3 forward = Flat(GetBodyForward());
    if (!_hasController || !rules || forward.SquareLength() <= 1e-4f) {
        return NodeStatus::Success;
    }
    if (const Ref<IntersectionCoordinator> box = rules->TryGetIntersectionBoxAt(GetPosition());
        box != _bb.Control.CurrentBox) {
        LeaveBox();
        _bb.Control.CurrentBox = box;
    }
    if (_bb.Control.CurrentBox) {
        _bb.Control.CurrentBox->Report(GetAgentId(), GetPosition(), _bb.Vehicle.Speed, engine::Time::GetNow());
        return NodeStatus::Success;
    }

    const Vector3 way = forward.Normalized();
    const float lookahead = std::max(IntersectionLookahead, BrakeNoticeDistance(GetStopLineGap()));
    const Ref<IntersectionCoordinator> box = rules->TryGetIntersectionBoxAhead(GetPosition(), way, lookahead);
    if (!box) {
        return NodeStatus::Success;
    }
    const Vector3 exit = box->GetCenter() + way * box->GetRadius();
    const bool isLeadInTheWay =
        _bb.Situation.LeadIsVehicleLike && _bb.Situation.LeadSpeed < 1 &&
        _bb.Perception.Snapshot.Forward.Distance < Distance(GetPosition(), exit) + StopGap &&
        !HitOffPath(_bb.Perception.Snapshot.Forward.Point, _bb.Perception.Snapshot.Forward.Distance, -1);
    if (isLeadInTheWay || box->ExitBlocked(GetAgentId(), GetPosition(), exit)) {
        const Vector3 edge = box->GetCenter() - way * box->GetRadius();
        WaitAt({edge.x, GetPosition().y, edge.z}, "keeps the junction free");
    }
    return NodeStatus::Success;
}

} // namespace ai_vehicles
