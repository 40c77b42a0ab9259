/*
 * Handles closed road in two passes over the same route and blackboard. ClosurePass gives a
 * vehicle whose route ends before closed waypoints a destination beyond them, watches that leg
 * until it is passed, given up or replaced, and waits a while after a failure. ClosureSpeed looks
 * for closed lanes ahead, submits speed caps and stops to the arbiter, and holds the vehicle where
 * its only way on is a lane step. Vehicles deal with each other through MergeRequests: a held one
 * posts where it wants to land, and one that drives there stops short or falls behind for it.
 */
#include "game/ai_vehicles/brain/Closures.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ai_vehicles {

using engine::infinity;

void Closures::Reset() {
    _closureRetryAt = 0;
    _closureHopelessBase = 0;
    _standsThereSince.reset();
    _courteousTo = VehicleId::None;
    WithdrawMergeRequest();
}

// --- Another way round ---

NodeStatus Closures::ClosurePass() {
    // A leg under way is only watched. A new one starts no sooner than the retry time, and not
    // while an agenda holds the vehicle or reverses it.
    if (_route.OnClosureLeg()) {
        TickClosureLeg();
    } else if (engine::Time::GetNow() >= _closureRetryAt && !_bb.Agenda.HoldActive && !_bb.Agenda.ReverseActive &&
               (RouteEndBlocked() || DeadEndStub())) {
        StartClosureLeg();
    }
    return NodeStatus::Success;
}

// Whether nothing open leads on from the end of a walk.
bool Closures::WalkEndsBlocked(const std::vector<int>& walk) const {
    // The walk needs at least one waypoint, since back() of an empty vector is undefined.
    const int end = walk.back();
    const int before = walk.size() > 1 ? walk[walk.size() - 2] : noWaypoint;
    bool hasClosed = false;
    for (const traffic::RuntimeWaypointEdge& edge : _route.GetEdges(end)) {
        if (edge.toGlobalId == before || edge.toGlobalId == end) {
            continue;
        }
        if (int tags;
            !_route.GetQuery()->TryGetWaypointTags(edge.toGlobalId, tags) || !_route.NodeClosed(edge.toGlobalId)) {
            return false;
        }
        hasClosed = true;
    }
    // Still false when nothing but the way back leads from the end: that is a plain dead end, not
    // a closure. At least one closed edge has to be there.
    return hasClosed;
}

bool Closures::RouteEndBlocked() const {
    return !_route.HasDestination() && _route.GetWaypoints().size() >= 2 && _route.GetQuery() &&
           WalkEndsBlocked(_route.GetWaypoints());
}

// The same question for a route of a single waypoint, which RouteEndBlocked leaves out. Such a
// vehicle has no route to slow down on, but ClosurePass still looks for a way round for it.
bool Closures::DeadEndStub() const {
    return !_route.HasDestination() && _route.GetWaypoints().size() == 1 && _route.GetQuery() &&
           WalkEndsBlocked(_route.GetWaypoints());
}

void Closures::StartClosureLeg() {
    const int goal = FindClosureGoal();
    if (goal < 0) {
        FailClosure("no open road past the closure");
        return;
    }
    _bb.Closure.Goal = goal;
    if (!_planner.PlanTo(goal, true, _route.GetCurrentWaypoint())) {
        _bb.Closure.Goal = noWaypoint;
        FailClosure("no path round the closure");
        TellIfItWaits();
        return;
    }
    _planner.PlaceHopsClear();
    // Hopeless time may have run up before the leg began, and only what comes on top counts
    // against it: with 12 s here and a give-up time of 20, TickClosureLeg gives up at 32.
    _closureHopelessBase = _bb.Recovery.HopelessTime;
    _bb.Closure.PassStatus = engine::Format("leg to {0}, {1} lane steps", goal, _bb.Route.LaneSteps.size());
}

