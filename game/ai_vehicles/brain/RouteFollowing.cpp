// Where the vehicle goes: how it finds a road, follows its route, and lets it grow. Who has no destination walks
// through the graph at random.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Format;
using engine::infinity;
using engine::Log;

namespace {

// Counted when the route grows: at Index 64 nothing is dropped, at 65 the first 65 entries go and
// the current target becomes entry 0.
constexpr int trimmedFrom = 64;    // waypoints behind it, from which on they are forgotten
// The current target counts as one of them: with 5 waypoints and Index 3 there are 5 - 3 = 2 left,
// so the route grows.
constexpr int lowOnRoute = 2;      // waypoints left at which the route grows
// The waypoint it starts from is the first of the six.
constexpr int lanesBesideScan = 6; // waypoints ahead from which it looks for an open lane
// 0.5 is the cosine of 60 degrees: a lane that turns further away from the body's direction isn't
// taken.
constexpr float sameWay = 0.5f;    // cosine

// A listener that fails doesn't end the tick.
template <class Raise>
void RaiseSafely(Raise&& raise) {
    try {
        raise();
    } catch (...) {
        Log::Exception("telling who listens to a vehicle", std::current_exception());
    }
}

} // namespace

// --- A route ---

bool VehicleContext::GraphChanged() { return EnsureQuery() && _query->GetGraphVersion() != _routeGraphVersion; }

// Success means that a route is needed. One waypoint alone is no route, since there is nothing to
// move on to; and after a change of the graph even a long route is asked for anew, as its ids come
// from the old graph.
NodeStatus VehicleContext::NeedsRoute() {
    return _bb.Route.Waypoints.size() < 2 || GraphChanged() ? NodeStatus::Success : NodeStatus::Failure;
}

// First tries to plan to the destination again, if there is one, and otherwise installs a random
// path. The path is built in _routeScratch, so that a failed attempt leaves the route it had
// untouched.
NodeStatus VehicleContext::AcquireRoute() {
    if (!EnsureQuery() || _query->GetTotalWaypointCount() == 0) {
        return NodeStatus::Failure;
    }
    RouteState& route = _bb.Route;
    if (HasDestination()) {
        const int destination = route.Destination;
        if (PlanTo(destination, route.AllowLaneChanges)) {
            return NodeStatus::Success;
        }
        Log::Warning(Format("[VehicleContext] destination {0} is no longer reachable (graph rebuilt / streamed out) — "
                            "reverting to ambient traffic.",
                            destination));
        // Cleared before the event goes out, so that a listener who sets a new destination doesn't
        // have it wiped again. That is also why the old one was copied above.
        ClearDestination();
        const int serial = _routeInstallSerial;
        RaiseAgendaEvent({AgendaEventKind::RouteFailed, destination});
        // Another serial means that a listener has installed a route during the event; a random
        // one must not overwrite it.
        if (serial != _routeInstallSerial) {
            return NodeStatus::Success;
        }
    }

    const Vector3 position = GetPosition();
    // After a rebuilt graph it would rather keep the waypoint it was driving to, which avoids a
    // jump to another lane. The id is looked up anew and dropped if it has no position or lies
    // beyond the search distance.
    int start = GraphChanged() ? ClosureSafeStart() : noWaypoint;
    Vector3 startPosition;
    const bool keepsPlace = start >= 0 && _query->TryGetWaypointPosition(start, startPosition) &&
                            Distance(startPosition, position) <= NearestSearchDistance;
    if (!keepsPlace) {
        if (!_query->TryGetNearestWaypoint(position, NearestSearchDistance, start, WaypointType)) {
            LoseRoad();
            return NodeStatus::Failure;
        }
        // The nearest waypoint may lie behind the body or be disabled, so it is first moved ahead
        // and then, if need be, to an open lane.
        start = OpenStartFrom(StartWaypointAheadOf(start));
    }
    if (FacesAgainstBody(start)) {
        return FailAcquire();
    }
    // If no random path can be had, a single step to one successor will do: {start, next} has two
    // waypoints, just enough for NeedsRoute to be content.
    if (!_query->TryFillRandomPathFromWaypoint(start, MinPathLength, MaxPathLength, _routeScratch,
                                               defaultBlockedMask)) {
        int next;
        if (!_query->TryGetRandomNextWaypoint(start, next, defaultBlockedMask)) {
            return FailAcquire();
        }
        _routeScratch = {start, next};
    }
    route.Waypoints = _routeScratch;
    route.Index = FirstIndexAhead();
    route.Complete = false;
    // From here on GraphChanged is false again. Without this NeedsRoute would ask for a new route
    // each time.
    _routeGraphVersion = _query->GetGraphVersion();
    ++_routeInstallSerial;
    // Has to come after the waypoints and Index are set, because it looks for the hold waypoint in
    // what remains of the new route.
    SupersedeManoeuvresForNewRoute();
    return NodeStatus::Success;
}

