/*
 * Decides before which line or junction the vehicle has to wait and says so through WaitAt, with a
 * place and a reason; the three behaviours themselves return Success on every path. Lights, zebras
 * and right of way are found by walking the route ahead, while the middle of a junction is looked
 * up by position and heading. Where there are no lights, vehicles settle the order among
 * themselves: each has a receiver at the junction, and one drives on once the others there confirm
 * its claim. What must last between ticks is in the blackboard's Control state, the choice made at
 * yellow and the cached claim.
 */
#include "game/ai_vehicles/brain/JunctionRules.h"

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/Layers.h"
#include "game/traffic/control/ClaimPriority.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/IntersectionCoordinator.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/control/UncontrolledIntersection.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ai_vehicles {

using foundation::Request;
using traffic::ClaimPriority;
using traffic::IntersectionCoordinator;
using traffic::TrafficAgentKind;
using traffic::TrafficRuleSystem;

namespace {

constexpr float standing = 0.3f;       // m/s
constexpr float heldUp = 2.0f;         // m/s; then it stops even with its nose over the line
constexpr float overLine = 1.0f;       // metres, of its front wheels
constexpr float queuesBelow = 0.5f;    // m/s; a signal counts it as waiting
constexpr float nearLine = 5.0f;       // metres
constexpr float handsOnAfter = 2.0f;   // seconds: whoever is held up inside lets others go first
constexpr float sameMovement = 1.0f;   // metres by which entry and exit may differ
constexpr float unknownRadius = 12.0f; // metres, of a junction without a box

} // namespace

void JunctionRules::Leave() {
    LeaveContest();
    LeaveBox();
}

// _yellow may keep its old value here, because HasToStopAt consults it just for the waypoint in
// _decidedSignal and starts it afresh when it enters a new waypoint there.
void JunctionRules::Reset() {
    Leave();
    _decidedSignal = noWaypoint;
}

// Calls `visit` with the index and the waypoint until that returns false: for at least `ControlLookahead` waypoints,
// and all within the braking distance.
template <class Visit>
void JunctionRules::ScanForControls(Visit&& visit) const {
    const std::vector<int>& route = _route.GetWaypoints();
    // Without a query the braking distance counts as 0, and the number of waypoints alone limits
    // the scan.
    const float scan = _route.GetQuery() ? _own.BrakeNoticeDistance(_own.GetStopLineGap()) : 0.0f;
    const int end =
        std::min(static_cast<int>(route.size()), _route.GetIndex() + std::max(_settings.ControlLookahead, 1));
    // The limits are tested after the visit, so the first waypoint beyond them is still looked at.
    // With the index at 10, a lookahead of 3 and a longer route, `end` is 13: after waypoint 12
    // the walk goes on only while the distance is below `scan`.
    _route.WalkAhead([&](int index, float distance) {
        return visit(index, route[static_cast<std::size_t>(index)]) && (index + 1 < end || distance < scan);
    });
}

bool JunctionRules::IsAtJunction() const {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    // CurrentBox is kept by IntersectionSpace, so the answer for a vehicle already inside is as
    // fresh as the last run of that.
    return _bb.Control.CurrentBox ||
           (rules && rules->TryGetIntersectionBoxAhead(_own.GetPosition(), _own.GetBodyForward(),
                                                       _settings.IntersectionLookahead));
}

// --- Lights and crossings ---

// People who are late on a zebra when the light has changed. A vehicle that has halted before it lets them reach the
// kerb; one that comes along brakes for those in its way.
static bool IsStillWalkedOn(Vector3 line, Vector3 forward) {
    constexpr Vector3 half{2.5f, 1, 3.5f}; // metres, of the lane behind the line
    std::array<engine::Ref<engine::Collider>, 1> walker;
    // The centre lies 3.5 + 0.5 = 4 m beyond the line, so the box reaches from 0.5 to 7.5 m behind
    // it, 5 m wide and 2 m high. One slot is enough for the result, as it matters just whether
    // somebody is there.
    return engine::Physics::OverlapBox(line + forward * (half.z + 0.5f) + Vector3{0, 1, 0}, half,
                                       engine::Quaternion::LookRotation(forward), walker,
                                       {.layers = foundation::MaskOf({foundation::Layer::Pedestrian})}) > 0;
}