// Most vehicles turn off or are gone before they have to halt there.
void Closures::TellIfItWaits() {
    constexpr float reach = 20.0f;  // metres from the end of the road
    constexpr double patience = 10; // seconds
    const double now = engine::Time::GetNow();
    const bool stands = _bb.Vehicle.Speed < 0.1f && Distance(_own.GetPosition(), _route.GetEnd()) < reach;
    // The first call that finds it standing only starts the clock, because value_or(now) makes the
    // wait 0. Calls come from failed plans, a retry delay apart, so the warning may come later
    // than the patience says.
    if (!stands) {
        _standsThereSince.reset();
    } else if (now - _standsThereSince.value_or(now) >= patience) {
        TellOfClosure(_route.GetEnd());
    } else if (!_standsThereSince) {
        _standsThereSince = now;
    }
}

void Closures::TellOfClosure(Vector3 place) {
    // Places are rounded to whole metres, so 11.8 and 12.3 are the same one. The set is shared by
    // all vehicles, and a place is logged only when it is new there.
    if (s_told.emplace(engine::RoundToInt(place.x), engine::RoundToInt(place.z)).second) {
        engine::Log::Warning(engine::Format(
            "[VehicleContext] nobody gets past what is closed behind {0:F0}, {1:F0}: they wait.", place.x, place.z));
    }
}

void Closures::FailClosure(const std::string& why) {
    _bb.Closure.PassStatus = why;
    // Until then ClosurePass doesn't try again, which keeps it from scanning and planning on every
    // tick while nothing has changed.
    _closureRetryAt = engine::Time::GetNow() + _settings.ClosureRetryDelay;
}

void Closures::EndClosureLeg() {
    _bb.Closure.Goal = noWaypoint;
    _planner.ClearDestination();
}

void Closures::TickClosureLeg() {
    // This has to be asked first. The destination now belongs to somebody else, so only the goal
    // is forgotten, while the other two endings clear the destination as well.
    if (_bb.Route.Destination != _bb.Closure.Goal) { // somebody has sent it elsewhere
        _bb.Closure.Goal = noWaypoint;
        _bb.Closure.PassStatus = "-";
    } else if (_bb.Recovery.HopelessTime - _closureHopelessBase >= _settings.ClosureGiveUpTime) {
        EndClosureLeg();
        FailClosure("gave up: wedged");
    } else if (_route.GetIndex() >= static_cast<int>(_route.GetWaypoints().size()) - 2 && !_route.LaneStepAhead()) {
        // The leg is over from the last waypoint but one, so in a route of 12 from index 10 on,
        // unless a lane step is still ahead. The size is cast before the subtraction, as an
        // unsigned one would wrap round for a route of one.
        EndClosureLeg();
        _bb.Closure.PassStatus = "passed";
    }
}

int Closures::FindClosureGoal() {
    const std::vector<int>& route = _route.GetWaypoints();
    const int end = route.back();
    // In its own lane the closure is still to be met, hence false. From a lane beside the end the
    // walk counts open road at once, hence true below.
    if (const int goal = WalkPastClosure(end, route.size() > 1 ? route[route.size() - 2] : noWaypoint, false);
        goal >= 0) {
        return goal;
    }
    for (LaneSide side : {LaneSide::Left, LaneSide::Right}) {
        int beside;
        if (!_route.GetQuery()->TryGetAdjacentLaneWaypoint(end, side, beside)) {
            continue;
        }
        if (const int goal = WalkPastClosure(beside, noWaypoint, true); goal >= 0) {
            return goal;
        }
    }
    return noWaypoint;
}

// Straight on until enough open road lies behind the closure.
int Closures::WalkPastClosure(int from, int back, bool pastClosure) const {
    Vector3 position;
    if (!_route.GetQuery()->TryGetWaypointPosition(from, position)) {
        return noWaypoint;
    }
    Vector3 before;
    // When the waypoint behind has no position, the vehicle's own heading decides what straight on
    // means for the first step.
    Vector3 direction =
        _route.GetQuery()->TryGetWaypointPosition(back, before) ? position - before : _own.GetBodyForward();
    float openFor = 0;
    for (float walked = 0; walked < _settings.ClosureScanAhead;) {
        const int next = _route.StraightestSuccessor(from, back, direction);
        Vector3 nextPosition;
        if (next < 0 || !_route.GetQuery()->TryGetWaypointPosition(next, nextPosition)) {
            return noWaypoint;
        }
        const float step = Distance(position, nextPosition);
        // Each closed row starts the count again, so a short open gap between two closures is no
        // goal. With a clearance of 30 and steps of 12 m after the last closed row it counts 12,
        // 24, 36 and returns the third waypoint.
        if (RowClosed(next)) {
            pastClosure = true;
            openFor = 0;
        } else if (pastClosure) {
            openFor += step;
            if (openFor >= _settings.ClosureClearance) {
                return next;
            }
        }
        // At least 0.1 for each step, so that waypoints lying on one spot can't keep the loop
        // going for ever.
        walked += std::max(step, 0.1f);
        direction = nextPosition - position;
        position = nextPosition;
        back = from;
        from = next;
    }
    return noWaypoint;
}

