// How a path that an object brings along is joined to a tile that doesn't know it.

#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace traffic {

using engine::Vector3;

namespace {

constexpr float nearEnough = 8.0f;     // metres; a waypoint within them is taken as it is
constexpr float worthASplit = 0.5f;    // by so much a way must be nearer than the next waypoint
constexpr int syntheticBase = 1 << 21; // indices from here on belong to no asset

// Also gives the share of the way at which the point lies, from 0 to 1. For a way from (0, 0, 0)
// to (10, 0, 0) and the place (3, 4, 0) it is 30 / 100 = 0.3, so the point is (3, 0, 0). Places
// beyond an end get that end, and a way with hardly any length gets its start instead of a
// division by zero.
Vector3 ClosestOnSegment(Vector3 place, Vector3 from, Vector3 to, float& share) {
    const Vector3 way = to - from;
    const float length = way.SquareLength();
    share = length <= 1e-6f ? 0.0f : engine::Clamp01(Dot(place - from, way) / length);
    return from + way * share;
}

} // namespace

// Returns how many connectors found a place to join, and 0 for an unknown path. The path must be
// registered first, since its chunk and connectors are looked up here.
int RuntimePathMergeSystem::StitchConnectorsToForeignWaypoints(int pathId) {
    const auto chunk = _chunksByPathId.find(pathId);
    if (chunk == _chunksByPathId.end()) {
        return 0;
    }
    int joined = 0;
    for (const int id : std::vector<int>(chunk->second.Connectors)) {
        const int place = ResolveConnectorAttachPoint(_connectorsByGlobalId.at(id));
        if (place != noWaypoint) {
            JoinBothWays(id, place, true);
            ++joined;
        }
    }
    // One new version covers all the joins; if nothing was joined, nobody is told of a change.
    if (joined > 0) {
        MarkChanged();
    }
    return joined;
}

// Prefers an existing waypoint and may add one to the graph when a way passes clearly closer.
int RuntimePathMergeSystem::ResolveConnectorAttachPoint(const RuntimeWorldConnector& connector) {
    const int nearest =
        _waypointBuckets->FindNearest(connector.worldPosition, connector.maxConnectionDistance, [&](int id) {
            const RuntimeWaypoint& waypoint = _globalWaypoints.at(id).waypoint;
            return waypoint.pathId != connector.pathId && Matches(connector.allowedTypeMask, waypoint.waypointType);
        });
    const float distance = nearest == noWaypoint
                               ? engine::infinity
                               : Distance(_globalWaypoints.at(nearest).waypoint.worldPosition, connector.worldPosition);
    ForeignEdge edge;
    // A waypoint 8 m away or less ends the search. With one at 20 m and a way at 5 m the way is
    // split, as 5.5 is less than 20; with 12 m and 11.8 m the waypoint stays the choice. If no
    // waypoint was found its distance is infinite, so any way found wins.
    if (distance > nearEnough && TryFindNearestForeignEdge(connector, edge) && edge.distance + worthASplit < distance) {
        return SplitEdgeAt(edge, connector.pathId);
    }
    return nearest;
}

// Tries the ways that start at foreign waypoints around the connector and keeps the closest. Pass
// a fresh ForeignEdge: only its distance is set here at the start, and its from tells at the end
// whether anything was found.
bool RuntimePathMergeSystem::TryFindNearestForeignEdge(const RuntimeWorldConnector& connector,
                                                       ForeignEdge& found) const {
    constexpr float nearItsEnd = 0.05f; // shares of a way: there its waypoint is as good
    found.distance = connector.maxConnectionDistance;
    const auto check = [&](int id) {
        const Node& node = _globalWaypoints.at(id);
        if (node.waypoint.pathId == connector.pathId ||
            !Matches(connector.allowedTypeMask, node.waypoint.waypointType)) {
            return;
        }
        for (const RuntimeWaypointEdge& edge : node.edges) {
            const Node* end = FindNode(edge.toGlobalId);
            // Merged edges are passed over, so the pieces made by an earlier split aren't split
            // again.
            if (edge.isMergedExternalEdge || !end || end->waypoint.pathId == connector.pathId) {
                continue;
            }
            float share;
            const Vector3 place = ClosestOnSegment(connector.worldPosition, node.waypoint.worldPosition,
                                                   end->waypoint.worldPosition, share);
            const float distance = Distance(place, connector.worldPosition);
            // On a way of 100 m only the part between 5 m and 95 m counts. The distance found so
            // far shrinks with each hit, so later ways must beat it.
            if (share > nearItsEnd && share < 1.0f - nearItsEnd && distance < found.distance) {
                found = {id, edge.toGlobalId, place, distance};
            }
        }
    };
    _waypointBuckets->VisitAround(connector.worldPosition, connector.maxConnectionDistance, check);
    return found.from != noWaypoint;
}

// The new waypoint goes with the path that asked for it; the way itself stays.
int RuntimePathMergeSystem::SplitEdgeAt(const ForeignEdge& edge, int pathId) {
    const RuntimeWaypoint before = _globalWaypoints.at(edge.from).waypoint;
    // The counter's lower 21 bits are set on top of the base: a count of 5 gives 2097157. After
    // 2097152 splits the indices start over.
    const int packed = PackedWaypointLocalIdUtility::Pack(before.waypointType,
                                                          syntheticBase | (_syntheticCounter++ & (syntheticBase - 1)));
    const int id = GlobalWaypointIdUtility::Pack(pathId, packed);
    // Should the index still be in use, the connector is joined to the start of the way instead.
    if (_globalWaypoints.contains(id)) {
        return edge.from;
    }
    RuntimeWaypoint& middle = _globalWaypoints[id].waypoint;
    // Type, rotation, limits and widths come from the way's start; identity, place and the two
    // flags are then replaced.
    middle = before;
    middle.globalId = id;
    middle.pathId = pathId;
    middle.packedLocalId = packed;
    middle.worldPosition = edge.place;
    middle.isWorldConnector = middle.isSpawnPoint = false;
    _waypointBuckets->Add(id, edge.place);
    // UnregisterPath goes by this list, so the new waypoint leaves the graph and the grid together
    // with the path.
    _chunksByPathId.at(pathId).Waypoints.push_back(id);
    const std::vector<RuntimeWaypointEdge>& back = _globalWaypoints.at(edge.to).edges;
    // An edge back from the end means the way runs both ways. Otherwise the new waypoint gets only
    // the direction of the way, so nobody can go against it.
    const bool isTwoWay = std::ranges::count(back, edge.from, &RuntimeWaypointEdge::toGlobalId) > 0;
    JoinBothWays(edge.from, id, isTwoWay);
    JoinBothWays(id, edge.to, isTwoWay);
    return id;
}

// Adds the edge from a to b, and the one back only if isOwnWayBack is set. Both waypoints must be
// registered. The multiplier is at least 0.01, so a setting of 0 or less can't make the join free
// or its cost negative.
void RuntimePathMergeSystem::JoinBothWays(int a, int b, bool isOwnWayBack) {
    RuntimeWaypointEdge edge{
        .fromGlobalId = a,
        .toGlobalId = b,
        .linkType = isOwnWayBack ? twoWayLink : oneWayLink,
        .isMergedExternalEdge = true,
        .cost = Distance(_globalWaypoints.at(a).waypoint.worldPosition, _globalWaypoints.at(b).waypoint.worldPosition) *
                std::max(mergedEdgeCostMultiplier, 0.01f)};
    AddEdge(edge);
    if (isOwnWayBack) {
        std::swap(edge.fromGlobalId, edge.toGlobalId);
        AddEdge(edge);
    }
}

} // namespace traffic