NodeStatus JunctionRules::ObeyTrafficControl() {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    if (_route.GetWaypoints().size() < 2 || !rules) {
        return NodeStatus::Success;
    }
    constexpr float slow = 3.0f; // m/s
    const bool isSlow = _bb.Vehicle.Speed < slow;
    bool seesDecidedSignal = false;
    ScanForControls([&](int index, int waypoint) {
        const Vector3 line = _route.WaypointPos(index);
        // HasToStopAt comes first because it also keeps the decision at yellow up to date. The
        // first reason found ends the scan, so the vehicle waits at the nearest line that holds
        // it.
        const char* reason = HasToStopAt(*rules, waypoint, line)     ? "traffic control"
                             : IsShutInBeyondZebra(*rules, waypoint) ? "keeps the zebra free"
                             : isSlow && IsStopHeld(waypoint) && IsStillWalkedOn(line, _own.GetBodyForward())
                                 ? "lets people cross"
                                 : nullptr;
        // Must follow HasToStopAt: a decision taken in this very scan has to count as seen, or it
        // would be wiped below and the choice at yellow would start over at the next tick.
        seesDecidedSignal |= waypoint == _decidedSignal;
        if (reason) {
            _own.WaitAt(line, reason);
        }
        return !reason;
    });
    // Once the scan no longer meets the signal, its decision is void. This happens before
    // StayAtLineJustPassed, so a signal that has just dropped behind is judged without the old
    // decision, and a red light holds the vehicle there.
    if (!seesDecidedSignal) {
        _decidedSignal = noWaypoint;
    }
    StayAtLineJustPassed(*rules);
    ReportSignalDemand(*rules);
    return NodeStatus::Success;
}

// Somebody has held it up with its front wheels on the line, and meanwhile the light has changed.
void JunctionRules::StayAtLineJustPassed(TrafficRuleSystem& rules) {
    // At index 0 the route has no waypoint behind the vehicle that could be the line just passed.
    if (_bb.Vehicle.Speed >= heldUp || _route.GetIndex() < 1) {
        return;
    }
    const int passed = _route.GetWaypoints()[static_cast<std::size_t>(_route.GetIndex()) - 1];
    const Vector3 line = _route.WaypointPos(_route.GetIndex() - 1);
    // The line may lie up to 1 m behind; farther on the vehicle is taken to be past it and drives
    // on. Zebras are left out, since this asks for a TrafficSignal.
    if (rules.TryGetControl(passed).As<traffic::TrafficSignal>() && _route.AheadOf(passed) > -overLine &&
        HasToStopAt(rules, passed, line)) {
        _own.WaitAt(line, "traffic control");
    }
}

// At yellow the driver makes up his mind; without that he waits at red.
bool JunctionRules::HasToStopAt(TrafficRuleSystem& rules, int waypoint, Vector3 line) {
    traffic::TrafficRuleResult rule;
    rules.TryEvaluate(waypoint, TrafficAgentKind::Vehicle, rule);
    const bool hasYellow = rule.ControlType == traffic::TrafficControlType::Signal ||
                           rule.ControlType == traffic::TrafficControlType::Crosswalk;
    // Controls without a yellow phase leave nothing to decide, so their own verdict stands.
    if (!rule.HasControl || !hasYellow) {
        return rule.RequiresStop();
    }
    // Green ends the decision, so that the next yellow of the same signal is judged by the speed
    // and distance of that moment.
    if (rule.Phase == traffic::SignalPhase::Green) {
        if (_decidedSignal == waypoint) {
            _decidedSignal = noWaypoint;
        }
        return false;
    }
    if (rule.Phase == traffic::SignalPhase::Yellow && _decidedSignal != waypoint) {
        _decidedSignal = waypoint;
        _yellow = {};
    }
    // Whoever first meets the signal at red has no decision to carry out. One taken at yellow
    // outlasts the change to red, and the code below goes on asking _yellow.
    if (_decidedSignal != waypoint) {
        return true;
    }
    const float toLine = Dot(line - _own.GetPosition(), _own.GetBodyForward());
    // A crawling vehicle may still halt with its wheels up to 1 m over the line: at 1.5 m/s and
    // 0.4 m past it, the room is -0.4 + 1 = 0.6 m. A faster one has to fit its usual gap before
    // the line.
    const float room = toLine + (_bb.Vehicle.Speed < heldUp ? overLine : -_own.GetStopLineGap());
    const float braking = ComfortableBrakes * std::max(_own.BrakingDeceleration(), 1.0f);
    return !_yellow.GoesOn(YellowChoice::CanHaltIn(room, _bb.Vehicle.Speed, braking));
}