// A route of two or more waypoints stays in use after a failure. With less than that it counts as
// complete, which lets WantsDespawn say yes unless a hold, a reverse or a destination forbids it.
NodeStatus VehicleContext::FailAcquire() {
    if (_bb.Route.Waypoints.size() <= 1) {
        _bb.Route.Complete = true;
    }
    return NodeStatus::Failure;
}

// Its tile was taken away below it, or it was thrown far off: it has nowhere to go, and goes when nobody looks.
void VehicleContext::LoseRoad() {
    _bb.Route.Waypoints.clear();
    _bb.Route.LaneSteps.clear();
    // NeedsRoute keeps asking while the route is empty, so this may run again and again. The
    // exchange lets only the first call warn, until a new route sets Complete back to false.
    if (!std::exchange(_bb.Route.Complete, true)) {
        Log::Warning(Format("[VehicleContext] no road is left near the vehicle at {0:F0}, {1:F0}.", GetPosition().x,
                            GetPosition().z));
    }
}

// Leaves a start that is already ahead as it is; otherwise takes the direct successor that lies
// most nearly straight in front.
int VehicleContext::StartWaypointAheadOf(int start) const {
    if (!_hasController || AheadOf(start) > 0) {
        return start;
    }
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query->TryGetEdges(start);
    int straightest = start;
    // Starting at 0 rules out successors beside or behind the body. If none is in front, the start
    // itself is returned.
    float best = 0;
    for (const traffic::RuntimeWaypointEdge& edge : edges ? *edges : std::vector<traffic::RuntimeWaypointEdge>()) {
        Vector3 position;
        if (!_query->TryGetWaypointPosition(edge.toGlobalId, position)) {
            continue;
        }
        const float ahead = Dot((position - GetPosition()).Normalized(), GetBodyForward());
        if (ahead > best) {
            best = ahead;
            straightest = edge.toGlobalId;
        }
    }
    return straightest;
}

// A path may begin beside or behind the vehicle, so the first waypoint that is truly ahead becomes
// the target. If there is none, or no controller to tell, it takes entry 1, as entry 0 is only
// where the path starts.
int VehicleContext::FirstIndexAhead() const {
    const std::vector<int>& route = _bb.Route.Waypoints;
    if (_hasController) {
        for (std::size_t i = 0; i < route.size(); ++i) {
            if (AheadOf(route[i]) > 0) {
                return static_cast<int>(i);
            }
        }
    }
    return route.size() > 1 ? 1 : 0;
}

// Index may point outside the route, for instance after LoseRoad has emptied it, and then the
// answer is noWaypoint.
int VehicleContext::GetCurrentWaypoint() const {
    const RouteState& route = _bb.Route;
    const bool isOnRoute = route.Index >= 0 && route.Index < static_cast<int>(route.Waypoints.size());
    return isOnRoute ? route.Waypoints[static_cast<std::size_t>(route.Index)] : noWaypoint;
}

// The current target will do as a start only if it is enabled, ahead, and not the far end of a
// lane step, which lies in a lane the vehicle may not have reached yet.
int VehicleContext::ClosureSafeStart() const {
    const int current = GetCurrentWaypoint();
    const bool isSafe =
        current >= 0 && !NodeDisabled(current) && AheadOf(current) > 0 && !_bb.Route.LaneSteps.contains(current);
    return isSafe ? current : noWaypoint;
}

