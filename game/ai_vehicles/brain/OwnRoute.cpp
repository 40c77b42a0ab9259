/*
 * Reads the route on the blackboard against the road graph and the vehicle's pose, to tell what
 * lies ahead and where a place lies beside the route. The graph comes through EnsureQuery, which
 * looks it up at most once a frame; the other methods use what it last found and give a fallback
 * when there is none. RoutePointAhead walks the legs between waypoints, and the questions about
 * lying beside the route build on the point and direction that it returns. NoteNewRoute stores the
 * graph version that GraphChanged compares against, so it belongs after each new route.
 */
#include "game/ai_vehicles/brain/OwnRoute.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/LanesBeside.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::infinity;
using traffic::TrafficRuleSystem;

namespace {

constexpr float sameLine = 1.0f; // metres by which stop lines of two lanes may differ
constexpr int routeAhead = 25;   // waypoints

} // namespace

// --- Its waypoints ---

int OwnRoute::GetCurrentWaypoint() const {
    const RouteState& route = _bb.Route;
    const bool isOnRoute = route.Index >= 0 && route.Index < static_cast<int>(route.Waypoints.size());
    return isOnRoute ? route.Waypoints[static_cast<std::size_t>(route.Index)] : noWaypoint;
}

// The fallback also covers a waypoint that the route holds but the graph doesn't know, so callers
// needn't check. On an empty route GetEnd asks for index -1 and gets the vehicle's own place.
Vector3 OwnRoute::WaypointPos(int index) const {
    const std::vector<int>& route = _bb.Route.Waypoints;
    const bool isOnRoute = index >= 0 && index < static_cast<int>(route.size());
    const traffic::RuntimeWaypoint* waypoint =
        isOnRoute && _query ? _query->TryGetWaypoint(route[static_cast<std::size_t>(index)]) : nullptr;
    return waypoint ? waypoint->worldPosition : _own.GetPosition();
}

int OwnRoute::FindLineBeforeEnd() const {
    constexpr float zebra = 12.0f; // metres that a lane goes on behind its line
    // Begins at the last but one, so a control on the end itself doesn't count. With waypoints 5,
    // 10 and 15 m before the end, the first two are looked at and the third gives -1. A route of
    // fewer than two waypoints skips the loop.
    for (int i = static_cast<int>(GetWaypoints().size()) - 2; i >= 0; --i) {
        if (Distance(WaypointPos(i), GetEnd()) > zebra) {
            return -1;
        }
        if (HasControlAt(GetWaypoints()[static_cast<std::size_t>(i)])) {
            return i;
        }
    }
    return -1;
}

bool OwnRoute::RemainingRouteContains(int waypoint) const {
    const std::vector<int>& route = GetWaypoints();
    // An index below 0 searches the whole route, one past the end searches nothing.
    const auto begin = route.begin() + std::clamp<std::ptrdiff_t>(GetIndex(), 0, std::ssize(route));
    return std::find(begin, route.end(), waypoint) != route.end();
}

bool OwnRoute::IsRouteEndWithin(float distance) const {
    // The walk breaks off at the first waypoint beyond the distance, whose sum then fails the test
    // below. With waypoints at 8, 16 and 24 m and a distance of 20, toEnd becomes 24: false. With
    // nothing ahead it stays 0.
    float toEnd = 0;
    WalkAhead([&](int, float walked) {
        toEnd = walked;
        return walked <= distance;
    });
    return toEnd <= distance;
}

void OwnRoute::AimAtRoute() {
    _bb.Wishes.Target = WaypointPos(GetIndex());
    // At the last waypoint both places are the same, and GetLaneForward then falls back to where
    // the body points.
    _bb.Wishes.Next = WaypointPos(std::min(GetIndex() + 1, static_cast<int>(GetWaypoints().size()) - 1));
}

bool OwnRoute::TargetIsBehind() const {
    // Judges the stored target, not the route: AimAtRoute has to run first if it is to speak of
    // the current waypoint.
    return _own.HasController() && Dot(_bb.Wishes.Target - _own.GetPosition(), _own.GetBodyForward()) < 0;
}

Vector3 OwnRoute::GetLaneForward() const {
    const Vector3 way = Flat(_bb.Wishes.Next - _bb.Wishes.Target);
    return way.SquareLength() > 0.01f ? way.Normalized() : _own.GetBodyForward();
}

