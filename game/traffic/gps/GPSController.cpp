/*
 * Turns a request for a waypoint, a place, a kind of marker or a list of stops into a route of
 * points with matching waypoint ids, then uses that route up from the front as the player moves.
 * The request is kept as a variant, and the TryRouteTo overloads narrow it down to waypoints until
 * a path is found and BeginRoute takes it over. A failed try leaves the old route in place, and
 * its reason in _pendingReason makes ManagedUpdate try again. Routes aren't edited in place:
 * SetRoute swaps in a new shared one and sets the flag that the next Tell hands on. A request made
 * before Initialize waits in the same way.
 */
#include "game/traffic/gps/GPSController.h"

#include "engine/core/Log.h"
#include "engine/maths/Flat.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/gps/GPSMarker.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>

namespace traffic {

using engine::Ref;
using engine::Vector3;
using Reason = GPSNoPathReason;

COMPONENT_CODE(GPSController)

namespace {

constexpr float farAway = 30.0f;              // metres from the route's first point: the player isn't on it
// Has to stay below backedUp: a bus may count as there while it is still almost 20 metres short,
// and with a smaller backedUp it would be led to the same place again at once.
constexpr float reached = 20.0f;              // this near to a point it lies behind
constexpr float lost = 100.0f;                // this far away another route is sought
constexpr float passed = 60.0f;               // a bus that was there is so far away again,
constexpr float backedUp = 26.0f;             // or so far before it
// Keeps a route that comes back near its own beginning, as round a block, from being cut at the
// later pass.
constexpr std::size_t progressLookahead = 16; // points in which progress is sought

constexpr float startSearch = 100.0f; // metres around the player
constexpr float startBand = 20.0f;    // in which lanes that lead his way come first
constexpr float turningBand = 50.0f;  // the same for those that lead back, as far as from a yard across the road
constexpr float besideYard = 6.0f;    // as much farther away may a lane be that passes a yard, to be preferred
// A cosine: an edge up to about 75 degrees off the heading still counts as leading that way, so
// bends and slanting lanes pass, but a side road at a right angle doesn't.
constexpr float startAgreement = 0.25f;
constexpr float destinationSearch = 150.0f;

constexpr float largestDetour = 4.0f; // of an extension, times the straight way
constexpr float detourSlack = 300.0f; // metres

// Sums the straight pieces between neighbours. No points or a single one give 0, as the loop
// begins with the second.
float Measure(const std::vector<Vector3>& points) {
    float length = 0.0f;
    for (std::size_t i = 1; i < points.size(); ++i) {
        length += Distance(points[i - 1], points[i]);
    }
    return length;
}

// Both lists are cut by the same count, since a point and its id share an index. `first` may equal
// the size, which gives the empty route that stands for having arrived. The length is left to
// SetRoute.
GPSRoute CutBefore(const GPSRoute& route, std::size_t first) {
    const auto count = static_cast<std::ptrdiff_t>(first);
    GPSRoute rest{{route.gpsPoints.begin() + count, route.gpsPoints.end()},
                  {route.waypointIds.begin() + count, route.waypointIds.end()}};
    return rest;
}

} // namespace

void GPSController::WhenEnabled() {
    if (!_runtimePlayerData) {
        engine::Log::Error(
            "GPSController: _runtimePlayerData is not assigned. No route can be built, since every route starts at the "
            "player.");
    }
    foundation::ManagedUpdateHub::Register(this);
    // Has the next Tell announce the route as new, since the receivers were shown an empty one
    // when this was disabled.
    _positionMoved = true;
}

void GPSController::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    if (HasPath()) { // it is shown again when this is
        // Tell sends whatever _route holds, so an empty route stands in for it during the call.
        // The real one is put back afterwards and can go on from there once this is enabled again.
        const std::shared_ptr<const GPSRoute> route = std::exchange(_route, std::make_shared<GPSRoute>());
        _positionMoved = true;
        Tell(0, false);
        _route = route;
    }
}