// Those beyond a zebra wait, so that it would come to stand on that, and people would have to walk round it.
bool JunctionRules::IsShutInBeyondZebra(TrafficRuleSystem& rules, int waypoint) const {
    constexpr float halfZebra = 2.0f; // metres along the road
    const Ref<traffic::Crosswalk> zebra = rules.TryGetControl(waypoint).As<traffic::Crosswalk>();
    if (!zebra || !_own.HasSensor() || _route.InOpposingHalf() || _tightPass.IsUnderWay()) {
        return false;
    }
    const float toZebra = DistXZ(_own.GetSensor()->GetFrontOrigin(), zebra->GetObject().GetPosition());
    // Measured from the front to where a lead must at least stand so that this vehicle fits in
    // behind the zebra. With 10 m to the zebra, a length of 4.5 m and a gap of 2 m that is 10 + 2
    // + 4.5 + 2 = 18.5 m.
    const float need = toZebra + halfZebra + _own.OwnLength() + _settings.StopGap;
    float distance, speed;
    engine::Hit lead;
    // A lead on this side of the zebra is no concern here, as the vehicle comes to stand behind it
    // before it gets there.
    if (!_leads.LaneLeadAlongRoute(0, need, false, distance, speed, lead) || distance < toZebra) {
        return false;
    }
    // The lead's braking distance, with the sign of its speed, so that one rolling backwards takes
    // room away. At 2 m/s² of braking, 4 m/s adds 16 / 4 = 4 m and -2 m/s takes off 1 m. The lower
    // limit of 1 keeps the divisor from reaching zero.
    const float rollsOn =
        speed * std::abs(speed) / (2 * ComfortableBrakes * std::max(_own.BrakingDeceleration(), 1.0f));
    return distance + rollsOn < need && Leads::WaitsForControl(FindVehicleId(*lead.body));
}

// The line of a signal or a zebra isn't reached before the vehicle is past it: a driver who is held up right there
// would no longer see that the light has changed.
bool JunctionRules::IsStopHeld(int waypoint) const {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    traffic::TrafficRuleResult rule;
    // Signals and zebras count at green as well; other controls count just while they demand a
    // stop.
    return rules && rules->TryEvaluate(waypoint, TrafficAgentKind::Vehicle, rule) &&
           (rule.ControlType == traffic::TrafficControlType::Signal ||
            rule.ControlType == traffic::TrafficControlType::Crosswalk || rule.RequiresStop());
}

bool JunctionRules::IsOpen(int waypoint) {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    traffic::TrafficRuleResult rule;
    // Where nothing can be evaluated, nobody is asked to stop, so a missing rule system or control
    // counts as open.
    return !rules || !rules->TryEvaluate(waypoint, TrafficAgentKind::Vehicle, rule) ||
           rule.Action == traffic::RuleAction::Proceed;
}

void JunctionRules::ReportSignalDemand(TrafficRuleSystem& rules) {
    const double now = engine::Time::GetNow();
    // A missing query returns before the next time is set, so the report is tried again at the
    // next tick instead of after a whole interval.
    if (now < _nextDemandReport || !_route.EnsureQuery()) {
        return;
    }
    _nextDemandReport = now + SignalDemandInterval;
    _route.WalkAhead([&](int index, float distance) {
        const int waypoint = _route.GetWaypoints()[static_cast<std::size_t>(index)];
        // Waypoints without a signal are stepped over while in range. The first signal gets the
        // report and ends the walk, so those behind it hear nothing yet.
        if (distance > SignalDemandRange || !rules.TryGetControl(waypoint).As<traffic::TrafficSignal>()) {
            return distance <= SignalDemandRange;
        }
        rules.ReportStopLineDemand(waypoint, _own.GetAgentId(), distance, _bb.Vehicle.Speed < queuesBelow, false);
        return false;
    });
}