bool OwnRoute::LaneStepAhead() const {
    const std::vector<int>& route = GetWaypoints();
    const int from = std::clamp(GetIndex(), 0, static_cast<int>(route.size()));
    return from < static_cast<int>(route.size()) && HasLandingWithin(from, static_cast<int>(route.size()) - 1);
}

bool OwnRoute::HasLandingWithin(int first, int last) const {
    // Checks no bounds: the caller has to keep both indices on the route, as LaneStepAhead does by
    // clamping.
    const std::vector<int>& route = GetWaypoints();
    return std::any_of(route.begin() + first, route.begin() + last + 1,
                       [this](int waypoint) { return _bb.Route.LaneSteps.contains(waypoint); });
}

// --- The road graph ---

bool OwnRoute::EnsureQuery() {
    if (const std::int64_t frame = engine::Time::GetFrameCount(); frame != _queryFrame) {
        _queryFrame = frame;
        const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
        const Ref<traffic::IPathQueryService> query = graph ? graph->GetPathQuery() : nullptr;
        if (query != _query) {
            _query = query;
            // Versions of two different graphs can't be compared, so the stored one is dropped and
            // the route counts as laid for another graph.
            _routeGraphVersion = -1;
        }
    }
    return static_cast<bool>(_query);
}

// Without a graph the route counts as unchanged, so losing the graph doesn't by itself call for a
// new route.
bool OwnRoute::GraphChanged() { return EnsureQuery() && _query->GetGraphVersion() != _routeGraphVersion; }

void OwnRoute::NoteNewRoute() {
    // Uses the query unchecked: EnsureQuery must have returned true before.
    _routeGraphVersion = _query->GetGraphVersion();
    ++_routeInstallSerial;
}

float OwnRoute::AheadOf(int waypoint) const {
    Vector3 position;
    if (!_query || !_query->TryGetWaypointPosition(waypoint, position)) {
        return -infinity;
    }
    return Dot(position - _own.GetPosition(), _own.GetBodyForward());
}

Vector3 OwnRoute::WaypointForward(int waypoint, Vector3 fallback) const {
    const traffic::RuntimeWaypoint* found = _query ? _query->TryGetWaypoint(waypoint) : nullptr;
    return found ? found->GetForward() : fallback;
}

bool OwnRoute::FacesAgainstBody(int waypoint) const {
    // An unknown waypoint takes the body's own direction, so it doesn't count as facing against
    // it.
    return _own.HasController() && Dot(WaypointForward(waypoint, _own.GetBodyForward()), _own.GetBodyForward()) < 0;
}

bool OwnRoute::NodeDisabled(int waypoint) const { return _query && _query->IsDisabled(waypoint); }

bool OwnRoute::NodeClosed(int waypoint) const {
    int tags = 0;
    // A waypoint that can't be looked up counts as closed, whereas NodeDisabled says false without
    // a graph.
    return !_query || !_query->TryGetWaypointTags(waypoint, tags) || (tags & _settings.defaultBlockedMask) != 0 ||
           NodeDisabled(waypoint);
}

std::span<const traffic::RuntimeWaypointEdge> OwnRoute::GetEdges(int waypoint) const {
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query ? _query->TryGetEdges(waypoint) : nullptr;
    // The span only views the vector that the query handed out, so don't keep it beyond a change
    // of the graph.
    return edges ? std::span(*edges) : std::span<const traffic::RuntimeWaypointEdge>();
}

bool OwnRoute::IsTravelEdge(int from, int to) const {
    return std::ranges::any_of(GetEdges(from), [to](const auto& edge) { return edge.toGlobalId == to; });
}

int OwnRoute::StraightestSuccessor(int waypoint, int back, Vector3 direction) const {
    Vector3 from;
    if (!_query || !_query->TryGetWaypointPosition(waypoint, from)) {
        return noWaypoint;
    }
    int straightest = noWaypoint;
    float best = -infinity;
    for (const traffic::RuntimeWaypointEdge& edge : GetEdges(waypoint)) {
        Vector3 to;
        // Leaves out the way back and an edge onto itself, so a dead end yields noWaypoint.
        if (edge.toGlobalId == back || edge.toGlobalId == waypoint ||
            !_query->TryGetWaypointPosition(edge.toGlobalId, to)) {
            continue;
        }
        // Both are unit vectors, so this is the cosine of the turn: of edges with 0.2 and 0.95 the
        // second wins. On a tie the first one stays, and a lone edge is taken however sharply it
        // turns.
        const float ahead = Dot((to - from).Normalized(), direction.Normalized());
        if (ahead > best) {
            best = ahead;
            straightest = edge.toGlobalId;
        }
    }
    return straightest;
}