void GPSController::Initialize(Ref<IPathQueryService> pathSystem) {
    _pathSystem = pathSystem;
    if (!pathSystem) {
        engine::Log::Error("GPSController.Initialize was given a null path system. GPS is disabled.");
    }
}

// --- Where to ---

void GPSController::SetDestination(int globalWaypointId) { Request(globalWaypointId); }

void GPSController::SetDestination(Vector3 worldPosition) { Request(worldPosition); }

void GPSController::SetDestination(GPSMarkerType markerType) { Request(markerType); }

bool GPSController::SetCustomRoute(std::vector<int> waypointIds) {
    if (waypointIds.empty()) {
        // An empty list can't come true by waiting, so it is reported at once and not stored. This
        // also ends the retries of an earlier request, while the route that is there stays.
        _pendingReason.reset();
        NoPathAvailable.Raise(Reason::CustomRouteNotRoutable);
        return false;
    }
    Request(std::move(waypointIds));
    return !_pendingReason;
}

bool GPSController::SetCustomRoute(std::vector<Vector3> worldPositions) {
    if (worldPositions.empty()) {
        return SetCustomRoute(std::vector<int>{});
    }
    Request(std::move(worldPositions));
    return !_pendingReason;
}

void GPSController::SetRoutingType(WaypointType type) {
    // Without a route nothing needs doing here: a pending request is tried again anyway, and that
    // try reads the new type.
    if (std::exchange(_routingType, type) != type && _destination && HasPath()) {
        // Handed on as a copy, because Request assigns to _destination, and a receiver told of the
        // new route may replace it while the search still uses its argument.
        Request(Destination(*_destination));
    }
}

void GPSController::Request(const Destination& destination) {
    // Lets TickNoPathRetry notice that a listener has asked for something during the event.
    ++_requestCount;
    _destination = destination;
    _pendingReason = TryRoute(destination);
    _noPathTimer = 0;
}

GPSController::Failure GPSController::TryRoute(const Destination& destination) {
    if (!_pathSystem) {
        return Reason::NotInitialized;
    }
    const auto* kind = std::get_if<GPSMarkerType>(&destination);
    // Set before the search, because BeginRoute passes the marker type on to the receivers from
    // within it. Destinations of the other kinds set it to None.
    const GPSMarkerType before = std::exchange(_currentMarkerType, kind ? *kind : GPSMarkerType::None);
    const Failure failure = std::visit([this](const auto& wanted) { return TryRouteTo(wanted); }, destination);
    if (failure) { // the route that there was stays
        _currentMarkerType = before;
    }
    return failure;
}

GPSController::Failure GPSController::TryRouteTo(Vector3 place) {
    Failure failure = Reason::DestinationNotFound;
    for (const int waypoint : FindLanes(place)) {
        failure = TryRouteTo(waypoint);
        // Only a missing way makes the next lane worth a try. Success is an empty Failure, which
        // also differs from this reason and so ends the loop; a missing player would fail for the
        // other lanes just the same.
        if (failure != Reason::NoRouteToDestination) {
            break;
        }
    }
    return failure;
}

GPSController::Failure GPSController::TryRouteTo(GPSMarkerType markerType) {
    Failure failure = Reason::DestinationNotFound;
    // Goes through the places in the order in which FindPlaces returns them and stops at the first
    // that can be reached. With no place at all the reason stays DestinationNotFound, otherwise it
    // is that of the last one tried.
    for (const Vector3 place : GPSMarker::FindPlaces(markerType, GetPlayerPosition())) {
        failure = TryRouteTo(place);
        if (!failure) {
            break;
        }
    }
    return failure;
}

