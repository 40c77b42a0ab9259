// A route along the lane beside: from a waypoint of it that the vehicle can reach, and then on at random.

#include "game/ai_vehicles/brain/LaneChange.h"

#include "game/ai_vehicles/brain/Closures.h"
#include "game/ai_vehicles/brain/JunctionRules.h"
#include "game/ai_vehicles/brain/LanesBeside.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/RoomBeside.h"

#include <algorithm>

namespace ai_vehicles {

bool LaneChange::TryPlanLaneWalk(LaneSide side, std::vector<int>& walk, bool leavingClosedLane) {
    if (leavingClosedLane && IsShutInAtJunction()) {
        return TryPlanExit(side, walk);
    }
    const float mustReach = leavingClosedLane && !_route.GetWaypoints().empty()
                                ? _route.AheadOf(_route.GetWaypoints().back()) + ClosedLaneMinGain
                                : engine::infinity;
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
        pastAhead = _route.AheadOf(anchor);
    }
}

int LaneChange::FindLaneAnchor(LaneSide side, bool& sawBlocked, bool leavingClosedLane, float pastAhead) const {
    sawBlocked = false;
    const std::vector<int>& route = _route.GetWaypoints();
    const int index = _route.GetIndex(), size = static_cast<int>(route.size());
    if (side == LaneSide::Unknown || index < 0 || index >= size || !_own.HasController() || !_route.GetQuery()) {
        return noWaypoint;
    }
    // The lane's waypoint beside one of the own lane, when it lies far enough ahead and is open.
    const auto findBeside = [&](int waypoint, float nearest, float farthest) {
        int beside;
        if (!_room.TryGetLaneBeside(waypoint, side, beside)) {
            return noWaypoint;
        }
        const float ahead = _route.AheadOf(beside);
        if (ahead < nearest || ahead > farthest || ahead <= pastAhead) {
            return noWaypoint;
        }
        sawBlocked |= _route.NodeClosed(beside);
        return _route.NodeClosed(beside) ? noWaypoint : beside;
    };
    const float nearest = std::max(6.0f, _bb.Vehicle.Speed * _settings.LaneAnchorLeadTime);
    const int end = std::min(size, index + std::max(1, _settings.OvertakePassWaypoints));
    for (int i = index; i < end; ++i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        const int anchor = _route.AheadOf(waypoint) > 0 ? findBeside(waypoint, nearest, engine::infinity) : noWaypoint;
        if (anchor != noWaypoint) {
            return _route.HasControlBefore(anchor) ? noWaypoint : anchor;
        }
    }
    if (!leavingClosedLane) {
        return noWaypoint;
    }
    const int before = size > 1 ? route[static_cast<std::size_t>(size) - 2] : noWaypoint;
    for (const traffic::RuntimeWaypointEdge& edge : _route.GetEdges(route.back())) {
        const int anchor = edge.toGlobalId != before
                               ? findBeside(edge.toGlobalId, ClosedLaneJoinAhead.x, ClosedLaneJoinAhead.y)
                               : noWaypoint;
        if (anchor != noWaypoint) {
            return anchor;
        }
    }
    return noWaypoint;
}

// Somebody stands in all ways out of its lane through the junction, and it has come to the line, or past it. Those in
// the next lane may still turn off: it joins them while their light is green.
bool LaneChange::IsShutInAtJunction() const {
    constexpr float reach = 3.0f; // metres
    if (_bb.Vehicle.Speed > 1 || !_closures.RouteEndBlocked()) {
        return false;
    }
    const int line = _route.FindLineBeforeEnd();
    const Vector3 halt = line >= _route.GetIndex() ? _route.WaypointPos(line) : _route.GetEnd();
    return line >= 0 && Distance(halt, _own.GetPosition()) < _own.GetStopLineGap() + reach &&
           (line < _route.GetIndex() || JunctionRules::IsOpen(_route.GetWaypoints()[static_cast<std::size_t>(line)]));
}

// Where the lane beside leads into the junction.
int LaneChange::FindOpenExit(LaneSide side) const {
    const int exit = FindLevelLane(*_route.GetQuery(), _route.GetWaypoints().back(), side);
    return exit != noWaypoint && !_route.NodeClosed(exit) && !_closures.WalkEndsBlocked({exit}) ? exit : noWaypoint;
}

// Over its own line, if that is still ahead.
bool LaneChange::TryPlanExit(LaneSide side, std::vector<int>& walk) const {
    constexpr float nearest = 4.0f; // metres
    const int exit = FindOpenExit(side), line = _route.FindLineBeforeEnd();
    if (exit == noWaypoint || !TryWalkFrom(exit, walk, engine::infinity)) {
        return false;
    }
    while (walk.size() > 2 && _route.AheadOf(walk.front()) < nearest) {
        walk.erase(walk.begin());
    }
    if (line >= _route.GetIndex()) {
        walk.insert(walk.begin(), _route.GetWaypoints()[static_cast<std::size_t>(line)]);
    }
    return true;
}

bool LaneChange::TryWalkFrom(int anchor, std::vector<int>& walk, float mustReach) const {
    for (int attempt = 0; attempt < LaneWalkAttempts; ++attempt) {
        if (!_route.GetQuery()->TryFillRandomPathFromWaypoint(anchor, _settings.MinPathLength, _settings.MaxPathLength,
                                                              walk, _settings.defaultBlockedMask)) {
            int next;
            if (!_route.GetQuery()->TryGetRandomNextWaypoint(anchor, next, _settings.defaultBlockedMask)) {
                return false;
            }
            walk = {anchor, next};
        }
        if (!_closures.WalkEndsBlocked(walk) || _route.AheadOf(walk.back()) >= mustReach) {
            return true;
        }
    }
    return false;
}

bool LaneChange::OpenLaneUsable(LaneSide side) {
    return !_room.SideBlocked(side) && TryPlanLaneWalk(side, _laneProbeScratch, true) &&
           _room.RearApproachSafe(side, -1, true) && _room.LaneClearBehind(side, _room.PullOutClearance(), -1, {});
}

} // namespace ai_vehicles
