/*
 * Gives a vehicle its route and keeps it going: to a destination by plan, or else along random
 * paths that are lengthened before they run out. NeedsRoute and AcquireRoute install a route,
 * ReachedTarget tells when its current waypoint is done, and AdvanceOrLoop then moves on, replans
 * or announces the arrival. The route lives in the shared blackboard, while OwnRoute answers
 * questions about it and keeps the serial that shows a new one was installed. Events can run code
 * that replaces the route, so the serial is compared after those where the old route would
 * otherwise be carried on.
 */
#include "game/ai_vehicles/brain/RoutePlanner.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/ai_vehicles/brain/Footprint.h"
#include "game/ai_vehicles/brain/JunctionRules.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <utility>

namespace ai_vehicles {

using engine::Format;
using engine::infinity;
using engine::Log;

namespace {

constexpr int trimmedFrom = 64;    // waypoints behind it, from which on they are forgotten
constexpr int lowOnRoute = 2;      // waypoints left at which the route grows
constexpr int lanesBesideScan = 6; // waypoints ahead from which it looks for an open lane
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

// The scratch vectors are kept from call to call, and the room reserved here spares them early
// growth. The sizes are no limits.
RoutePlanner::RoutePlanner(OwnVehicle& own, OwnRoute& route, Footprint& footprint, TightPass& tightPass,
                           JunctionRules& junctions)
    : DriverPart(own), _route(route), _footprint(footprint), _tightPass(tightPass), _junctions(junctions) {
    _planScratch.reserve(64);
    _pathScratch.reserve(32);
    _shiftChain.reserve(4);
}

void RoutePlanner::Reset() {
    _hopsPlacedSerial = -1;
    WaypointReached.Clear();
    AgendaEventRaised.Clear();
}

// Asks for a route, by Success, when fewer than two waypoints are left or when the graph has
// changed since the route was noted.
NodeStatus RoutePlanner::NeedsRoute() {
    return _bb.Route.Waypoints.size() < 2 || _route.GraphChanged() ? NodeStatus::Success : NodeStatus::Failure;
}

NodeStatus RoutePlanner::AcquireRoute() {
    if (!_route.EnsureQuery() || _route.GetQuery()->GetTotalWaypointCount() == 0) {
        return NodeStatus::Failure;
    }
    RouteState& route = _bb.Route;
    if (_route.HasDestination()) {
        // Copied because ClearDestination resets the field, while the warning and the event still
        // need the number.
        const int destination = route.Destination;
        if (PlanTo(destination, route.AllowLaneChanges)) {
            return NodeStatus::Success;
        }
        Log::Warning(Format("[VehicleContext] destination {0} is no longer reachable (graph rebuilt / streamed out) — "
                            "reverting to ambient traffic.",
                            destination));
        ClearDestination();
        // Taken after the clearing and right before the event, so that a difference can only come
        // from a listener. In that case its route stands and no random one is laid over it.
        const int serial = _route.GetSerial();
        RaiseAgendaEvent({AgendaEventKind::RouteFailed, destination});
        if (serial != _route.GetSerial()) {
            return NodeStatus::Success;
        }
    }

    const Vector3 position = _own.GetPosition();
    int start = _route.GraphChanged() ? ClosureSafeStart() : noWaypoint;
    Vector3 startPosition;
    // All three must hold: a usable current target, a position for it in the present graph, and a
    // distance within the search radius. Otherwise the search starts from the nearest waypoint.
    const bool keepsPlace = start >= 0 && _route.GetQuery()->TryGetWaypointPosition(start, startPosition) &&
                            Distance(startPosition, position) <= _settings.NearestSearchDistance;
    if (!keepsPlace) {
        if (!_route.GetQuery()->TryGetNearestWaypoint(position, _settings.NearestSearchDistance, start,
                                                      _settings.WaypointType)) {
            LoseRoad();
            return NodeStatus::Failure;
        }
        start = OpenStartFrom(StartWaypointAheadOf(start));
    }
    // Checked for a kept start as well as for one just found, before anything of the old route is
    // overwritten.
    if (_route.FacesAgainstBody(start)) {
        return FailAcquire();
    }
    if (!_route.GetQuery()->TryFillRandomPathFromWaypoint(start, _settings.MinPathLength, _settings.MaxPathLength,
                                                          _routeScratch, _settings.defaultBlockedMask)) {
        int next;
        if (!_route.GetQuery()->TryGetRandomNextWaypoint(start, next, _settings.defaultBlockedMask)) {
            return FailAcquire();
        }
        // A dead end close by can make the longer path fail while one step is still possible. Two
        // waypoints satisfy NeedsRoute, and AdvanceOrLoop tries to lengthen them soon after.
        _routeScratch = {start, next};
    }
    route.Waypoints = _routeScratch;
    route.Index = FirstIndexAhead();
    route.Complete = false;
    // Belongs right after the new waypoints: callers compare the serial to learn that a route was
    // installed.
    _route.NoteNewRoute();
    SupersedeManoeuvresForNewRoute();
    return NodeStatus::Success;
}

// Keeps an old route that can still be driven; only one with no next waypoint is marked as
// complete.
NodeStatus RoutePlanner::FailAcquire() {
    if (_bb.Route.Waypoints.size() <= 1) {
        _bb.Route.Complete = true;
    }
    return NodeStatus::Failure;
}

// It has nowhere to go, and goes when nobody looks: its tile was taken away below it, as happens to buses at a stand
// that the player has left behind, or it was thrown far off.
void RoutePlanner::LoseRoad() {
    _bb.Route.Waypoints.clear();
    _bb.Route.LaneSteps.clear();
    // Complete doubles as the mark that this was already told. Repeated calls with no road in
    // reach stay silent until a route is installed again.
    if (std::exchange(_bb.Route.Complete, true)) {
        return;
    }
    const std::string news = Format("[VehicleContext] no road is left near the vehicle at {0:F0}, {1:F0}.",
                                    _own.GetPosition().x, _own.GetPosition().z);
    // With a changed graph a lost road is to be expected and is only noted; with an unchanged one
    // it is worth a warning.
    _route.GraphChanged() ? Log::Info(news) : Log::Warning(news);
}

int RoutePlanner::StartWaypointAheadOf(int start) const {
    if (!_own.HasController() || _route.AheadOf(start) > 0) {
        return start;
    }
    int straightest = start;
    float best = 0;
    for (const traffic::RuntimeWaypointEdge& edge : _route.GetEdges(start)) {
        Vector3 position;
        if (!_route.GetQuery()->TryGetWaypointPosition(edge.toGlobalId, position)) {
            continue;
        }
        // Normalized, so that direction alone decides: a successor 5 away and straight ahead beats
        // one 50 away at an angle.
        const float ahead = Dot((position - _own.GetPosition()).Normalized(), _own.GetBodyForward());
        if (ahead > best) {
            best = ahead;
            straightest = edge.toGlobalId;
        }
    }
    return straightest;
}

int RoutePlanner::FirstIndexAhead() const {
    const std::vector<int>& route = _bb.Route.Waypoints;
    if (_own.HasController()) {
        for (std::size_t i = 0; i < route.size(); ++i) {
            if (_route.AheadOf(route[i]) > 0) {
                return static_cast<int>(i);
            }
        }
    }
    // Entry 0 is where the path begins, so entry 1 is the better guess when nothing is found
    // ahead. A route with a single entry leaves only 0.
    return route.size() > 1 ? 1 : 0;
}

int RoutePlanner::ClosureSafeStart() const {
    const int current = _route.GetCurrentWaypoint();
    // The far end of a lane step is refused because the vehicle may still be in the lane beside
    // it.
    const bool isSafe = current >= 0 && !_route.NodeDisabled(current) && _route.AheadOf(current) > 0 &&
                        !_bb.Route.LaneSteps.contains(current);
    return isSafe ? current : noWaypoint;
}

int RoutePlanner::OpenStartFrom(int waypoint) const {
    if (waypoint < 0 || !_route.NodeDisabled(waypoint)) {
        return waypoint;
    }
    // The waypoint it was already driving to needs no change of lane, so it goes before any lane
    // found by the walk.
    if (const int safe = ClosureSafeStart(); safe >= 0) {
        return safe;
    }
    int walked = waypoint;
    int back = noWaypoint;
    for (int i = 0; i < lanesBesideScan && walked >= 0; ++i) {
        if (const int beside = OpenLaneBeside(walked); beside >= 0) {
            return beside;
        }
        // Follows the lane on, so that an opening farther ahead is found too. The walk ends after
        // six waypoints or where no successor is left.
        const int next = _route.StraightestSuccessor(walked, back, _own.GetBodyForward());
        back = walked;
        walked = next;
    }
    return waypoint;
}

int RoutePlanner::OpenLaneBeside(int waypoint) const {
    for (LaneSide side : {LaneSide::Right, LaneSide::Left}) {
        int lane;
        Vector3 position;
        // The cheap lookups come first and the test of the way across last, since it needs the
        // position that the lookup before it fills in.
        if (_route.GetQuery()->TryGetAdjacentLaneWaypoint(waypoint, side, lane) && !_route.NodeClosed(lane) &&
            _route.AheadOf(lane) >= OpenStartMinAhead && _route.GetQuery()->TryGetWaypointPosition(lane, position) &&
            Dot(_route.WaypointForward(lane, Vector3::Zero()), _own.GetBodyForward()) >= sameWay &&
            !_footprint.HopPathBlocked(position)) {
            return lane;
        }
    }
    return noWaypoint;
}

// --- Along it ---

NodeStatus RoutePlanner::ReachedTarget() {
    if (_bb.Route.Waypoints.size() <= 1) {
        return NodeStatus::Failure;
    }
    if (_tightPass.IsUnderWay()) { // it may look across the road
        // The body's direction says nothing here about what has been passed, so the tight pass
        // decides alone; radius and holds aren't asked.
        return _tightPass.HasPassed(_route.WaypointPos(_route.GetIndex())) ? NodeStatus::Success : NodeStatus::Failure;
    }
    float arrival = _settings.ArriveDistance;
    if (_bb.FreePass.Overtaking && _route.HasDestination() && _settings.AllowFreePassWithDestination) {
        // Driving beside the route, it would never come within the plain radius of a waypoint when
        // the offset is larger than that.
        arrival += _bb.FreePass.Offset;
    }
    const Vector3 way = _route.WaypointPos(_route.GetIndex()) - _own.GetPosition();
    // Comes before the distance and the holds: what lies behind is done with, even if a hold was
    // set there.
    if (Dot(way, _own.GetBodyForward()) < 0) {
        return NodeStatus::Success;
    }
    if (way.Length() >= arrival) {
        return NodeStatus::Failure;
    }
    const int waypoint = _route.GetCurrentWaypoint();
    const bool isHeld = _junctions.IsStopHeld(waypoint) || waypoint == _bb.Control.GiveWayHoldWaypoint ||
                        (_bb.Agenda.HoldActive && waypoint == _bb.Agenda.HoldWaypoint);
    return isHeld ? NodeStatus::Failure : NodeStatus::Success;
}

// Called once the current waypoint is reached. It returns Success on each path, also at the end of
// the route, where repeated calls change nothing more unless the route can grow.
NodeStatus RoutePlanner::AdvanceOrLoop() {
    RouteState& route = _bb.Route;
    const auto getLast = [&route] { return static_cast<int>(route.Waypoints.size()) - 1; };
    // The step should have been made before this waypoint was reached. Simply moving Index on
    // would aim the vehicle at a waypoint in the other lane.
    const bool missesLaneStep = _route.HasDestination() && route.Index < getLast() &&
                                route.LaneSteps.contains(route.Waypoints[static_cast<std::size_t>(route.Index) + 1]);
    if (missesLaneStep) {
        ReplanAfterMissedLaneStep();
        return NodeStatus::Success;
    }
    const bool advances = route.Index < getLast();
    if (advances) {
        const int passed = _route.GetCurrentWaypoint();
        ++route.Index;
        RaiseWaypointReached(passed);
    }
    // Counts the target itself: with 10 waypoints Index goes from 7 to 8, 10 - 8 = 2 are left, and
    // the route is lengthened while there is still road to drive.
    if (getLast() + 1 - route.Index <= lowOnRoute) {
        ExtendRoute();
    }
    if (advances || route.Index < getLast()) {
        return NodeStatus::Success;
    }

    // Remembers whether the end is reached for the first time; later calls at the same end don't
    // report the last waypoint again.
    const bool isNews = !route.Complete;
    const int serial = _route.GetSerial();
    const int last = route.Waypoints.empty() ? noWaypoint : route.Waypoints.back();
    route.Complete = true;
    if (isNews && last >= 0) {
        RaiseWaypointReached(last);
    }
    if (_route.HasDestination() && !route.ArrivalAnnounced && serial == _route.GetSerial()) {
        // Set before the events, so that a listener who comes back here doesn't cause a second
        // announcement.
        route.ArrivalAnnounced = true;
        DestinationReached.Raise();
        RaiseAgendaEvent({AgendaEventKind::DestinationReached, last});
    }
    return NodeStatus::Success;
}

void RoutePlanner::ExtendRoute() {
    RouteState& route = _bb.Route;
    if (!_route.EnsureQuery() || route.Waypoints.empty() || _route.HasDestination()) {
        return;
    }
    // Dropping the front shifts all positions, so Index has to go back to 0 with it: at 70 the
    // entries 0 to 69 go, and the old entry 70 is the front.
    if (route.Index > trimmedFrom) {
        route.Waypoints.erase(route.Waypoints.begin(), route.Waypoints.begin() + route.Index);
        route.Index = 0;
    }
    const int last = route.Waypoints.back();
    // Better through a street that isn't meant for it than to stand in the road for ever, but into nobody's way.
    const int obstructed = traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit("Obstructed");
    // First with the usual mask, then with at most the Obstructed bit left of it. If the usual
    // mask doesn't hold that bit, the second is 0 and blocks nothing. If both fail the route stays
    // as it is.
    for (int blocked : {_settings.defaultBlockedMask, _settings.defaultBlockedMask & obstructed}) {
        if (_route.GetQuery()->TryFillRandomPathFromWaypoint(last, _settings.MinPathLength, _settings.MaxPathLength,
                                                             _pathScratch, blocked)) {
            // Entry 0 of the path is the route's own last waypoint; taken over, it would stand
            // there twice in a row.
            route.Waypoints.insert(route.Waypoints.end(), _pathScratch.begin() + 1, _pathScratch.end());
            return;
        }
    }
}

bool RoutePlanner::RefreshRouteTarget() {
    const std::vector<int>& route = _bb.Route.Waypoints;
    if (route.size() < 2 || !_own.HasController()) {
        return true;
    }
    int nearest = -1;
    int nearestReachable = -1;
    float distance = infinity;
    float reachableDistance = infinity;
    // Starts at the current Index, so waypoints already passed can't become the target again, even
    // where the road loops back close by.
    for (int i = std::max(_route.GetIndex(), 0); i < static_cast<int>(route.size()); ++i) {
        const Vector3 way = _route.WaypointPos(i) - _own.GetPosition();
        if (Dot(way, _own.GetBodyForward()) <= 0) {
            continue;
        }
        if (way.SquareLength() < distance) {
            distance = way.SquareLength();
            nearest = i;
        }
        // Kept apart from the plain nearest: if that one is 4 away but unreachable and another 9
        // away is reachable, the one at 9 becomes the target.
        if (way.SquareLength() < reachableDistance && !_own.UnreachableForward(_route.WaypointPos(i))) {
            reachableDistance = way.SquareLength();
            nearestReachable = i;
        }
    }
    if (nearest < 0) {
        // Nothing of the route lies ahead any more. The reference stays valid, as the new
        // waypoints are put into the same vector, but it may be empty afterwards.
        AcquireRoute();
    } else {
        _route.SetIndex(nearestReachable >= 0 ? nearestReachable : nearest);
    }
    if (!route.empty()) {
        _route.AimAtRoute();
    }
    return nearestReachable >= 0;
}

// --- Destinations ---

void RoutePlanner::ClearDestination() {
    CancelAgendaManoeuvres();
    RouteState& route = _bb.Route;
    route.Complete = false;
    route.Destination = noWaypoint;
    route.ArrivalAnnounced = false;
    if (!route.LaneSteps.empty()) {
        // The search begins behind the current target, which is kept even if it is a lane step
        // itself. Should Index lie past the end, the clamp leads to end() and nothing is erased.
        const auto current = route.Waypoints.begin() +
                             std::min<std::ptrdiff_t>(std::max(route.Index + 1, 0), std::ssize(route.Waypoints));
        const auto step = std::find_if(current, route.Waypoints.end(),
                                       [&route](int waypoint) { return route.LaneSteps.contains(waypoint); });
        route.Waypoints.erase(step, route.Waypoints.end());
        route.LaneSteps.clear();
    }
    route.AllowLaneChanges = false;
    _bb.Maneuver.DisarmLaneStep();
}

// Nobody halts or backs out for a way that it no longer drives.
void RoutePlanner::CancelAgendaManoeuvres() {
    AgendaState& agenda = _bb.Agenda;
    if (agenda.ReverseActive) {
        agenda.ClearReverse();
        // The state is cleared with or without a controller, but only a controller has a blinker
        // to switch off. A hold alone leaves the blinker as it is.
        if (_own.HasController()) {
            _own.GetController()->SetBlinker(BlinkerState::Off);
        }
    }
    if (agenda.HoldActive) {
        agenda.ClearHold();
    }
}

void RoutePlanner::SupersedeManoeuvresForNewRoute() {
    const AgendaState& agenda = _bb.Agenda;
    // Needs the new route to be in place already: the hold survives only if its waypoint is still
    // to come on it.
    if (agenda.ReverseActive || (agenda.HoldActive && !_route.RemainingRouteContains(agenda.HoldWaypoint))) {
        CancelAgendaManoeuvres();
    }
}

// Drops the destination and goes straight on instead. The random route from AcquireRoute gives a
// valid start, and its waypoints are then replaced by a chain that doesn't turn off.
void RoutePlanner::GiveUpTurning() {
    constexpr int straightOn = 4; // waypoints
    RouteState& route = _bb.Route;
    const int destination = route.Destination, serial = _route.GetSerial();
    if (_route.HasDestination()) {
        ClearDestination();
        RaiseAgendaEvent({AgendaEventKind::RouteFailed, destination});
    }
    // If a listener has installed a route of its own in answer to the failure, that one is left
    // alone.
    if (serial != _route.GetSerial() || AcquireRoute() != NodeStatus::Success) {
        return;
    }
    const int here = _route.GetCurrentWaypoint();
    // If no such chain exists the random route stays. Otherwise it becomes the current waypoint
    // followed by the chain, and ExtendRoute adds random road behind it.
    if (StraightChain(here, straightOn, _shiftChain)) {
        route.Waypoints = {here};
        route.Waypoints.insert(route.Waypoints.end(), _shiftChain.begin(), _shiftChain.end());
        route.Index = 0;
        ExtendRoute();
    }
}

// Goes on indicating: were it to begin anew each time, the step would never come.
void RoutePlanner::ReplanAfterMissedLaneStep() {
    const int destination = _bb.Route.Destination;
    // Stops at the first plan that works. A way without lane changes is preferred to one with
    // them, since a step was missed only just now.
    if (TryReplanPastMissedHop(destination) || PlanTo(destination, false) || PlanTo(destination, true)) {
        return;
    }
    if (_route.OnClosureLeg()) { // a goal of its own, only to get past the closed lane
        // The closure's goal was set by the vehicle itself, so nobody is told that it failed; it
        // just goes back to driving without a destination.
        _bb.Closure.Goal = noWaypoint;
        ClearDestination();
        return;
    }
    static int told = noWaypoint; // the next one who is sent there says nothing new
    // Shared by all vehicles and remembers only the last destination: 5, 5, 7 gives two warnings,
    // 5, 7, 5 gives three. The event below is raised each time.
    if (std::exchange(told, destination) != destination) {
        Log::Warning(
            Format("[VehicleContext] missed the lane step to destination {0} and no route remains — reverting to "
                   "ambient traffic.",
                   destination));
    }
    ClearDestination();
    RaiseAgendaEvent({AgendaEventKind::RouteFailed, destination});
}

bool RoutePlanner::TryReplanPastMissedHop(int destination) {
    const int current = _route.GetCurrentWaypoint();
    const std::size_t next = static_cast<std::size_t>(_route.GetIndex()) + 1;
    // Outside a closure this way out isn't offered, and the caller goes on to the ordinary plans.
    // It also needs a next waypoint, the one to be left out below.
    if ((!_route.OnClosureLeg() && !_bb.Closure.SlowActive) || current < 0 || next >= _route.GetWaypoints().size()) {
        return false;
    }
    int farthest = noWaypoint;
    float best = -infinity;
    for (const traffic::RuntimeWaypointEdge& edge : _route.GetEdges(current)) {
        if (edge.toGlobalId == _route.GetWaypoints()[next] || _route.NodeClosed(edge.toGlobalId)) {
            continue;
        }
        if (const float ahead = _route.AheadOf(edge.toGlobalId); ahead > best) {
            best = ahead;
            farthest = edge.toGlobalId;
        }
    }
    // The plan starts at the chosen successor instead of the current waypoint, so it can't lead
    // back to the missed step right away.
    return farthest >= 0 && PlanTo(destination, true, farthest);
}

// --- What others hear and ask ---

void RoutePlanner::RaiseWaypointReached(int waypoint) {
    // A listener's exception ends in the log, so AdvanceOrLoop still gets to lengthen the route
    // afterwards.
    RaiseSafely([&] { WaypointReached.Raise(waypoint); });
}

void RoutePlanner::RaiseAgendaEvent(const AgendaEvent& event) {
    RaiseSafely([&] { AgendaEventRaised.Raise(event); });
}

bool RoutePlanner::WantsDespawn() const {
    const AgendaState& agenda = _bb.Agenda;
    if (agenda.DespawnRequested) {
        return true;
    }
    // These protect even a vehicle whose route is complete, such as one that has arrived and still
    // has its destination set.
    if (agenda.HoldActive || agenda.ReverseActive || _route.HasDestination()) {
        return false;
    }
    // With a limit of 30 it goes from 30 of hopeless time on; a limit of 0 means that waiting
    // alone is no reason.
    return _bb.Route.Complete ||
           (_settings.HopelessDespawnTime > 0 && _bb.Recovery.HopelessTime >= _settings.HopelessDespawnTime);
}

} // namespace ai_vehicles