GPSController::Failure GPSController::TryRouteTo(const std::vector<Vector3>& places) {
    std::vector<int> waypoints;
    for (const Vector3 place : places) {
        int nearest = noWaypoint;
        if (!_pathSystem->TryGetNearestWaypoint(place, destinationSearch, nearest, _routingType)) {
            return Reason::DestinationNotFound;
        }
        // Places close together may share a waypoint. Only neighbours are merged: A, A, B becomes
        // A, B, but A, B, A keeps its way back.
        if (waypoints.empty() || waypoints.back() != nearest) {
            waypoints.push_back(nearest);
        }
    }
    return TryRouteTo(waypoints);
}

// The list must not be empty, as front() and back() are read; SetCustomRoute turns empty ones away
// before. One leg that can't be found fails the whole route, so a part of it is never shown.
GPSController::Failure GPSController::TryRouteTo(const std::vector<int>& waypointIds) {
    int from = noWaypoint;
    if (!_runtimePlayerData || !_runtimePlayerData->HasPlayer()) {
        return Reason::NoPlayer;
    }
    if (!TryGetRouteStart(1, waypointIds.front(), from)) {
        return Reason::NoWaypointNearPlayer;
    }
    GPSRoute route;
    for (const int waypoint : waypointIds) {
        // A stop that equals the one before, or the start itself, needs no leg. If that holds for
        // all of them the route stays empty and is refused below.
        if (waypoint != from && (!_pathSystem->TryGetWaypoint(waypoint) || !TryGoOn(route, from, waypoint))) {
            return Reason::CustomRouteNotRoutable;
        }
        from = waypoint;
    }
    if (route.gpsPoints.empty()) {
        return Reason::RouteHadNoPositions;
    }
    BeginRoute(std::move(route), waypointIds.back(), true);
    return {};
}

// To another waypoint from the one where the route ends, or is to begin.
bool GPSController::TryGoOn(GPSRoute& route, int from, int to) const {
    std::vector<RoutePathStep> steps;
    if (!TryFindPath(from, to, steps)) {
        return false;
    }
    for (const RoutePathStep& step : steps) {
        // A leg may begin with the waypoint on which the last one ended. Dropping the repeat keeps
        // a point from standing twice: 1, 4, 5 followed by 5, 9 becomes 1, 4, 5, 9.
        if (route.waypointIds.empty() || route.waypointIds.back() != step.globalId) {
            route.gpsPoints.push_back(_pathSystem->TryGetWaypoint(step.globalId)->worldPosition);
            route.waypointIds.push_back(step.globalId);
        }
    }
    return true;
}

void GPSController::BeginRoute(GPSRoute route, int destination, bool isLocked) {
    // Route, destination and lock are all set before the receivers are called, so that one which
    // asks back sees them agree. The loop runs over a copy of the list, since a receiver may
    // register another meanwhile.
    SetRoute(std::move(route));
    _currentDestinationId = destination;
    _isRouteLocked = isLocked;
    for (const Ref<IGPSUpdateReciver>& receiver : std::vector(_recivers)) {
        if (receiver) {
            receiver->OnDestinationUpdated(_currentMarkerType);
        }
    }
}

// The nearest waypoint to a place, and then those of other roads and carriageways: the nearest may lie where nothing
// leads from here.
std::vector<int> GPSController::FindLanes(Vector3 place) const {
    constexpr std::size_t most = 6;
    constexpr float beside = 60.0f; // metres along a lane that leads the same way
    const auto get = [this](int id) -> const RuntimeWaypoint& { return *_pathSystem->TryGetWaypoint(id); };
    std::vector<int> near;
    _pathSystem->GetWaypointsInRadius(place, destinationSearch, near,
                                      {.typeMask = _routingType, .tagsMask = GetAllowedTags()});
    // Sorting first makes the nearest waypoint of each lane the one that is kept, and the result
    // is in the order in which TryRouteTo is to try them.
    std::ranges::sort(near, {}, [&](int id) { return Distance(get(id).worldPosition, place); });
    std::vector<int> lanes;
    for (const int id : near) {
        // Drops a waypoint within 60 metres of a kept one if their directions differ by less than
        // about 45 degrees. A neighbouring lane 4 metres away, leading the same way, goes; the
        // oncoming one, with a product near -1, stays as a choice of its own.
        const bool isKnown = std::ranges::any_of(lanes, [&](int lane) {
            return Distance(get(id).worldPosition, get(lane).worldPosition) < beside &&
                   Dot(get(id).GetForward(), get(lane).GetForward()) > 0.7f;
        });
        if (!isKnown && lanes.size() < most) {
            lanes.push_back(id);
        }
    }
    return lanes;
}