bool OwnRoute::HasControlAt(int waypoint) {
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    return rules && rules->TryGetControl(waypoint);
}

// A route that began beyond a light would know nothing of it.
bool OwnRoute::HasControlBefore(int waypoint) const {
    // For a waypoint 30 m ahead the search ends at 29 m, so a stop line level with it isn't taken
    // for one before it. An unknown waypoint gives -infinity, and the first comparison then
    // returns false.
    const float end = AheadOf(waypoint) - sameLine;
    // A negative index turns into a huge unsigned one, and the loop doesn't run.
    for (std::size_t i = static_cast<std::size_t>(GetIndex()); i < GetWaypoints().size(); ++i) {
        const float ahead = AheadOf(GetWaypoints()[i]);
        if (ahead >= end) {
            return false;
        }
        // What is already behind the vehicle no longer holds it.
        if (ahead > 0 && HasControlAt(GetWaypoints()[i])) {
            return true;
        }
    }
    return false;
}

// --- Along it and beside it ---

bool OwnRoute::RoutePointAhead(float distance, Vector3& point, Vector3& direction) const {
    // Set before the checks, so that on failure the caller still gets the vehicle's own place and
    // direction.
    point = _own.GetPosition();
    direction = _own.HasController() ? _own.GetBodyForward() : Vector3::Forward();
    const int size = static_cast<int>(GetWaypoints().size());
    // The leg that it drives on runs from the waypoint behind to the one that it heads for; at
    // index 0 the first leg has to do.
    int i = std::max(0, GetIndex() - 1);
    if (size <= 1 || GetIndex() < 0 || GetIndex() >= size || i + 1 >= size) {
        return false;
    }
    Vector3 from = WaypointPos(i), to = WaypointPos(i + 1), leg = Flat(to - from);
    float length = leg.Length();
    if (length < 0.01f) {
        return false;
    }
    direction = leg / length;
    // A route that begins in the next lane begins some way ahead.
    const float begun = Clamp(Dot(point - from, direction), GetIndex() == 0 ? -engine::infinity : 0.0f, length);
    // Counted from the start of the leg. 4 m along a leg of 10 m, a distance of 20 gives 24: 14
    // remain after this leg, and 2 after a next one of 12. At index 0, 6 m short of the first
    // waypoint, a distance of 10 gives 4 m beyond it.
    float left = distance + begun;
    while (left > length) {
        left -= length;
        ++i;
        from = to;
        to = i + 1 < size ? WaypointPos(i + 1) : from;
        leg = Flat(to - from);
        length = leg.Length();
        // Past the last waypoint both ends coincide, so the point stays there and the direction
        // remains that of the last leg.
        if (length < 0.01f) {
            point = from;
            return true;
        }
        direction = leg / length;
    }
    point = from + direction * left;
    return true;
}

// Where its route comes past a place that is about so far ahead: in a bend that is farther along it. `ahead` becomes
// the way there, below 0 behind it.
bool OwnRoute::FindRouteBeside(Vector3 place, float& ahead, Vector3& line, Vector3& way) const {
    constexpr int steps = 3;
    for (int i = 0; i < steps; ++i) {
        ahead = std::max(ahead, 0.0f);
        if (!RoutePointAhead(ahead, line, way)) {
            return false;
        }
        // Corrects the guess by how far the place lies beyond the point found: with 10 m guessed
        // and 3 m over, the next step looks at 13. The clamp above acts only before a look, so the
        // last correction may leave it below 0.
        ahead += Dot(place - line, way);
    }
    return true;
}

// Metres to the right of the way that it is going to drive, however that bends.
float OwnRoute::BesideRoute(Vector3 point) const {
    Vector3 line, way;
    // Takes the straight distance for the distance along the route, in a single step;
    // FindRouteBeside refines it. Without a usable route the answer is 0, as if right on it.
    return RoutePointAhead(DistXZ(point, _own.GetPosition()), line, way) ? Dot(point - line, RightOf(way)) : 0.0f;
}

