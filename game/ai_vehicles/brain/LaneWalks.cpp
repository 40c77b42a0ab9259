// A route along the lane beside: from a waypoint of it that the vehicle can reach, and then on at random.

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/VehicleContext.h"

#include <algorithm>

namespace ai_vehicles {

static constexpr float sameLine = 1.0f; // metres by which stop lines of two lanes may differ

// Finds an anchor in the lane beside and fills walk with a random route from it. A walk that
// doesn't end blocked will do. When leaving a closed lane, one that ends blocked will do too if
// its end lies at least ClosedLaneMinGain farther ahead than the end of the present route.
// Otherwise mustReach is infinite and no blocked end passes.
bool VehicleContext::TryPlanLaneWalk(LaneSide side, std::vector<int>& walk, bool leavingClosedLane) {
    const float mustReach =
        leavingClosedLane && !GetRoute().empty() ? AheadOf(GetRoute().back()) + ClosedLaneMinGain : engine::infinity;
    float pastAhead = -engine::infinity;
    while (true) {
        bool sawBlocked;
        const int anchor = FindLaneAnchor(side, sawBlocked, leavingClosedLane, pastAhead);
        if (anchor == noWaypoint) {
            return false;
        }
        if (TryWalkFrom(anchor, walk, mustReach)) {
            return true;
        }
        if (!leavingClosedLane) {
            return false;
        }
        // The next search takes only anchors farther ahead than this one: after a failure at 12 m,
        // the one at 12 m is refused. Without this the loop would get the same anchor again and
        // never end.
        pastAhead = AheadOf(anchor);
    }
}

// Tries the waypoints of the own route first and, only when leaving a closed lane, those just
// beyond its end. sawBlocked tells the caller that a place at a fitting distance was found but
// closed.
int VehicleContext::FindLaneAnchor(LaneSide side, bool& sawBlocked, bool leavingClosedLane, float pastAhead) const {
    sawBlocked = false;
    const std::vector<int>& route = GetRoute();
    const int index = GetIndex(), size = static_cast<int>(route.size());
    if (side == LaneSide::Unknown || index < 0 || index >= size || !_hasController || !_query) {
        return noWaypoint;
    }
    // The lane's waypoint beside one of the own lane, when it lies far enough ahead and is open.
    const auto findBeside = [&](int waypoint, float nearest, float farthest) {
        int beside;
        if (!TryGetLaneBeside(waypoint, side, beside)) {
            return noWaypoint;
        }
        const float ahead = AheadOf(beside);
        if (ahead < nearest || ahead > farthest || ahead <= pastAhead) {
            return noWaypoint;
        }
        sawBlocked |= NodeClosed(beside);
        return NodeClosed(beside) ? noWaypoint : beside;
    };
    const float nearest = std::max(6.0f, _bb.Vehicle.Speed * LaneAnchorLeadTime);
    const int end = std::min(size, index + std::max(1, OvertakePassWaypoints));
    for (int i = index; i < end; ++i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        const int anchor = AheadOf(waypoint) > 0 ? findBeside(waypoint, nearest, engine::infinity) : noWaypoint;
        if (anchor != noWaypoint) {
            // The first open anchor decides. With a light or the like before it the search gives
            // up, as anchors farther on would lie beyond it too.
            return HasControlBefore(anchor) ? noWaypoint : anchor;
        }
    }
    const std::vector<traffic::RuntimeWaypointEdge>* onward = _query->TryGetEdges(route.back());
    if (!leavingClosedLane || !onward) {
        return noWaypoint;
    }
    // The last but one waypoint is left out below, so that an edge leading straight back isn't
    // taken for a way onward.
    const int before = size > 1 ? route[static_cast<std::size_t>(size) - 2] : noWaypoint;
    for (const traffic::RuntimeWaypointEdge& edge : *onward) {
        const int anchor = edge.toGlobalId != before
                               ? findBeside(edge.toGlobalId, ClosedLaneJoinAhead.x, ClosedLaneJoinAhead.y)
                               : noWaypoint;
        if (anchor != noWaypoint) {
            return anchor;
        }
    }
    return noWaypoint;
}

// A route that began beyond a light would know nothing of it.
bool VehicleContext::HasControlBefore(int waypoint) const {
    // With the anchor at 20 m, waypoints from 19 m on end the search, so a stop line level with
    // the anchor doesn't count as before it.
    const float end = AheadOf(waypoint) - sameLine;
    for (std::size_t i = static_cast<std::size_t>(GetIndex()); i < GetRoute().size(); ++i) {
        const float ahead = AheadOf(GetRoute()[i]);
        if (ahead >= end) {
            return false;
        }
        if (ahead > 0 && HasControlAt(GetRoute()[i])) {
            return true;
        }
    }
    return false;
}

// Paths are random, so another attempt may end elsewhere. On false, walk may still hold a rejected
// route.
bool VehicleContext::TryWalkFrom(int anchor, std::vector<int>& walk, float mustReach) const {
    for (int attempt = 0; attempt < LaneWalkAttempts; ++attempt) {
        if (!_query->TryFillRandomPathFromWaypoint(anchor, MinPathLength, MaxPathLength, walk, defaultBlockedMask)) {
            // No path of the wanted length: a walk of two waypoints has to do, and without even a
            // next one further attempts are pointless.
            int next;
            if (!_query->TryGetRandomNextWaypoint(anchor, next, defaultBlockedMask)) {
                return false;
            }
            walk = {anchor, next};
        }
        if (!WalkEndsBlocked(walk) || AheadOf(walk.back()) >= mustReach) {
            return true;
        }
    }
    return false;
}

bool VehicleContext::OpenLaneUsable(LaneSide side) {
    return !SideBlocked(side) && TryPlanLaneWalk(side, _laneProbeScratch, true) && RearApproachSafe(side, -1, true) &&
           LaneClearBehind(side, PullOutClearance(), -1, {});
}

} // namespace ai_vehicles