GPSController::Failure GPSController::TryRouteTo(int globalWaypointId) {
    const RuntimeWaypoint* goal = _pathSystem->TryGetWaypoint(globalWaypointId);
    if (!goal || !Matches(_routingType, goal->waypointType)) {
        return Reason::DestinationNotRoutable;
    }
    if (!_runtimePlayerData || !_runtimePlayerData->HasPlayer()) {
        return Reason::NoPlayer;
    }
    int start = noWaypoint;
    if (!TryGetRouteStart(1, globalWaypointId, start)) {
        return Reason::NoWaypointNearPlayer;
    }
    std::vector<RoutePathStep> steps;
    // Three tries, from the least trouble for the driver to the most: from the lane that leads his
    // way, then, for a yard, from any close beside him, and last from a lane that leads back.
    if (!TryFindPath(start, globalWaypointId, steps) && !TryFindPathBeside(globalWaypointId, steps)) {
        // The result needn't be looked at: it only says whether a waypoint is near, which the
        // first call has already shown for the same position. Where no lane leads back, `start` is
        // the nearest one again.
        TryGetRouteStart(-1, globalWaypointId, start); // he has to turn round
        if (!TryFindPath(start, globalWaypointId, steps)) {
            return Reason::NoRouteToDestination;
        }
    }
    GPSRoute route;
    for (const RoutePathStep& step : steps) {
        route.gpsPoints.push_back(_pathSystem->TryGetWaypoint(step.globalId)->worldPosition);
        route.waypointIds.push_back(step.globalId);
    }
    BeginRoute(std::move(route), globalWaypointId, false);
    return {};
}

void GPSController::TickNoPathRetry(float deltaTime) {
    if (!_pendingReason) {
        return;
    }
    _noPathTimer += deltaTime;
    if (_noPathTimer >= _noPathRetryInterval) {
        _noPathTimer = 0;
        // A listener may ask for another destination or clear the path during the event. The first
        // changes the count and the second empties the reason; in both cases the old request must
        // not be searched again.
        const int before = _requestCount;
        NoPathAvailable.Raise(*_pendingReason);
        if (_pendingReason && _requestCount == before) { // else a listener has had it searched already
            _pendingReason = TryRoute(*_destination);
        }
    }
}

// The nearest lane that leads where the player looks, or with `way` -1 back from there. Or else the nearest one.
bool GPSController::TryGetRouteStart(float way, int goal, int& globalId) const {
    const engine::SceneObject& player = *_runtimePlayerData->GetPlayer();
    const Vector3 position = player.GetPosition();
    const Vector3 heading = Flat(player.GetForward()).Normalized() * way;
    const bool hasNearest = _pathSystem->TryGetNearestWaypoint(position, startSearch, globalId, _routingType);
    if (hasNearest && IsInYard(*_pathSystem, globalId) &&
        !IsInYardOf(globalId, goal)) { // perhaps he only passes its slip road
        const float distance = Distance(_pathSystem->TryGetWaypoint(globalId)->worldPosition, position);
        int passing = noWaypoint;
        // The lane that passes may be up to 6 metres farther off than the yard's: with the yard
        // lane at 4 metres, the search reaches to 10. If none is there, the yard lane stays the
        // start.
        if (_pathSystem->TryGetNearestWaypoint(position, distance + besideYard, passing, _routingType, GetYardTag())) {
            globalId = passing;
        }
    }
    // The nearest waypoint is good enough if it leads the right way, or if there is no level
    // heading to compare with.
    if (!hasNearest || heading == Vector3::Zero() || LeavesTowards(globalId, heading)) {
        return hasNearest;
    }
    std::vector<int> around;
    // The band is wider for turning round, since the lanes that lead back lie across the road.
    // When none in it fits, globalId still holds the nearest waypoint, so the result is true
    // either way.
    _pathSystem->GetWaypointsInRadius(position, way < 0 ? turningBand : startBand, around, {.typeMask = _routingType});
    float shortest = engine::infinity;
    for (const int waypoint : around) {
        const float distance = Distance(_pathSystem->TryGetWaypoint(waypoint)->worldPosition, position);
        if (distance < shortest && LeavesTowards(waypoint, heading)) {
            shortest = distance;
            globalId = waypoint;
        }
    }
    return true;
}