// --- Junctions without lights ---

NodeStatus JunctionRules::GiveWay() {
    // Cleared first, so that each early return leaves no hold behind; it is set again below when
    // the claim isn't confirmed.
    _bb.Control.GiveWayHoldWaypoint = noWaypoint;
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    if (_route.GetWaypoints().size() < 2 || !rules) {
        LeaveContest();
        return NodeStatus::Success;
    }
    Ref<traffic::UncontrolledIntersection> junction;
    int entry = noWaypoint;
    int entryIndex = 0;
    // `entry` and `entryIndex` are overwritten at each visit and mean something only if `junction`
    // was found, since the walk stops right there.
    ScanForControls([&](int index, int waypoint) {
        junction = rules->TryGetControl(waypoint).As<traffic::UncontrolledIntersection>();
        entry = waypoint;
        entryIndex = index;
        return !junction;
    });
    // Counts standing time while no such junction lies ahead on the route, and starts from 0 once
    // it moves or meets the next line. ConfirmClaim reads it for a vehicle that is stuck beyond
    // its line.
    _stoodInsideFor = !junction && _bb.Vehicle.Speed < standing ? _stoodInsideFor + _bb.TickDelta : 0;
    if (!junction) {
        // Past its line the vehicle has nothing more to ask, but it stays registered until it is
        // clear, so that the others still need its consent.
        if (!IsStillInContest()) {
            LeaveContest();
        }
        return NodeStatus::Success;
    }
    if (junction != _bb.Control.Contesting) {
        LeaveContest();
        JoinContest(*junction);
    }
    // The order matters: JoinContest built the claim from the movement known before. The movement
    // for this junction has to be resolved and the claim brought up to date before the others are
    // asked.
    ResolveJunctionMovement(*junction, entry, entryIndex);
    RefreshClaim();
    if (IsClaimConfirmed(*junction)) {
        WatchRightOfWay();
        return NodeStatus::Success;
    }
    // Standing while giving way is no unused right of way, so that clock must not run here.
    _priorityStuckSince = -1;
    _bb.Control.GiveWayHoldWaypoint = entry;
    if (Vector3 line; _route.GetQuery() && _route.GetQuery()->TryGetWaypointPosition(entry, line)) {
        _own.WaitAt(line, "gives way");
    }
    return NodeStatus::Success;
}

// While its nose or tail is inside. Its route leads on from the line a little before it gets there.
bool JunctionRules::IsStillInContest() const {
    const Ref<IntersectionCoordinator> box =
        _bb.Control.Contesting ? _bb.Control.Contesting->GetCoordinator() : nullptr;
    if (!box) {
        return false;
    }
    const TrafficControlState& control = _bb.Control;
    const Vector3 toLine = control.MovementEntry - _own.GetPosition();
    if (control.HasMovementEntry && toLine.Length() < nearLine && Dot(toLine, _own.GetBodyForward()) > 0) {
        return true;
    }
    // Widened to the entry if that lies farther out, so that no gap opens between line and box:
    // with a box of 8 m and an entry 11 m from the centre, 11 m counts.
    const float radius =
        std::max(box->GetRadius(), control.HasMovementEntry ? DistXZ(box->GetCenter(), control.MovementEntry) : 0.0f);
    // The tail is the nose mirrored at the controller's position: a nose at 12 m and a middle at
    // 10 m along the road put it at 8 m.
    const Vector3 rear = _own.HasController() ? _own.GetController()->GetObject().GetPosition() * 2 - _own.GetPosition()
                                              : _own.GetPosition();
    return DistXZ(box->GetCenter(), _own.GetPosition()) <= radius || DistXZ(box->GetCenter(), rear) <= radius;
}

void JunctionRules::JoinContest(traffic::UncontrolledIntersection& junction) {
    _bb.Control.Contesting = &junction;
    // Provisional, until RefreshClaim notes the real arrival at the entry.
    _bb.Control.ArrivalTime = engine::Time::GetNow();
    _bb.Control.ArrivedAtEntry = false;
    // Made once and used for later junctions too. It captures `this`, so it must be taken off the
    // junction's list before this object goes. It has to exist before RebuildClaim, which enters
    // it as the sender.
    if (!_contestReceiver) {
        _contestReceiver = std::make_unique<foundation::RequestReceiver>(
            [this](const Request& request) { return ConfirmClaim(request); });
    }
    RebuildClaim();
    junction.Contest.AddReceiver(_contestReceiver.get());
}

