// Ways to a destination. Some of their waypoints are reached by a change of lane, a hop; it is moved to where the body
// fits through.

#include "game/ai_vehicles/brain/RoutePlanner.h"

#include "game/ai_vehicles/brain/Footprint.h"
#include "game/ai_vehicles/brain/OwnRoute.h"

#include <algorithm>

namespace ai_vehicles {

using engine::infinity;

namespace {

// Where lanes part, several begin at one place, and only one of them may lead there.
bool TryFindWay(const traffic::IPathQueryService& roads, int start, int destination,
                std::vector<traffic::RoutePathStep>& way, const traffic::RouteOptions& options) {
    constexpr float samePlace = 0.5f; // metres
    if (roads.TryFindPath(start, destination, way, options)) {
        return !way.empty();
    }
    Vector3 place;
    std::vector<int> starts;
    roads.TryGetWaypointPosition(start, place);
    roads.GetWaypointsInRadius(place, samePlace, starts, {.typeMask = traffic::WaypointType::Vehicle});
    return std::ranges::any_of(starts, [&](int other) {
        return other != start && !roads.IsDisabled(other) && roads.TryFindPath(other, destination, way, options);
    });
}

} // namespace

bool RoutePlanner::PlanTo(int destination, bool allowLaneChanges, int startOverride) {
    if (destination < 0 || !_route.EnsureQuery()) {
        return false;
    }
    int start = startOverride;
    if (start < 0 && (_route.OnClosureLeg() || _bb.Closure.SlowActive)) {
        start = ClosureSafeStart();
    }
    if (start < 0) {
        if (!_route.GetQuery()->TryGetNearestWaypoint(_own.GetPosition(), _settings.NearestSearchDistance, start,
                                                      _settings.WaypointType)) {
            return false;
        }
        start = StartWaypointAheadOf(start);
        if (_route.NodeDisabled(start) || _route.FacesAgainstBody(start)) {
            return false;
        }
    }
    const traffic::RouteOptions options{.includeLaneChanges = allowLaneChanges,
                                        .blockedTags = _route.ClosureBlockedTags(),
                                        .allowedTags = _settings.allowedMask};
    if (!TryFindWay(*_route.GetQuery(), start, destination, _planScratch, options)) {
        return false;
    }

    RouteState& route = _bb.Route;
    route.Waypoints.clear();
    route.LaneSteps.clear();
    for (const traffic::RoutePathStep& step : _planScratch) {
        route.Waypoints.push_back(step.globalId);
        if (step.viaLaneChange) {
            route.LaneSteps[step.globalId] = step.laneSide;
        }
    }
    if (route.Waypoints.size() == 1) {
        route.Waypoints.push_back(route.Waypoints.front());
    }
    route.Destination = destination;
    route.AllowLaneChanges = allowLaneChanges;
    route.Complete = route.ArrivalAnnounced = false;
    route.Index = FirstIndexAhead();
    for (int i = 0; i <= route.Index; ++i) {
        route.LaneSteps.erase(route.Waypoints[static_cast<std::size_t>(i)]);
    }
    _route.NoteNewRoute();
    SupersedeManoeuvresForNewRoute();
    return true;
}

// --- Where to change lane ---

void RoutePlanner::PlaceHopsClear() {
    if (_hopsPlacedSerial == _route.GetSerial()) {
        return;
    }
    _hopsPlacedSerial = _route.GetSerial();
    RouteState& route = _bb.Route;
    if (route.LaneSteps.empty()) {
        return;
    }
    for (int i = std::max(route.Index + 1, 1); i < static_cast<int>(route.Waypoints.size()); ++i) {
        const int landing = route.Waypoints[static_cast<std::size_t>(i)];
        const auto step = route.LaneSteps.find(landing);
        if (step == route.LaneSteps.end()) {
            continue;
        }
        const LaneSide side = step->second;
        const int takeoff = route.Waypoints[static_cast<std::size_t>(i) - 1];
        for (bool settle : {true, false}) {
            if (_footprint.HopClear(takeoff, landing, _footprint.SettleLagAt(i - 1, 0), settle) ||
                TryShiftHop(i, side, settle)) {
                break;
            }
        }
    }
}

bool RoutePlanner::TryShiftHop(int index, LaneSide side, bool settle) {
    for (int by = 1; by <= MaxHopShift; ++by) {
        if (TryShiftHopEarlier(index, side, by, settle) || TryShiftHopLater(index, side, by, settle)) {
            return true;
        }
    }
    return false;
}

bool RoutePlanner::TryShiftHopEarlier(int index, LaneSide side, int by, bool settle) {
    RouteState& route = _bb.Route;
    const int takeoffIndex = index - 1 - by;
    if (takeoffIndex < std::max(route.Index, 0) || _route.HasLandingWithin(takeoffIndex, index - 1)) {
        return false;
    }
    const int takeoff = route.Waypoints[static_cast<std::size_t>(takeoffIndex)];
    const int oldLanding = route.Waypoints[static_cast<std::size_t>(index)];
    int landing;
    if (!_route.GetQuery()->TryGetAdjacentLaneWaypoint(takeoff, side, landing) || _route.NodeClosed(landing) ||
        !LaneChain(landing, oldLanding, by, _shiftChain) ||
        !_footprint.HopClear(takeoff, landing, _footprint.SettleLagAt(takeoffIndex, 0), settle)) {
        return false;
    }
    std::ranges::copy(_shiftChain, route.Waypoints.begin() + index - by);
    route.LaneSteps.erase(oldLanding);
    route.LaneSteps[landing] = side;
    return true;
}

bool RoutePlanner::TryShiftHopLater(int index, LaneSide side, int by, bool settle) {
    RouteState& route = _bb.Route;
    if (index + by >= static_cast<int>(route.Waypoints.size()) || _route.HasLandingWithin(index + 1, index + by)) {
        return false;
    }
    const int oldTakeoff = route.Waypoints[static_cast<std::size_t>(index) - 1];
    const int landing = route.Waypoints[static_cast<std::size_t>(index + by)];
    if (!StraightChain(oldTakeoff, by, _shiftChain)) {
        return false;
    }
    const int takeoff = _shiftChain.back();
    int beside;
    Vector3 from;
    Vector3 to;
    if (!_route.GetQuery()->TryGetAdjacentLaneWaypoint(takeoff, side, beside) || beside != landing ||
        !_route.GetQuery()->TryGetWaypointPosition(oldTakeoff, from) ||
        !_route.GetQuery()->TryGetWaypointPosition(takeoff, to) ||
        !_footprint.HopClear(takeoff, landing, _footprint.SettleLagAt(index - 1, Distance(from, to)), settle)) {
        return false;
    }
    route.LaneSteps.erase(route.Waypoints[static_cast<std::size_t>(index)]);
    std::ranges::copy(_shiftChain, route.Waypoints.begin() + index);
    route.LaneSteps[landing] = side;
    return true;
}

// --- Walks through the graph ---

bool RoutePlanner::LaneChain(int from, int to, int count, std::vector<int>& chain) const {
    chain = {from};
    while (static_cast<int>(chain.size()) < count) {
        const int next = OpenSuccessorToward(chain.back(), to);
        if (next < 0) {
            return false;
        }
        chain.push_back(next);
    }
    return _route.IsTravelEdge(chain.back(), to);
}

bool RoutePlanner::StraightChain(int from, int count, std::vector<int>& chain) const {
    chain.clear();
    int back = noWaypoint;
    while (static_cast<int>(chain.size()) < count) {
        const int next = _route.StraightestSuccessor(from, back, _route.WaypointForward(from, _own.GetBodyForward()));
        if (next < 0 || _route.NodeClosed(next)) {
            return false;
        }
        chain.push_back(next);
        back = from;
        from = next;
    }
    return true;
}

int RoutePlanner::OpenSuccessorToward(int waypoint, int target) const {
    Vector3 goal;
    if (!_route.GetQuery()->TryGetWaypointPosition(target, goal)) {
        return noWaypoint;
    }
    int nearest = noWaypoint;
    float best = infinity;
    for (const traffic::RuntimeWaypointEdge& edge : _route.GetEdges(waypoint)) {
        Vector3 to;
        if (!_route.NodeClosed(edge.toGlobalId) && _route.GetQuery()->TryGetWaypointPosition(edge.toGlobalId, to) &&
            (goal - to).SquareLength() < best) {
            best = (goal - to).SquareLength();
            nearest = edge.toGlobalId;
        }
    }
    return nearest;
}

} // namespace ai_vehicles