// Into a yard from a lane beside his own: right before its slip road no lane change leads over there any more, but he
// can still turn off.
bool GPSController::TryFindPathBeside(int goal, std::vector<RoutePathStep>& steps) const {
    constexpr float beside = 6.0f; // metres
    if (!IsInYard(*_pathSystem, goal)) {
        return false;
    }
    const engine::SceneObject& player = *_runtimePlayerData->GetPlayer();
    const Vector3 heading = Flat(player.GetForward()).Normalized();
    std::vector<int> around;
    _pathSystem->GetWaypointsInRadius(player.GetPosition(), beside, around, {.typeMask = _routingType});
    // Stops at the first waypoint from which a path is found, and `steps` then holds that path.
    // They are tried in the order of the radius query, not by distance.
    return std::ranges::any_of(
        around, [&](int waypoint) { return LeavesTowards(waypoint, heading) && TryFindPath(waypoint, goal, steps); });
}

// Other yards lie farther away.
bool GPSController::IsInYardOf(int waypoint, int goal) const {
    // Taken as the crow flies. The caller has already made sure that the waypoint is in a yard;
    // this only decides whether it is the goal's.
    constexpr float longest = 250.0f; // metres
    return IsInYard(*_pathSystem, goal) && Distance(_pathSystem->TryGetWaypoint(waypoint)->worldPosition,
                                                    _pathSystem->TryGetWaypoint(goal)->worldPosition) < longest;
}

bool GPSController::LeavesTowards(int globalId, Vector3 heading) const {
    const Vector3 from = _pathSystem->TryGetWaypoint(globalId)->worldPosition;
    // One fitting edge is enough, so a waypoint before a fork suits either branch. One without
    // edges never fits, as no route could go on from there.
    return std::ranges::any_of(*_pathSystem->TryGetEdges(globalId), [&](const RuntimeWaypointEdge& edge) {
        return Dot(Flat(_pathSystem->TryGetWaypoint(edge.toGlobalId)->worldPosition - from).Normalized(), heading) >=
               startAgreement;
    });
}

// Footpaths have tags of their own, with the same bits.
int GPSController::GetAllowedTags() const { return _routingType == WaypointType::Vehicle ? _gpsAllowedTags : 0; }

bool GPSController::TryFindPath(int from, int to, std::vector<RoutePathStep>& steps) const {
    // Yards are avoided, not blocked, because a destination may lie in one. Lane changes are left
    // out for pedestrians.
    const bool isFound =
        _pathSystem->TryFindPath(from, to, steps,
                                 {.includeLaneChanges = !Matches(_routingType, WaypointType::Pedestrian),
                                  .keepsToKerb = true,
                                  .blockedTags = 0,
                                  .allowedTags = GetAllowedTags(),
                                  .avoidedTags = GetYardTag(),
                                  .typeMask = _routingType});
    ChangeLanesInTime(steps);
    return isFound;
}