bool Closures::HasClosedLaneBeside(int waypoint) const {
    int lane;
    return (_route.GetQuery()->TryGetAdjacentLaneWaypoint(waypoint, LaneSide::Left, lane) &&
            _route.NodeDisabled(lane)) ||
           (_route.GetQuery()->TryGetAdjacentLaneWaypoint(waypoint, LaneSide::Right, lane) &&
            _route.NodeDisabled(lane));
}

bool Closures::RowClosed(int waypoint) const { return _route.NodeClosed(waypoint) || HasClosedLaneBeside(waypoint); }

// --- Slower before it ---

Closures::ClosedLane Closures::ClosureAt(int waypoint) const {
    // Own goes before Beside. The last waypoint of a blocked route counts as Own even when it is
    // open itself, because nothing open follows it.
    const bool isBlockedEnd = !_route.HasDestination() && waypoint == _route.GetWaypoints().back() && RouteEndBlocked();
    return _route.NodeDisabled(waypoint) || isBlockedEnd ? ClosedLane::Own
           : HasClosedLaneBeside(waypoint)               ? ClosedLane::Beside
                                                         : ClosedLane::None;
}

void Closures::DistanceToClosure(float& own, float& beside) const {
    own = beside = -1;
    const auto note = [&](int waypoint, float distance) {
        const ClosedLane closed = ClosureAt(waypoint);
        float& found = closed == ClosedLane::Own ? own : beside;
        if (closed != ClosedLane::None && found < 0) {
            found = distance;
        }
    };
    const std::vector<int>& route = _route.GetWaypoints();
    const auto getId = [&route](int i) { return route[static_cast<std::size_t>(i)]; };
    // The two waypoints just behind count as distance 0, so the cap stays at its lowest until the
    // vehicle has left the closed lane that far behind. A distance of -1 means that none was
    // found, and the first one found is kept.
    for (int i = std::max(_route.GetIndex() - 2, 0); i < _route.GetIndex(); ++i) {
        note(getId(i), 0);
    }
    float distance = Distance(_own.GetPosition(), _route.WaypointPos(_route.GetIndex()));
    for (int i = _route.GetIndex();
         i < static_cast<int>(route.size()) && distance <= _settings.ClosureSlowScan && own < 0; ++i) {
        if (i > _route.GetIndex()) {
            // A lane step forced by the closure counts like a closed lane of its own, at the
            // distance of the waypoint before it, where it has to leave. With that waypoint at 25
            // m and the landing at 40, own becomes 25.
            const bool isForcedStep = _bb.Route.LaneSteps.contains(getId(i)) &&
                                      (_route.OnClosureLeg() || ClosureAt(getId(i)) != ClosedLane::None ||
                                       ClosureAt(getId(i - 1)) != ClosedLane::None);
            if (isForcedStep) {
                own = distance;
                return;
            }
            distance += Distance(_route.WaypointPos(i - 1), _route.WaypointPos(i));
        }
        note(getId(i), distance);
    }
}

float Closures::ApproachCap(float kmh, float distance) const {
    const float speed = kmh / 3.6f;
    // The speed from which it can still slow down to kmh over the distance. For 18 km/h, which is
    // 5 m/s, a deceleration of 2 and 50 m this is the root of 25 + 200, so 15 m/s. No closure
    // gives infinity, which drops out of the minimum.
    return distance < 0 ? infinity : std::sqrt(speed * speed + 2 * _settings.ClosureSlowDecel * distance);
}

