// Closed lanes: slower where one lies ahead, another way round when the route ends before one, and room for those who
// have to merge.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

namespace ai_vehicles {

using engine::infinity;

namespace {

constexpr float holdsBeforeTakeoff = 0.5f; // metres more than where the takeoff would count as reached

// Once for each place, however many come there.
void TellOfClosure(Vector3 place) {
    static std::set<std::pair<int, int>> told;
    if (told.emplace(engine::RoundToInt(place.x), engine::RoundToInt(place.z)).second) {
        engine::Log::Warning(engine::Format(
            "[VehicleContext] nobody gets past what is closed behind {0:F0}, {1:F0}: they wait.", place.x, place.z));
    }
}

} // namespace

// --- Another way round ---

NodeStatus VehicleContext::ClosurePass() {
    if (OnClosureLeg()) {
        TickClosureLeg();
    } else if (engine::Time::GetNow() >= _closureRetryAt && !_bb.Agenda.HoldActive && !_bb.Agenda.ReverseActive &&
               (RouteEndBlocked() || DeadEndStub())) {
        StartClosureLeg();
    }
    return NodeStatus::Success;
}

// Whether nothing open leads on from the end of a walk.
bool VehicleContext::WalkEndsBlocked(const std::vector<int>& walk) const {
    const int end = walk.back();
    const int before = walk.size() > 1 ? walk[walk.size() - 2] : noWaypoint;
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query->TryGetEdges(end);
    bool hasClosed = false;
    for (const traffic::RuntimeWaypointEdge& edge : edges ? *edges : std::vector<traffic::RuntimeWaypointEdge>()) {
        if (edge.toGlobalId == before || edge.toGlobalId == end) {
            continue;
        }
        if (int tags; !_query->TryGetWaypointTags(edge.toGlobalId, tags) || !NodeClosed(edge.toGlobalId)) {
            return false;
        }
        hasClosed = true;
    }
    return hasClosed;
}

bool VehicleContext::RouteEndBlocked() const {
    return !HasDestination() && GetRoute().size() >= 2 && _query && WalkEndsBlocked(GetRoute());
}

bool VehicleContext::DeadEndStub() const {
    return !HasDestination() && GetRoute().size() == 1 && _query && WalkEndsBlocked(GetRoute());
}

void VehicleContext::StartClosureLeg() {
    const int goal = FindClosureGoal();
    if (goal < 0) {
        FailClosure("no open road past the closure");
        return;
    }
    _bb.Closure.Goal = goal;
    if (!PlanTo(goal, true, GetCurrentWaypoint())) {
        _bb.Closure.Goal = noWaypoint;
        FailClosure("no path round the closure");
        TellOfClosure(WaypointPos(static_cast<int>(GetRoute().size()) - 1));
        return;
    }
    PlaceHopsClear();
    _closureHopelessBase = _bb.Recovery.HopelessTime;
    _bb.Closure.PassStatus = engine::Format("leg to {0}, {1} lane steps", goal, _bb.Route.LaneSteps.size());
}

void VehicleContext::FailClosure(const std::string& why) {
    _bb.Closure.PassStatus = why;
    _closureRetryAt = engine::Time::GetNow() + ClosureRetryDelay;
}

void VehicleContext::EndClosureLeg() {
    _bb.Closure.Goal = noWaypoint;
    ClearDestination();
}

void VehicleContext::TickClosureLeg() {
    if (_bb.Route.Destination != _bb.Closure.Goal) { // somebody has sent it elsewhere
        _bb.Closure.Goal = noWaypoint;
        _bb.Closure.PassStatus = "-";
    } else if (_bb.Recovery.HopelessTime - _closureHopelessBase >= ClosureGiveUpTime) {
        EndClosureLeg();
        FailClosure("gave up: wedged");
    } else if (GetIndex() >= static_cast<int>(GetRoute().size()) - 2 && !LaneStepAhead()) {
        EndClosureLeg();
        _bb.Closure.PassStatus = "passed";
    }
}

int VehicleContext::FindClosureGoal() {
    const std::vector<int>& route = GetRoute();
    const int end = route.back();
    if (const int goal = WalkPastClosure(end, route.size() > 1 ? route[route.size() - 2] : noWaypoint, false);
        goal >= 0) {
        return goal;
    }
    for (LaneSide side : {LaneSide::Left, LaneSide::Right}) {
        int beside;
        if (!_query->TryGetAdjacentLaneWaypoint(end, side, beside)) {
            continue;
        }
        if (const int goal = WalkPastClosure(beside, noWaypoint, true); goal >= 0) {
            return goal;
        }
    }
    return noWaypoint;
}

// Straight on until enough open road lies behind the closure.
int VehicleContext::WalkPastClosure(int from, int back, bool pastClosure) const {
    Vector3 position;
    if (!_query->TryGetWaypointPosition(from, position)) {
        return noWaypoint;
    }
    Vector3 before;
    Vector3 direction = _query->TryGetWaypointPosition(back, before) ? position - before : GetBodyForward();
    float openFor = 0;
    for (float walked = 0; walked < ClosureScanAhead;) {
        const int next = StraightestSuccessor(from, back, direction);
        Vector3 nextPosition;
        if (next < 0 || !_query->TryGetWaypointPosition(next, nextPosition)) {
            return noWaypoint;
        }
        const float step = Distance(position, nextPosition);
        if (RowClosed(next)) {
            pastClosure = true;
            openFor = 0;
        } else if (pastClosure) {
            openFor += step;
            if (openFor >= ClosureClearance) {
                return next;
            }
        }
        walked += std::max(step, 0.1f);
        direction = nextPosition - position;
        position = nextPosition;
        back = from;
        from = next;
    }
    return noWaypoint;
}

bool VehicleContext::HasClosedLaneBeside(int waypoint) const {
    int lane;
    return (_query->TryGetAdjacentLaneWaypoint(waypoint, LaneSide::Left, lane) && NodeDisabled(lane)) ||
           (_query->TryGetAdjacentLaneWaypoint(waypoint, LaneSide::Right, lane) && NodeDisabled(lane));
}

bool VehicleContext::RowClosed(int waypoint) const { return NodeClosed(waypoint) || HasClosedLaneBeside(waypoint); }

void VehicleContext::ResetClosurePass() {
    _closureRetryAt = 0;
    _closureHopelessBase = 0;
    _hopsPlacedSerial = -1;
    WithdrawMergeRequest();
}

// --- Slower before it ---

int VehicleContext::ClosureAt(int waypoint) const {
    const bool isBlockedEnd = !HasDestination() && waypoint == GetRoute().back() && RouteEndBlocked();
    return NodeDisabled(waypoint) || isBlockedEnd ? 2 : HasClosedLaneBeside(waypoint) ? 1 : 0;
}

void VehicleContext::DistanceToClosure(float& own, float& beside) const {
    own = beside = -1;
    const auto note = [&](int waypoint, float distance) {
        const int closure = ClosureAt(waypoint);
        float& found = closure == 2 ? own : beside;
        if (closure > 0 && found < 0) {
            found = distance;
        }
    };
    const std::vector<int>& route = GetRoute();
    const auto getId = [&route](int i) { return route[static_cast<std::size_t>(i)]; };
    for (int i = std::max(GetIndex() - 2, 0); i < GetIndex(); ++i) {
        note(getId(i), 0);
    }
    float distance = Distance(GetPosition(), WaypointPos(GetIndex()));
    for (int i = GetIndex(); i < static_cast<int>(route.size()) && distance <= ClosureSlowScan && own < 0; ++i) {
        if (i > GetIndex()) {
            const bool isForcedStep = _bb.Route.LaneSteps.contains(getId(i)) &&
                                      (OnClosureLeg() || ClosureAt(getId(i)) != 0 || ClosureAt(getId(i - 1)) != 0);
            if (isForcedStep) {
                own = distance;
                return;
            }
            distance += Distance(WaypointPos(i - 1), WaypointPos(i));
        }
        note(getId(i), distance);
    }
}

float VehicleContext::ApproachCap(float kmh, float distance) const {
    const float speed = kmh / 3.6f;
    return distance < 0 ? infinity : std::sqrt(speed * speed + 2 * ClosureSlowDecel * distance);
}

NodeStatus VehicleContext::ClosureSpeed() {
    _bb.Closure.SlowActive = false;
    const bool isOnRoute = GetRoute().size() > 1 && GetCurrentWaypoint() >= 0 && _query;
    float own = -1;
    float beside = -1;
    if (isOnRoute && (_query->HasDisabledWaypoints() || RouteEndBlocked())) {
        DistanceToClosure(own, beside);
    }
    if (own >= 0 || beside >= 0) {
        _closureChanger |= own >= 0 || OnClosureLeg();
        const float besideKmh = _closureChanger ? ClosureSpeedKmh : ClosureBesideSpeedKmh;
        const float cap = std::min(ApproachCap(ClosureSpeedKmh, own), ApproachCap(besideKmh, beside));
        _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::LaneChange, cap, "closed lane"));
        _bb.Closure.SlowActive = true;
        if (HasDestination()) {
            PlaceHopsClear();
            if (HoldForMandatoryHop()) {
                if (_bb.Closure.MandatoryHopHeldSince < 0) {
                    _bb.Closure.MandatoryHopHeldSince = engine::Time::GetNow();
                }
                return NodeStatus::Success;
            }
        }
    } else {
        _closureChanger = false;
    }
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
bool VehicleContext::HoldForMandatoryHop() {
    const std::size_t next = static_cast<std::size_t>(GetIndex()) + 1;
    const int takeoff = GetCurrentWaypoint();
    if (takeoff < 0 || next >= GetRoute().size() || !_bb.Route.LaneSteps.contains(GetRoute()[next])) {
        return false;
    }
    const int landing = GetRoute()[next];
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query->TryGetEdges(takeoff);
    const bool hasOtherWay = edges && std::ranges::any_of(*edges, [&](const traffic::RuntimeWaypointEdge& edge) {
                                 return edge.toGlobalId != landing && !NodeClosed(edge.toGlobalId);
                             });
    if (!edges || hasOtherWay) {
        return false;
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::LaneChange, WaypointPos(GetIndex()),
                                             ArriveDistance + holdsBeforeTakeoff, "waits to change lane"));
    PostMergeRequest(landing);
    return true;
}