// Into the fast lane, as before a right turn or a closed lane, where its driver can still see the arrows and get over.
void GPSController::ChangeLanesInTime(std::vector<RoutePathStep>& steps) const {
    constexpr float earlier = 100.0f; // metres
    const auto getPlace = [&](std::size_t i) { return _pathSystem->TryGetWaypoint(steps[i].globalId)->worldPosition; };
    for (std::size_t change = 1; change < steps.size(); ++change) {
        if (steps[change].laneSide != LaneSide::Right) {
            continue;
        }
        std::size_t from = change - 1;
        // Stops at an earlier lane change too, so that the new piece can't swallow it.
        while (from > 0 && !steps[from].viaLaneChange && Distance(getPlace(from), getPlace(change)) < earlier) {
            --from;
        }
        std::vector<RoutePathStep> lane;
        while (from + 1 < change && lane.empty()) {
            // Tries the earliest place first and comes nearer until the right lane leads through
            // to the change. `from` has moved on by then, so the waypoint that is left stays in
            // the path and the new lane goes in behind it.
            lane = FollowFastLane(steps[from++].globalId, steps[change].globalId);
        }
        if (!lane.empty()) {
            const auto begin = steps.begin() + static_cast<std::ptrdiff_t>(from);
            steps.erase(begin, steps.begin() + static_cast<std::ptrdiff_t>(change) + 1);
            // The index of the last step put in, so that the loop goes on behind it. With from = 5
            // and a lane of 6 steps, that is 10.
            change = from + lane.size() - 1;
            steps.insert(steps.begin() + static_cast<std::ptrdiff_t>(from), lane.begin(), lane.end());
        }
    }
}

// From beside a waypoint to another one; empty where that lane isn't there yet, is closed, or leads elsewhere.
std::vector<RoutePathStep> GPSController::FollowFastLane(int beside, int to) const {
    constexpr std::size_t most = 40; // waypoints
    int next = noWaypoint;
    if (!_pathSystem->TryGetAdjacentLaneWaypoint(beside, LaneSide::Right, next)) {
        return {};
    }
    std::vector<RoutePathStep> lane{{next, true, LaneSide::Right}};
    // The limit also ends a lane that runs in a circle. A closed waypoint ends the walk before its
    // successor is looked up, and the lane is then refused below unless that waypoint is the goal.
    while (next != to && lane.size() < most && !_pathSystem->IsDisabled(next)) {
        next = _pathSystem->GetNextInLane(next);
        lane.push_back(RoutePathStep::Travel(next));
    }
    return next == to ? lane : std::vector<RoutePathStep>();
}

// --- The route ---

bool GPSController::TryGetRouteEnd(int& globalId) const {
    globalId = HasPath() ? _route->waypointIds.back() : noWaypoint;
    return _pathSystem && HasPath();
}

bool GPSController::ExtendRoute(int globalWaypointId) {
    int end = noWaypoint;
    if (!TryGetRouteEnd(end) || _isRouteLocked) {
        return false;
    }
    // A copy, because the shared route is const and receivers may still hold it. Failing below
    // therefore changes nothing.
    GPSRoute route = *_route;
    const auto known = std::ranges::find(route.waypointIds, globalWaypointId);
    // The new end already lies on the way: everything behind it is cut off, and no search is
    // needed.
    if (known != route.waypointIds.end()) {
        const auto count = static_cast<std::size_t>(known - route.waypointIds.begin()) + 1;
        route.waypointIds.resize(count);
        route.gpsPoints.resize(count);
    } else {
        const Vector3 lastPoint = route.gpsPoints.back();
        if (!TryGoOn(route, end, globalWaypointId)) {
            return false;
        }
        const float straight = Distance(lastPoint, route.gpsPoints.back());
        // Compares what was added with the straight way from the old end. For 200 metres straight,
        // up to 4 * 200 + 300 = 1100 metres are taken; the 300 let short extensions go round a
        // block.
        if (Measure(route.gpsPoints) - _route->length > largestDetour * straight + detourSlack) {
            return false;
        }
    }
    // If the route already ends there it is left alone, so that receivers aren't told of a change.
    if (route.gpsPoints.size() != _route->gpsPoints.size()) {
        SetRoute(std::move(route));
    }
    _currentDestinationId = globalWaypointId;
    // Later searches, as after a change of the routing type, have to lead to the new end and not
    // to what was first asked for.
    _destination = globalWaypointId;
    _pendingReason.reset();
    return true;
}