NodeStatus Closures::ClosureSpeed() {
    _bb.Closure.SlowActive = false;
    const bool isOnRoute = _route.GetWaypoints().size() > 1 && _route.GetCurrentWaypoint() >= 0 && _route.GetQuery();
    float own = -1;
    float beside = -1;
    if (isOnRoute && (_route.GetQuery()->HasDisabledWaypoints() || RouteEndBlocked())) {
        DistanceToClosure(own, beside);
    }
    if (own >= 0 || beside >= 0) {
        // Once its own lane was closed, or it is on a closure leg, it keeps this mark after
        // changing lanes. The closed lane is then beside it, but it goes on at the speed for its
        // own lane until no closure is found any more.
        _closureChanger |= own >= 0 || _route.OnClosureLeg();
        const float besideKmh = _closureChanger ? _settings.ClosureSpeedKmh : _settings.ClosureBesideSpeedKmh;
        const float cap = std::min(ApproachCap(_settings.ClosureSpeedKmh, own), ApproachCap(besideKmh, beside));
        _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::LaneChange, cap, "closed lane"));
        _bb.Closure.SlowActive = true;
        if (_route.HasDestination()) {
            _planner.PlaceHopsClear();
            if (HoldForMandatoryHop()) {
                if (_bb.Closure.MandatoryHopHeldSince < 0) {
                    _bb.Closure.MandatoryHopHeldSince = engine::Time::GetNow();
                }
                // Leaves before YieldToMerger, so one who waits to change lane himself doesn't
                // hold back for others, and before the request is withdrawn below.
                return NodeStatus::Success;
            }
        }
    } else {
        _closureChanger = false;
    }
    // Runs once after a hold, whether it has got through or the closure is gone. Otherwise others
    // would go on making room for it while the request is fresh.
    if (_bb.Closure.MandatoryHopHeldSince >= 0) {
        WithdrawMergeRequest();
        _bb.Closure.MandatoryHopHeldSince = -1;
    }
    if (isOnRoute) {
        YieldToMerger();
    }
    return NodeStatus::Success;
}

// --- Merging ---

// Where the only way on is the lane beside, it waits at the takeoff until there is room.
bool Closures::HoldForMandatoryHop() {
    const std::size_t next = static_cast<std::size_t>(_route.GetIndex()) + 1;
    const int takeoff = _route.GetCurrentWaypoint();
    if (takeoff < 0 || next >= _route.GetWaypoints().size() ||
        !_bb.Route.LaneSteps.contains(_route.GetWaypoints()[next])) {
        return false;
    }
    const int landing = _route.GetWaypoints()[next];
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _route.GetQuery()->TryGetEdges(takeoff);
    // Any other open edge means that the hop isn't mandatory, and then it isn't held here. Without
    // known edges it can't tell and doesn't hold either.
    const bool hasOtherWay = edges && std::ranges::any_of(*edges, [&](const traffic::RuntimeWaypointEdge& edge) {
                                 return edge.toGlobalId != landing && !_route.NodeClosed(edge.toGlobalId);
                             });
    if (!edges || hasOtherWay) {
        return false;
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::LaneChange, _route.WaypointPos(_route.GetIndex()),
                                             _settings.ArriveDistance + HopHoldShort, // else it counts as reached
                                             "waits to change lane"));
    PostMergeRequest(landing);
    return true;
}

void Closures::PostMergeRequest(int landing) {
    if (_own.HasSensor()) {
        // The rear and the heading are those of this moment, so a request has to be posted again
        // as the vehicle moves. Both callers do that under the same vehicle id.
        MergeRequests::Post(_own.GetVehicleId(), {landing, _own.GetSensor()->GetRearOrigin(), _own.GetBodyForward()});
    }
}

void Closures::RepeatMergeRequest() {
    const auto& requests = MergeRequests::GetAll();
    if (const auto request = requests.find(_own.GetVehicleId()); request != requests.end()) {
        PostMergeRequest(request->second.landing);
    }
}