void JunctionRules::LeaveContest() {
    if (_bb.Control.Contesting && _contestReceiver) {
        _bb.Control.Contesting->Contest.RemoveReceiver(_contestReceiver.get());
    }
    _bb.Control.Contesting = nullptr;
    _priorityStuckSince = -1;
}

// From its entry to where the route leaves the junction again.
void JunctionRules::ResolveJunctionMovement(const traffic::UncontrolledIntersection& junction, int entryWaypoint,
                                            int entryIndex) {
    TrafficControlState& control = _bb.Control;
    Vector3 entry;
    control.HasMovementEntry = _route.GetQuery() && _route.GetQuery()->TryGetWaypointPosition(entryWaypoint, entry);
    if (!control.HasMovementEntry) {
        control.MovementExit = control.MovementEntry;
        return;
    }
    // If the route ends before it leaves the junction, the exit stays equal to the entry.
    control.MovementEntry = control.MovementExit = entry;
    const Vector3 center = junction.GetObject().GetPosition();
    const Ref<IntersectionCoordinator> box = junction.GetCoordinator();
    const float radius = box ? box->GetRadius() + 2 : unknownRadius;
    // An exit needs a waypoint inside before it. With a radius of 12 m and waypoints 14, 9, 3 and
    // 15 m from the centre, the one at 14 is still the approach and the one at 15 is the exit.
    bool wasInside = DistXZ(center, entry) <= radius;
    for (int i = std::max(entryIndex, 0) + 1; i < static_cast<int>(_route.GetWaypoints().size()); ++i) {
        const bool isInside = DistXZ(center, _route.WaypointPos(i)) <= radius;
        if (wasInside && !isInside) {
            control.MovementExit = _route.WaypointPos(i);
            return;
        }
        wasInside |= isInside;
    }
}

void JunctionRules::RefreshClaim() {
    TrafficControlState& control = _bb.Control;
    const bool arrives = !control.ArrivedAtEntry && control.HasMovementEntry &&
                         Distance(_own.GetPosition(), control.MovementEntry) <= _settings.GiveWayArriveDistance;
    if (arrives) {
        control.ArrivedAtEntry = true;
        control.ArrivalTime = engine::Time::GetNow();
    }
    // Shifts of up to 1 m keep the cached claim, so it isn't rebuilt for small differences between
    // ticks.
    if (arrives || _claimHasEntry != control.HasMovementEntry ||
        Distance(_claimEntry, control.MovementEntry) > sameMovement ||
        Distance(_claimExit, control.MovementExit) > sameMovement) {
        RebuildClaim();
    }
}

ClaimPriority JunctionRules::GetClaim() const {
    const TrafficControlState& control = _bb.Control;
    return {control.ArrivalTime,
            _own.GetAgentId(),
            control.ArrivedAtEntry,
            control.MovementEntry,
            control.MovementExit,
            control.HasMovementEntry,
            _bb.Control.Contesting && _bb.Control.Contesting->IsSideStreet(control.MovementEntry)};
}

// Others are asked with this cached request, but ConfirmClaim answers them from a fresh GetClaim.
// Whoever changes the arrival time must therefore rebuild, or the vehicle would ask with one rank
// and answer with another.
void JunctionRules::RebuildClaim() {
    _claimEntry = _bb.Control.MovementEntry;
    _claimExit = _bb.Control.MovementExit;
    _claimHasEntry = _bb.Control.HasMovementEntry;
    _claimRequest = {.Type = "GiveWay", .Parameters = GetClaim(), .Sender = _contestReceiver.get()};
}

// All others there must agree.
bool JunctionRules::IsClaimConfirmed(traffic::UncontrolledIntersection& junction) const {
    // Skips empty entries and its own receiver, so a vehicle alone at the junction is confirmed at
    // once. The first refusal ends the round.
    return std::ranges::all_of(junction.Contest.receivers, [this](const Ref<foundation::IReceiver>& receiver) {
        return !receiver || receiver.GetId() == _contestReceiver->GetId() || receiver->ConfirmRequest(_claimRequest);
    });
}