void GPSController::KeepBeside(Vector3 place) {
    constexpr float halfRoad = 12.0f, longestDetour = 50.0f; // metres
    const std::vector<int>& ids = _route->waypointIds;
    const auto isBeside = [&](Vector3 point) { return Distance(point, place) < halfRoad; };
    int there = noWaypoint;
    // Gives up when the route is locked, doesn't come by the place, has no other lane there, or
    // already uses that waypoint. An empty route ends here as well, as none of its points is near,
    // so front() and back() below have something to read.
    if (_isRouteLocked || std::ranges::none_of(_route->gpsPoints, isBeside) ||
        !_pathSystem->TryGetNearestWaypoint(place, halfRoad, there, _routingType, GetYardTag()) ||
        std::ranges::find(ids, there) != ids.end()) {
        return;
    }
    GPSRoute route;
    // Searched in two legs, from the first waypoint to the lane and on to the same end. The result
    // is taken only if it adds less than 50 metres.
    if (TryGoOn(route, ids.front(), there) && TryGoOn(route, there, ids.back()) &&
        Measure(route.gpsPoints) < _route->length + longestDetour) {
        SetRoute(std::move(route));
    }
}

void GPSController::ClearPath() {
    SetRoute({});
    _destination.reset();
    _currentDestinationId = noWaypoint;
    _currentMarkerType = GPSMarkerType::None;
    _isRouteLocked = false;
    _pendingReason.reset();
    // Comes last, so that the receivers get the empty route together with the cleared marker type.
    Tell(0, false);
}

// The length is measured here, so whoever builds or cuts a route needn't keep it right. A new
// object is made each time, and receivers that still hold the old one don't see it change.
void GPSController::SetRoute(GPSRoute route) {
    route.length = Measure(route.gpsPoints);
    _route = std::make_shared<const GPSRoute>(std::move(route));
    _positionMoved = true;
}

void GPSController::BeginFromHere() {
    if (HasPath() && !_isRouteLocked && !_pendingReason) { // else another place is being looked for
        // Goes to the waypoint and not through TryRoute, so the marker type stays as it is. If it
        // fails, the reason starts the retries, and those use the stored destination.
        _pendingReason = TryRouteTo(_currentDestinationId);
        _noPathTimer = 0;
    }
}

void GPSController::AdvanceRouteProgress(Vector3 player) {
    const std::vector<Vector3>& points = _route->gpsPoints;
    std::size_t first = 0;
    float nearest = reached;
    // Finds the nearest of the first 16 points, if one is within 20 metres. Otherwise `first`
    // stays 0 and nothing is cut.
    for (std::size_t i = 0; i < std::min(points.size(), progressLookahead); ++i) {
        const float distance = Distance(points[i], player);
        if (distance < nearest) {
            nearest = distance;
            first = i;
        }
    }
    // Also drops points the player has passed, judged by the direction to the next one. With
    // points at 0, 10, 30 and 60 metres and the player at 12, the nearest is 10; he is beyond it,
    // so 30 becomes the first, and there the product is below 0.
    while (first + 1 < points.size() && Distance(points[first], player) < reached &&
           Dot(player - points[first], points[first + 1] - points[first]) >= 0) {
        ++first;
    }
    // The last point has no next one to give a direction, so being near is enough. `first` then
    // equals the size, and the cut leaves an empty route.
    if (first + 1 == points.size() && Distance(points[first], player) < reached) {
        ++first;
    }
    if (first > 0) {
        SetRoute(CutBefore(*_route, first));
    }
}