// The place lies on the vehicle's own way where that runs another way than now: in a bend, or coming back.
bool OwnRoute::OwnRouteNear(Vector3 point) const {
    if (!_own.HasController()) {
        return false;
    }
    const int first = std::max(0, GetIndex() - 2);
    const int last = std::min(static_cast<int>(GetWaypoints().size()) - 1, GetIndex() + routeAhead);
    for (int i = first; i <= last; ++i) {
        // Waypoints 2 m or more from the place don't matter.
        if ((WaypointPos(i) - point).SquareLength() >= 4) {
            continue;
        }
        // Taken across both neighbours, so a bend counts at its corner too.
        const Vector3 way = Flat(WaypointPos(std::min(i + 1, last)) - WaypointPos(std::max(i - 1, first)));
        // Below 0.3 the route runs more than about 72 degrees off the body's direction. A way too
        // short to have a direction counts as well.
        if (way.SquareLength() < 0.01f || Dot(way.Normalized(), _own.GetBodyForward()) < 0.3f) {
            return true;
        }
    }
    return false;
}

bool OwnRoute::InOpposingHalf() const {
    Vector3 point;
    Vector3 direction;
    if (!RoutePointAhead(0, point, direction)) {
        return false;
    }
    const float right = Dot(_own.GetPosition() - point, RightOf(direction));
    // The sign turns the overtaking side positive. With a lane offset of 3 m it has to be more
    // than 1.5 m over.
    return right * SignOf(_settings.OvertakeSide) > _settings.OvertakeLaneOffset * 0.5f;
}

bool OwnRoute::TryGetTravelHalfWidths(int index, float& left, float& right) const {
    left = right = 0;
    const std::vector<int>& route = GetWaypoints();
    if (!_query || index < 0 || index >= static_cast<int>(route.size())) {
        return false;
    }
    const int waypoint = route[static_cast<std::size_t>(index)];
    float graphLeft, graphRight;
    if (!_query->TryGetHalfWidths(waypoint, graphLeft, graphRight)) {
        return false;
    }
    const auto edges = GetEdges(waypoint);
    // The half widths are left and right as the graph runs, so its direction must come from an
    // edge that is neither a made-up reverse nor a merged one.
    const auto edge = std::ranges::find_if(edges, [](const traffic::RuntimeWaypointEdge& each) {
        return !each.isSynthesizedReverse && !each.isMergedExternalEdge;
    });
    Vector3 onward;
    if (edge == edges.end() || !_query->TryGetWaypointPosition(edge->toGlobalId, onward)) {
        return false;
    }
    const Vector3 here = WaypointPos(index);
    const bool isLast = index + 1 == static_cast<int>(route.size());
    // The last waypoint has no next one, so the leg that led there counts, or the body's direction
    // if it is the only one.
    const Vector3 travel = Flat(!isLast     ? WaypointPos(index + 1) - here
                                : index > 0 ? here - WaypointPos(index - 1)
                                            : _own.GetBodyForward());
    const Vector3 graph = Flat(onward - here);
    if (travel.Length() < 0.1f || graph.Length() < 0.1f) {
        return false;
    }
    const float agreement = Dot(travel.Normalized(), graph.Normalized());
    // Nearly square to each other, left and right can't be matched.
    if (std::abs(agreement) <= 0.3f) {
        return false;
    }
    // Driving against the graph swaps the sides: 3 m left and 6 m right become 6 and 3.
    left = agreement > 0 ? graphLeft : graphRight;
    right = agreement > 0 ? graphRight : graphLeft;
    return true;
}

// Of the asphalt there that belongs to those who come the other way.
float OwnRoute::GetOncomingWidth(int index, LaneSide side) const {
    const bool isOnRoute = index >= 0 && index < static_cast<int>(GetWaypoints().size());
    return isOnRoute && _query && side == _settings.OvertakeSide
               ? FindOncomingWidth(*_query, GetWaypoints()[static_cast<std::size_t>(index)])
               : 0.0f;
}

bool OwnRoute::IsOnNarrowRoad() const { return GetOncomingWidth(GetIndex(), _settings.OvertakeSide) > 0; }

} // namespace ai_vehicles