void Closures::WithdrawMergeRequest() { MergeRequests::Withdraw(_own.GetVehicleId()); }

bool Closures::InLaneOf(int landing) const {
    const std::vector<int>& route = _route.GetWaypoints();
    const int end = std::min(static_cast<int>(route.size()), _route.GetIndex() + MergeCourtesyScan);
    for (int i = _route.GetIndex(); i < end; ++i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        // After a lane step of its own it is no longer in this lane, so a landing from there on
        // doesn't concern it. A step onto the current waypoint is already being made and doesn't
        // count.
        if (i > _route.GetIndex() && _bb.Route.LaneSteps.contains(waypoint)) {
            return false;
        }
        if (waypoint == landing) {
            return true;
        }
    }
    return false;
}

// Of one who drives, unless it is soon past him.
bool Closures::FallsBehind(const MergeRequest& request, float gap) const {
    constexpr float slowest = 5.0f; // m/s: one who drives slower leaves them time to pass
    constexpr float soon = 3.0f;    // seconds
    constexpr float share = 0.7f;   // of his speed
    // The metres until it is wholly past him. With a gap of 2 m and two vehicles of 5 m that is
    // 12: at 12 m/s against his 9 it gains 9 m in three seconds and falls behind, at 14 it gains
    // 15 and drives on.
    const float past = gap + request.length + _own.OwnLength();
    if (request.speed < slowest || past < 0 || past < soon * (_bb.Vehicle.Speed - request.speed)) {
        return false;
    }
    _bb.Arbiter.Submit(
        DrivingIntent::SpeedCap(IntentPriority::LaneChange, share * request.speed, "falls behind somebody"));
    return true;
}

// Lets somebody in from beside its lane, when it can still stay behind him in comfort: else it drives on past him. It
// brakes no sooner than it has to, and doesn't change its mind then.
void Closures::YieldToMerger() {
    if (MergeRequests::GetAll().empty() || !_own.HasSensor() || _route.GetCurrentWaypoint() < 0) {
        return;
    }
    const VehicleId own = _own.GetVehicleId();
    for (const auto& [vehicle, request] : MergeRequests::GetAll()) {
        const bool isWaiting = vehicle == _courteousTo;
        if (vehicle == own || !request.IsFresh() || !InLaneOf(request.landing) ||
            (isWaiting && _courtesyTime > MergeCourtesyMaxWait)) {
            continue;
        }
        const float gap = Dot(request.rear - _own.GetSensor()->GetFrontOrigin(), _own.GetBodyForward());
        // Whoever it already lets in gets more leeway, with harder braking and any gap down to 0,
        // so that small changes don't flip the decision from tick to tick.
        const float braking = _settings.ClosureSlowDecel * (isWaiting ? 1.6f : 1.0f);
        // The way it has for stopping. With a gap of 20, a courtesy gap of 6, his speed 4 and a
        // braking of 2 this is 14 + 4 = 18 m. At 8 m/s it needs 16 and lets him in, at 9 it needs
        // 20.25 and doesn't stop for him.
        const float way = gap - MergeCourtesyGap + request.speed * request.speed / (2 * braking); // he drives on, too
        if (gap >= (isWaiting ? 0 : MergeCourtesyGap) && way >= _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * braking)) {
            _bb.Arbiter.Submit(DrivingIntent::StopAt(
                IntentPriority::LaneChange, _own.GetPosition() + _own.GetBodyForward() * way, 1, "lets somebody in"));
        } else if (!FallsBehind(request, gap)) {
            continue;
        }
        if (std::exchange(_courteousTo, vehicle) != vehicle) {
            _courtesyTime = 0;
        }
        if (_bb.Vehicle.Speed < 1) {
            _own.NoteControlStop();
            // Its patience only runs while it could drive on itself. Standing behind a lead that
            // stands too costs nothing, as letting him in isn't what holds it up.
            const bool mayDriveOn = _leads.RoadAheadClear() || OwnVehicle::BodyMoving(GetLead().Body);
            _courtesyTime += mayDriveOn ? _bb.TickDelta : 0;
        }
        // One at a time: the first who can be let in ends the search.
        return;
    }
}

} // namespace ai_vehicles