// For a disabled waypoint it tries the current target first, then walks straight on and looks for
// an open lane beside each waypoint. If all that fails the disabled one is returned, so the caller
// must not take the result for open.
int VehicleContext::OpenStartFrom(int waypoint) const {
    if (waypoint < 0 || !NodeDisabled(waypoint)) {
        return waypoint;
    }
    if (const int safe = ClosureSafeStart(); safe >= 0) {
        return safe;
    }
    int walked = waypoint;
    int back = noWaypoint;
    for (int i = 0; i < lanesBesideScan && walked >= 0; ++i) {
        if (const int beside = OpenLaneBeside(walked); beside >= 0) {
            return beside;
        }
        const int next = StraightestSuccessor(walked, back, GetBodyForward());
        back = walked;
        walked = next;
    }
    return waypoint;
}

int VehicleContext::OpenLaneBeside(int waypoint) const {
    for (LaneSide side : {LaneSide::Right, LaneSide::Left}) {
        int lane;
        Vector3 position;
        // The position has to be fetched before HopPathBlocked, which tests the way there. Right
        // is tried before left, so with both open the right lane wins.
        if (_query->TryGetAdjacentLaneWaypoint(waypoint, side, lane) && !NodeClosed(lane) &&
            AheadOf(lane) >= OpenStartMinAhead && _query->TryGetWaypointPosition(lane, position) &&
            Dot(WaypointForward(lane, Vector3::Zero()), GetBodyForward()) >= sameWay && !HopPathBlocked(position)) {
            return lane;
        }
    }
    return noWaypoint;
}

// --- Along it ---

NodeStatus VehicleContext::ReachedTarget() {
    if (_bb.Route.Waypoints.size() <= 1) {
        return NodeStatus::Failure;
    }
    if (IsInTightPass()) { // it may look across the road
        return _tightPass->HasPassed(WaypointPos(GetIndex())) ? NodeStatus::Success : NodeStatus::Failure;
    }
    float arrival = ArriveDistance;
    if (_bb.FreePass.Overtaking && HasDestination() && AllowFreePassWithDestination) {
        // While it overtakes it drives beside its route and would pass the waypoint at a distance,
        // so the radius grows by the offset: with an offset of 3 it arrives 3 further out.
        arrival += _bb.FreePass.Offset;
    }
    const Vector3 way = WaypointPos(GetIndex()) - GetPosition();
    // A waypoint behind the body counts as reached whatever the distance, and even if it is held;
    // otherwise the vehicle would have to turn round for it.
    if (Dot(way, GetBodyForward()) < 0) {
        return NodeStatus::Success;
    }
    if (way.Length() >= arrival) {
        return NodeStatus::Failure;
    }
    const int waypoint = GetCurrentWaypoint();
    // Within the radius a stop, a give-way or an agenda hold at this waypoint keeps it as the
    // target, so the route doesn't move on before the hold is over.
    const bool isHeld = IsStopHeld(waypoint) || waypoint == _bb.Control.GiveWayHoldWaypoint ||
                        (_bb.Agenda.HoldActive && waypoint == _bb.Agenda.HoldWaypoint);
    return isHeld ? NodeStatus::Failure : NodeStatus::Success;
}

NodeStatus VehicleContext::AdvanceOrLoop() {
    RouteState& route = _bb.Route;
    // Computed anew at each use, because ExtendRoute and listeners may change the length of the
    // route.
    const auto getLast = [&route] { return static_cast<int>(route.Waypoints.size()) - 1; };
    // Having reached the current waypoint while the next one is a lane step means that the change
    // of lane didn't happen in time. This has to be seen before Index moves on to a waypoint in
    // the other lane.
    const bool missesLaneStep = HasDestination() && route.Index < getLast() &&
                                route.LaneSteps.contains(route.Waypoints[static_cast<std::size_t>(route.Index) + 1]);
    if (missesLaneStep) {
        ReplanAfterMissedLaneStep();
        return NodeStatus::Success;
    }
    const bool advances = route.Index < getLast();
    if (advances) {
        const int passed = GetCurrentWaypoint();
        // Index moves before the event, so listeners already see the new target, while the passed
        // waypoint comes as the argument.
        ++route.Index;
        RaiseWaypointReached(passed);
    }
    if (getLast() + 1 - route.Index <= lowOnRoute) {
        ExtendRoute();
    }
    // If the route has just grown without Index moving, the end isn't reached after all; the next
    // call advances.
    if (advances || route.Index < getLast()) {
        return NodeStatus::Success;
    }

    const bool isNews = !route.Complete;
    const int serial = _routeInstallSerial;
    const int last = route.Waypoints.empty() ? noWaypoint : route.Waypoints.back();
    route.Complete = true;
    if (isNews && last >= 0) {
        RaiseWaypointReached(last);
    }
    // The listener to the last waypoint may have installed a new route. Then the serial differs,
    // and the arrival of the old one isn't announced for it.
    if (HasDestination() && !route.ArrivalAnnounced && serial == _routeInstallSerial) {
        route.ArrivalAnnounced = true;
        DestinationReached.Raise();
        RaiseAgendaEvent({AgendaEventKind::DestinationReached, last});
    }
    return NodeStatus::Success;
}