bool JunctionRules::ConfirmClaim(const Request& request) const {
    const auto* other = std::any_cast<ClaimPriority>(&request.Parameters);
    const bool isHeldUpInside = _stoodInsideFor > handsOnAfter;
    // Parameters that hold no ClaimPriority are refused. Otherwise it agrees if it is stuck
    // inside, if the two movements don't conflict, or if the other ranks higher.
    return other &&
           (isHeldUpInside || !ClaimPriority::Conflicts(*other, GetClaim()) || other->IsHigherThan(GetClaim()));
}

// Unused right of way expires, to avoid deadlock.
void JunctionRules::WatchRightOfWay() {
    const double now = engine::Time::GetNow();
    if (_bb.Vehicle.Speed >= standing) {
        _priorityStuckSince = -1;
    } else if (_priorityStuckSince < 0) {
        // Runs while the claim is confirmed but the vehicle stands. With a limit of 6 s, one that
        // arrived at 100 and has stood since 103 gets a new arrival time shortly after 109, and
        // the clock starts over.
        _priorityStuckSince = now;
    } else if (now - _priorityStuckSince > _settings.GiveWayDeadlockTime) {
        _bb.Control.ArrivalTime = now;
        RebuildClaim();
        _priorityStuckSince = -1;
    }
}

// --- The middle of a junction ---

void JunctionRules::LeaveBox() {
    if (_bb.Control.CurrentBox) {
        _bb.Control.CurrentBox->Release(_own.GetAgentId());
    }
    _bb.Control.CurrentBox = nullptr;
}

// Nobody drives in who can't drive out.
NodeStatus JunctionRules::IntersectionSpace() {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    const Vector3 forward = Flat(_own.GetBodyForward());
    // A body pointing almost straight up or down leaves no usable heading once flattened, and it
    // is normalized below.
    if (!_own.HasController() || !rules || forward.SquareLength() <= 1e-4f) {
        return NodeStatus::Success;
    }
    // Also true when the vehicle has just left its box and `box` is null: the old one is released
    // before the new one is taken.
    if (const Ref<IntersectionCoordinator> box = rules->TryGetIntersectionBoxAt(_own.GetPosition());
        box != _bb.Control.CurrentBox) {
        LeaveBox();
        _bb.Control.CurrentBox = box;
    }
    // Whoever is already inside reports where it is and isn't told to wait here, for it has to get
    // out.
    if (_bb.Control.CurrentBox) {
        _bb.Control.CurrentBox->Report(_own.GetAgentId(), _own.GetPosition(), _bb.Vehicle.Speed,
                                       engine::Time::GetNow());
        return NodeStatus::Success;
    }

    const Vector3 way = forward.Normalized();
    const float lookahead = std::max(_settings.IntersectionLookahead, _own.BrakeNoticeDistance(_own.GetStopLineGap()));
    const Ref<IntersectionCoordinator> box = rules->TryGetIntersectionBoxAhead(_own.GetPosition(), way, lookahead);
    if (!box) {
        return NodeStatus::Success;
    }
    // The far edge straight ahead, whatever way the route turns inside.
    const Vector3 exit = box->GetCenter() + way * box->GetRadius();
    // A nearly standing lead blocks if it leaves no room beyond the far edge: with that edge 24 m
    // away and a gap of 2 m, one at 25 m does and one at 27 m doesn't.
    const bool isLeadInTheWay = _bb.Situation.LeadIsVehicleLike && _bb.Situation.LeadSpeed < 1 &&
                                GetLead().Distance < Distance(_own.GetPosition(), exit) + _settings.StopGap &&
                                !_leads.HitOffPath(GetLead().Point, GetLead().Distance, -1);
    if (isLeadInTheWay || box->ExitBlocked(_own.GetAgentId(), _own.GetPosition(), exit)) {
        const Vector3 edge = box->GetCenter() - way * box->GetRadius();
        _own.WaitAt({edge.x, _own.GetPosition().y, edge.z}, "keeps the junction free");
    }
    return NodeStatus::Success;
}

} // namespace ai_vehicles