// A lane may be closed after the way was found, as by barriers that come with their tile.
void GPSController::AvoidClosures() {
    const int version = _pathSystem->GetGraphVersion();
    // The exchange makes this a single look for each version of the graph, as searching the route
    // for closed waypoints every frame would be wasteful. If no other way is found the old route
    // stays.
    if (std::exchange(_graphVersion, version) != version && _pathSystem->HasDisabledWaypoints() &&
        std::ranges::any_of(_route->waypointIds, [this](int id) { return _pathSystem->IsDisabled(id); })) {
        TryRouteTo(_currentDestinationId);
    }
}

// --- Each frame ---

void GPSController::ManagedUpdate(float deltaTime) {
    // Runs before the checks below, so that a request made without a path system or a player is
    // still reported and tried again.
    TickNoPathRetry(deltaTime);
    if (!_pathSystem || !_runtimePlayerData || !_runtimePlayerData->HasPlayer()) {
        return;
    }
    const Vector3 player = GetPlayerPosition();
    // Must come before the test for a path, since having arrived means that there is none.
    if (HasArrived() && HasLeftDestination(player)) {
        _pendingReason = TryRouteTo(_currentDestinationId);
        _noPathTimer = 0;
    }
    if (!HasPath()) {
        return;
    }
    AdvanceRouteProgress(player);
    if (!HasPath()) { // there
        // The stops have been driven, so a driver who leaves the end is led back by an ordinary
        // route that may change.
        _isRouteLocked = false;
        Tell(0, false);
        // Receivers hear of the arrival once: in the next frame the route is already empty and the
        // earlier test returns.
        return;
    }
    if (!_isRouteLocked) {
        AvoidClosures();
    }
    const float toRoute = Distance(player, _route->gpsPoints.front());
    // A locked route isn't searched anew however far off the player is; he is only marked as far
    // from it, from 30 metres on.
    if (toRoute < lost || _isRouteLocked) {
        Tell(GetDistance(), toRoute >= farAway);
    } else {
        BeginFromHere();
    }
}

// A driver who passes his stand instead of turning in is led there again, as is one who backs up for another try.
bool GPSController::HasLeftDestination(Vector3 player) const {
    const RuntimeWaypoint* destination = _pathSystem->TryGetWaypoint(_currentDestinationId);
    if (!destination) {
        return false;
    }
    const Vector3 way = destination->worldPosition - player;
    // The product is how far the destination lies ahead along the bus. At 30 metres ahead he has
    // backed up and is led again; at 30 metres behind he has only driven on, and that counts from
    // 60.
    return way.Length() > passed || Dot(way, _runtimePlayerData->GetPlayer()->GetForward()) > backedUp;
}

float GPSController::GetDistance() const {
    // The way to the first point is taken as a straight line, and the rest was measured in
    // SetRoute.
    return HasPath() ? Distance(GetPlayerPosition(), _route->gpsPoints.front()) + _route->length : 0.0f;
}

void GPSController::RegisterGPSUpdateReciver(Ref<IGPSUpdateReciver> receiver) {
    // Registering twice would have a receiver called twice for each update.
    if (receiver && std::ranges::find(_recivers, receiver) == _recivers.end()) {
        _recivers.push_back(receiver);
    }
}

void GPSController::Tell(float distance, bool isFar) {
    // Reading the flag clears it, so only the first Tell after a change reports one. The info is
    // built once before the loop, so that all receivers get the same flag.
    const GPSInfoData info{_currentMarkerType,  distance, std::exchange(_positionMoved, false), isFar,
                           GetPlayerPosition(), _route};
    for (const Ref<IGPSUpdateReciver>& receiver : std::vector(_recivers)) {
        if (receiver && std::ranges::find(_recivers, receiver) != _recivers.end()) {
            receiver->OnGPSUpdate(info);
        }
    }
}

Vector3 GPSController::GetPlayerPosition() const {
    const bool hasPlayer = _runtimePlayerData && _runtimePlayerData->HasPlayer();
    return hasPlayer ? _runtimePlayerData->GetPlayer()->GetPosition() : Vector3::Zero();
}

} // namespace traffic