void VehicleContext::PostMergeRequest(int landing) {
    if (!_hasSensor) {
        return;
    }
    s_mergeRequests[GetVehicleId()] = {landing, _sensor->GetRearOrigin(), GetBodyForward(), engine::Time::GetNow()};
}

void VehicleContext::WithdrawMergeRequest() {
    if (!s_mergeRequests.empty()) {
        s_mergeRequests.erase(GetVehicleId());
    }
}

bool VehicleContext::InLaneOf(int landing) const {
    const std::vector<int>& route = GetRoute();
    const int end = std::min(static_cast<int>(route.size()), GetIndex() + MergeCourtesyScan);
    for (int i = GetIndex(); i < end; ++i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        if (i > GetIndex() && _bb.Route.LaneSteps.contains(waypoint)) {
            return false;
        }
        if (waypoint == landing) {
            return true;
        }
    }
    return false;
}

// Lets somebody in who waits beside its lane, when it can still stop in comfort.
void VehicleContext::YieldToMerger() {
    if (s_mergeRequests.empty() || !_hasSensor || GetCurrentWaypoint() < 0) {
        return;
    }
    const double now = engine::Time::GetNow();
    for (const auto& [vehicle, request] : s_mergeRequests) {
        if (vehicle == GetVehicleId() || now - request.Seen > MergeRequestTtl || !InLaneOf(request.Landing) ||
            (vehicle == _courteousTo && _courtesyTime > MergeCourtesyMaxWait)) {
            continue;
        }
        const Vector3 behind = request.Rear - request.Forward * MergeCourtesyGap;
        const float distance = Dot(behind - _sensor->GetFrontOrigin(), GetBodyForward());
        if (distance < 0 || distance < _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * ClosureSlowDecel)) {
            continue;
        }
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::LaneChange,
                                                 GetPosition() + GetBodyForward() * distance, 1, "lets somebody in"));
        _bb.Recovery.StopIsControl |= _bb.Vehicle.Speed < 1;
        if (std::exchange(_courteousTo, vehicle) != vehicle) {
            _courtesyTime = 0;
        }
        _courtesyTime += RoadAheadClear() || BodyMoving(_bb.Perception.Snapshot.Forward.Body)
                             ? _bb.TickDelta
                             : 0; // else it waits anyway
        return;
    }
}

} // namespace ai_vehicles
