/*
 * Answers questions about places, routes, closures and random walks on the merged graph. Closures
 * are spread from the disabled waypoints in two ways: back along roads that lead nowhere else, and
 * to lane changes that would pass through a row of barriers. RefreshClosures does both when a
 * question needs them and the graph or the set of disabled waypoints has changed since. The walks,
 * the search for neighbours and, through IPathSystem, the pathfinder build on these results. Ids
 * from the grid or a chunk are looked up without a null test, so both must hold only waypoints
 * that the graph has.
 */
#include "game/traffic/graph/PathSystemService.h"

#include "engine/core/Random.h"
#include "game/traffic/graph/MergedGraphPathfinder.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>

namespace traffic {

using engine::Random;
using engine::Vector3;

bool PathSystemService::TryGetNearestWaypoint(Vector3 position, float maxDistance, int& globalId, WaypointType typeMask,
                                              int blockedTags) const {
    // One tag in common with blockedTags is enough to refuse a waypoint. Closures don't count
    // here, so a disabled one can be found.
    globalId = _pathSystem.GetWaypointGrid().FindNearest(position, maxDistance, [&](int id) {
        const RuntimeWaypoint& waypoint = *TryGetWaypoint(id);
        return Matches(typeMask, waypoint.waypointType) && (waypoint.tags & blockedTags) == 0;
    });
    return globalId != noWaypoint;
}

bool PathSystemService::TryFindPath(int fromWaypointId, int toWaypointId, std::vector<RoutePathStep>& route,
                                    const RouteOptions& options) const {
    return MergedGraphPathfinder::TryFindPath(*this, fromWaypointId, toWaypointId, route, options);
}

// --- Closed roads ---

void PathSystemService::RefreshClosures() const {
    // Both numbers are needed: a new graph can have other edges around the same closures, and a
    // closure can change while the graph stays the same.
    if (_closuresFor != std::pair{GetGraphVersion(), _closureSerial}) {
        _closuresFor = {GetGraphVersion(), _closureSerial};
        FindClosedRoads();
        FindClosedLaneChanges();
    }
}

int PathSystemService::FindClosureAhead(int globalId) const {
    // Without closures the tables aren't read, so they may still hold results from before the last
    // one was lifted.
    if (_disabledWaypoints.empty()) {
        return noWaypoint;
    }
    RefreshClosures();
    // A disabled waypoint has no entry of its own; only those that lead to it do.
    const auto road = _closedRoads.find(globalId);
    return road != _closedRoads.end() ? road->second : noWaypoint;
}

bool PathSystemService::IsLaneChangeClosed(int fromGlobalId, int toGlobalId) const {
    if (_disabledWaypoints.empty()) {
        return false;
    }
    RefreshClosures();
    return _closedLaneChanges.contains({fromGlobalId, toGlobalId});
}

// Follows the lane while it leads to a closure and looks at each waypoint for a way out: a
// neighbouring lane that is not disabled, doesn't lead to a closure itself and can still be
// changed to.
bool PathSystemService::IsDeadEnd(int globalId) const {
    constexpr int farthest = 20; // waypoints; beyond the junction that may lie ahead
    int id = globalId;
    for (int i = 0; i < farthest && LeadsToClosure(id); ++i) {
        const std::vector<RuntimeLaneLink>* lanes = TryGetLaneLinks(id);
        const bool hasWayOut = lanes && std::ranges::any_of(*lanes, [this](const RuntimeLaneLink& lane) {
                                   return !IsDisabled(lane.toGlobalId) && !LeadsToClosure(lane.toGlobalId) &&
                                          !IsLaneChangeClosed(lane.fromGlobalId, lane.toGlobalId);
                               });
        if (hasWayOut) {
            return false;
        }
        id = GetNextInLane(id);
    }
    // If the loop hasn't moved, the road ahead is open, and only the waypoint's own closure makes
    // it a dead end. If it has, there was no way out as far as it looked, be it to the closure or
    // for all 20 waypoints.
    return id != globalId || IsDisabled(id);
}

// Back from each closure to the last place where another way leads off.
void PathSystemService::FindClosedRoads() const {
    // Edges are stored with their source only, so whatever leads to a waypoint is searched for
    // around it. An edge longer than this isn't found.
    constexpr float longestEdge = 20.0f; // metres
    _closedRoads.clear();
    const auto isClosed = [this](const RuntimeWaypointEdge& edge) {
        return IsDisabled(edge.toGlobalId) || _closedRoads.contains(edge.toGlobalId);
    };
    std::vector<std::pair<int, int>> open; // with their closures
    for (const int closure : _disabledWaypoints) {
        open.emplace_back(closure, closure);
    }
    while (!open.empty()) {
        const auto [closed, closure] = open.back();
        open.pop_back();
        const RuntimeWaypoint* waypoint = TryGetWaypoint(closed);
        // An id can be disabled without being in the graph; nothing can be spread from it.
        if (!waypoint) {
            continue;
        }
        _pathSystem.GetWaypointGrid().VisitAround(waypoint->worldPosition, longestEdge, [&](int id) {
            const std::vector<RuntimeWaypointEdge>& edges = *TryGetEdges(id);
            const bool leadsThere =
                std::ranges::any_of(edges, [&](const auto& edge) { return edge.toGlobalId == closed; });
            // With A to B to C and C disabled, B is entered first and then A. If A also leads to
            // an open D, it stays out, and is looked at again should D be closed later in this
            // loop. An entry is made once, with the closure that came first, so rings come to an
            // end.
            if (leadsThere && !IsDisabled(id) && std::ranges::all_of(edges, isClosed) &&
                _closedRoads.emplace(id, closure).second) {
                open.emplace_back(id, closure);
            }
        });
    }
}

// The waypoints that follow in the same lane, the first one included.
std::vector<int> PathSystemService::FollowLane(int globalId, float distance) const {
    std::vector<int> lane{globalId};
    const Vector3 start = TryGetWaypoint(globalId)->worldPosition;
    for (int next = GetNextInLane(globalId); next != noWaypoint; next = GetNextInLane(next)) {
        // The distance is measured straight from the first waypoint, not along the lane. The count
        // stops a lane that runs in a ring.
        if (Distance(TryGetWaypoint(next)->worldPosition, start) > distance || std::ranges::count(lane, next) > 0) {
            break;
        }
        lane.push_back(next);
    }
    return lane;
}

// Links between lanes lead some way on. Where barriers stand across both, they would lead through them.
void PathSystemService::FindClosedLaneChanges() const {
    constexpr float longestChange = 30.0f; // metres
    _closedLaneChanges.clear();
    for (const int closed : _disabledWaypoints) {
        const RuntimeWaypoint* barrier = TryGetWaypoint(closed);
        if (!barrier) {
            continue;
        }
        // The barrier itself and what follows it in its lane: the places where a lane change would
        // come out behind it.
        const std::vector<int> beyond = FollowLane(closed, longestChange);
        _pathSystem.GetWaypointGrid().VisitAround(barrier->worldPosition, longestChange, [&](int id) {
            const std::vector<RuntimeLaneLink>* lanes = TryGetLaneLinks(id);
            const RuntimeWaypoint& from = *TryGetWaypoint(id);
            // A product of 0 or less means that the barrier is beside or behind this waypoint, so
            // a change from here doesn't pass it.
            if (!lanes || Dot(barrier->worldPosition - from.worldPosition, from.GetForward()) <= 0) {
                return;
            }
            for (const RuntimeLaneLink& lane : *lanes) {
                if (std::ranges::count(beyond, lane.toGlobalId) > 0) {
                    const float length = Distance(from.worldPosition, TryGetWaypoint(lane.toGlobalId)->worldPosition);
                    // The own lane is followed as far as the link is long. If a link of 15 m comes
                    // out behind the barrier and the own lane has one after 10 m, both lanes are
                    // shut and the link is closed. If the own lane is free, the link stays open as
                    // the way back behind the barrier.
                    const std::vector<int> ownLane = FollowLane(id, length);
                    if (std::ranges::any_of(ownLane, [this](int each) { return IsDisabled(each); })) {
                        _closedLaneChanges.insert({id, lane.toGlobalId});
                    }
                }
            }
        });
    }
}

// --- Walks without a goal ---

bool PathSystemService::IsOpen(int globalId, int blockedTags, int allowedTags) const {
    const RuntimeWaypoint* waypoint = TryGetWaypoint(globalId);
    return waypoint && PassesTags(waypoint->tags, blockedTags, allowedTags) && !IsDisabled(globalId);
}

bool PathSystemService::TryGetRandomNextWaypoint(int fromGlobalId, int& nextGlobalId, std::optional<int> blockedTags,
                                                 int allowedTags) const {
    std::vector<int> path;
    // A walk of two waypoints is the start and its successor, so the last one is the answer.
    const bool leadsOn = TryFillRandomPathFromWaypoint(fromGlobalId, 2, 2, path, blockedTags, allowedTags);
    nextGlobalId = leadsOn ? path.back() : noWaypoint;
    return leadsOn;
}

bool PathSystemService::TryFillRandomPathFromWaypoint(int startWaypointId, int minPathLength, int maxPathLength,
                                                      std::vector<int>& path, std::optional<int> blockedTags,
                                                      int allowedTags) const {
    path.clear();
    if (!TryGetWaypoint(startWaypointId)) {
        return false;
    }
    const int blocked = blockedTags.value_or(WaypointSystemRegistry::GetDefaultBlockedTags());
    // The upper end is raised by one so that maxPathLength itself can be drawn.
    const int length = Random::Shared().Range(minPathLength, maxPathLength + 1);
    int previous = startWaypointId;
    path.push_back(startWaypointId);
    while (static_cast<int>(path.size()) < length) {
        const std::vector<RuntimeWaypointEdge>& edges = *TryGetEdges(path.back());
        const int count = static_cast<int>(edges.size());
        // Starts at a random edge and goes round, so each is tried at most once: of three edges, a
        // first of 2 gives the order 2, 0, 1.
        const int first = Random::Shared().Range(0, count);
        int next = noWaypoint;
        bool leadsOn = false;
        for (int i = 0; i < count && !leadsOn; ++i) {
            const int target = edges[static_cast<std::size_t>((first + i) % count)].toGlobalId;
            // Doesn't turn straight back to where it came from, which links in both directions
            // would allow. At the start, previous is the start itself.
            if (target != previous && target != path.back() && IsOpen(target, blocked, allowedTags)) {
                // With a single edge there is no choice, so the test for a dead end is spared.
                leadsOn = count == 1 || !IsDeadEnd(target);
                // The first open target is kept even if it is a dead end, and gives way to a later
                // one that leads on. So a dead end is entered only where nothing better is left.
                next = leadsOn || next == noWaypoint ? target : next;
            }
        }
        if (next == noWaypoint) {
            break;
        }
        previous = path.back();
        path.push_back(next);
    }
    // minPathLength only bounds the draw. A walk that gets stuck earlier still counts if it has
    // made one step.
    return path.size() >= 2;
}

// --- Neighbours and surroundings ---

bool PathSystemService::TryGetAdjacentLaneWaypoint(int fromGlobalId, LaneSide side, int& laneGlobalId) const {
    laneGlobalId = noWaypoint;
    if (const std::vector<RuntimeLaneLink>* links = TryGetLaneLinks(fromGlobalId)) {
        const auto found = std::ranges::find_if(*links, [&](const RuntimeLaneLink& link) {
            // Unknown takes either side, and the first link in the list that fits wins.
            return (side == LaneSide::Unknown || link.side == side) &&
                   !IsLaneChangeClosed(fromGlobalId, link.toGlobalId);
        });
        laneGlobalId = found == links->end() ? noWaypoint : found->toGlobalId;
    }
    return laneGlobalId != noWaypoint;
}

int PathSystemService::GetWaypointsInRadius(Vector3 center, float radius, std::vector<int>& results,
                                            const WaypointFilter& filter) const {
    results.clear();
    _pathSystem.GetWaypointGrid().VisitAround(center, radius, [&](int id) {
        const RuntimeWaypoint& waypoint = *TryGetWaypoint(id);
        // The 0 blocks no tags, so only the masks of the filter decide. Disabled waypoints are
        // listed too.
        if (Matches(filter.typeMask, waypoint.waypointType) && PassesTags(waypoint.tags, 0, filter.tagsMask) &&
            PassesTags(waypoint.allowedPedTypes, 0, filter.agentMask)) {
            results.push_back(id);
        }
    });
    return static_cast<int>(results.size());
}

bool PathSystemService::TryGetRandomWaypointInRadius(Vector3 center, float radius, int& globalId,
                                                     const WaypointFilter& filter) const {
    std::vector<int> found;
    const int count = GetWaypointsInRadius(center, radius, found, filter);
    // Nothing is drawn from an empty list.
    globalId = count > 0 ? found[static_cast<std::size_t>(Random::Shared().Range(0, count))] : noWaypoint;
    return count > 0;
}

std::vector<int> PathSystemService::GetAllWaypointsWithTags(int tagMask) const {
    std::vector<int> found;
    for (const auto& [pathId, chunk] : _pathSystem.GetChunksByPathId()) {
        // One tag in common is enough, and a mask of 0 finds nothing. This goes through the whole
        // graph, so its cost grows with all that is registered.
        std::ranges::copy_if(chunk.Waypoints, std::back_inserter(found),
                             [&](int id) { return (TryGetWaypoint(id)->tags & tagMask) != 0; });
    }
    return found;
}

} // namespace traffic