// Only a vehicle without a destination gets more road; a route to a destination has to end there.
void VehicleContext::ExtendRoute() {
    RouteState& route = _bb.Route;
    if (!EnsureQuery() || route.Waypoints.empty() || HasDestination()) {
        return;
    }
    if (route.Index > trimmedFrom) {
        route.Waypoints.erase(route.Waypoints.begin(), route.Waypoints.begin() + route.Index);
        route.Index = 0;
    }
    const int last = route.Waypoints.back();
    // Better through a street that isn't meant for it than to stand in the road for ever, but into nobody's way.
    const int obstructed = traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit("Obstructed");
    // The second mask keeps only the Obstructed bit, if it was set: with a mask of 0110 and
    // Obstructed as 0100, 0100 remains and the other street becomes passable.
    for (int blocked : {defaultBlockedMask, defaultBlockedMask & obstructed}) {
        if (_query->TryFillRandomPathFromWaypoint(last, MinPathLength, MaxPathLength, _pathScratch, blocked)) {
            // The path starts with the waypoint the route already ends in, so its first entry is
            // skipped.
            route.Waypoints.insert(route.Waypoints.end(), _pathScratch.begin() + 1, _pathScratch.end());
            return;
        }
    }
}

bool VehicleContext::TargetIsBehind() const {
    return _hasController && Dot(_bb.Wishes.Target - GetPosition(), GetBodyForward()) < 0;
}

// Picks the target anew from the current Index onwards, never backwards. The result tells whether
// a waypoint ahead can be reached by driving forward; without a route or a controller it is true.
bool VehicleContext::RefreshRouteTarget() {
    const std::vector<int>& route = _bb.Route.Waypoints;
    if (route.size() < 2 || !_hasController) {
        return true;
    }
    int nearest = -1;
    int nearestReachable = -1;
    float distance = infinity;
    float reachableDistance = infinity;
    for (int i = std::max(GetIndex(), 0); i < static_cast<int>(route.size()); ++i) {
        const Vector3 way = WaypointPos(i) - GetPosition();
        if (Dot(way, GetBodyForward()) <= 0) {
            continue;
        }
        if (way.SquareLength() < distance) {
            distance = way.SquareLength();
            nearest = i;
        }
        if (way.SquareLength() < reachableDistance && !UnreachableForward(WaypointPos(i))) {
            reachableDistance = way.SquareLength();
            nearestReachable = i;
        }
    }
    if (nearest < 0) {
        AcquireRoute();
    } else {
        // A farther waypoint that can be reached goes before a nearer one that can't. If none can,
        // the nearest ahead is still taken, and the caller learns of it through false.
        SetIndex(nearestReachable >= 0 ? nearestReachable : nearest);
    }
    // AcquireRoute may have ended in LoseRoad, which empties this same vector.
    if (!route.empty()) {
        _bb.Wishes.Target = WaypointPos(GetIndex());
        _bb.Wishes.Next = WaypointPos(std::min(GetIndex() + 1, static_cast<int>(route.size()) - 1));
    }
    return nearestReachable >= 0;
}

// --- Destinations ---

void VehicleContext::ClearDestination() {
    CancelAgendaManoeuvres();
    RouteState& route = _bb.Route;
    route.Complete = false;
    route.Destination = noWaypoint;
    route.ArrivalAnnounced = false;
    if (!route.LaneSteps.empty()) {
        // Cuts the route before the first lane step still to come, as without a destination no
        // change of lane is made. With {A, B, C, D, E}, Index 1 and D as a step, A, B and C
        // remain. The clamp keeps the start of the search inside the vector.
        const auto current = route.Waypoints.begin() +
                             std::min<std::ptrdiff_t>(std::max(route.Index + 1, 0), std::ssize(route.Waypoints));
        const auto step = std::find_if(current, route.Waypoints.end(),
                                       [&route](int waypoint) { return route.LaneSteps.contains(waypoint); });
        route.Waypoints.erase(step, route.Waypoints.end());
        route.LaneSteps.clear();
    }
    route.AllowLaneChanges = false;
    DisarmLaneStep();
}

void VehicleContext::SupersedeManoeuvresForNewRoute() {
    const AgendaState& agenda = _bb.Agenda;
    // A hold at a waypoint the new route still passes stays in force; a reverse belongs to the old
    // situation and always ends.
    if (agenda.ReverseActive || (agenda.HoldActive && !RemainingRouteContains(agenda.HoldWaypoint))) {
        CancelAgendaManoeuvres();
    }
}

void VehicleContext::ReplanAfterMissedLaneStep() {
    DisarmLaneStep();
    const int destination = _bb.Route.Destination;
    // Tried in this order, and the first plan that works ends it: past the missed step, then
    // without lane changes, then with them.
    if (TryReplanPastMissedHop(destination) || PlanTo(destination, false) || PlanTo(destination, true)) {
        return;
    }
    if (OnClosureLeg()) { // a goal of its own, only to get past the closed lane
        EndClosureLeg();
        return;
    }
    static int told = noWaypoint; // the next one who is sent there says nothing new
    if (std::exchange(told, destination) != destination) {
        Log::Warning(
            Format("[VehicleContext] missed the lane step to destination {0} and no route remains — reverting to "
                   "ambient traffic.",
                   destination));
    }
    ClearDestination();
    RaiseAgendaEvent({AgendaEventKind::RouteFailed, destination});
}

// Only for a vehicle busy with a closure: plans on from an open successor of the current waypoint,
// leaving out the one it failed to change to.
bool VehicleContext::TryReplanPastMissedHop(int destination) {
    const int current = GetCurrentWaypoint();
    const std::size_t next = static_cast<std::size_t>(GetIndex()) + 1;
    if ((!OnClosureLeg() && !_bb.Closure.SlowActive) || current < 0 || next >= GetRoute().size()) {
        return false;
    }
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query->TryGetEdges(current);
    int farthest = noWaypoint;
    // Below any real value, so that even a successor behind the body is better than none.
    float best = -infinity;
    for (const traffic::RuntimeWaypointEdge& edge : edges ? *edges : std::vector<traffic::RuntimeWaypointEdge>()) {
        if (edge.toGlobalId == GetRoute()[next] || NodeClosed(edge.toGlobalId)) {
            continue;
        }
        if (const float ahead = AheadOf(edge.toGlobalId); ahead > best) {
            best = ahead;
            farthest = edge.toGlobalId;
        }
    }
    return farthest >= 0 && PlanTo(destination, true, farthest);
}

// --- What others hear and ask ---

void VehicleContext::RaiseWaypointReached(int waypoint) {
    RaiseSafely([&] { WaypointReached.Raise(waypoint); });
}

void VehicleContext::RaiseAgendaEvent(const AgendaEvent& event) {
    RaiseSafely([&] { AgendaEventRaised.Raise(event); });
}

// An explicit request beats everything. After that a hold, a reverse or a destination keeps the
// vehicle, and only then do a finished route or hopeless waiting count. A HopelessDespawnTime of 0
// switches the time limit off.
bool VehicleContext::WantsDespawn() const {
    const AgendaState& agenda = _bb.Agenda;
    if (agenda.DespawnRequested) {
        return true;
    }
    if (agenda.HoldActive || agenda.ReverseActive || HasDestination()) {
        return false;
    }
    return _bb.Route.Complete || (HopelessDespawnTime > 0 && _bb.Recovery.HopelessTime >= HopelessDespawnTime);
}

} // namespace ai_vehicles
