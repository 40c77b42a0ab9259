// How the merged graph joins a new path to those that are there.

#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <cmath>

namespace traffic {

using engine::Vector3;

// Degrees; 0 for directions that are too short to have one.
static float GetAngle(Vector3 a, Vector3 b) {
    // One root of the product gives both lengths multiplied. Rounding can push the quotient
    // slightly past 1, where acos yields no number and every comparison with a limit would fail;
    // hence the clamp.
    const float lengths = std::sqrt(a.SquareLength() * b.SquareLength());
    return lengths < 1e-15f ? 0.0f
                            : std::acos(engine::Clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * engine::radiansToDegrees;
}

// Expects the chunk's connectors to be in the map and the grid already, so that those of one path
// can find each other too. Each takes its nearest fitting partner, or all of them with
// connectAllInRadius.
void RuntimePathMergeSystem::MergeNewChunkConnectors(const RuntimePathChunk& chunk) {
    for (const int id : chunk.Connectors) {
        const RuntimeWorldConnector& connector = _connectorsByGlobalId.at(id);
        const auto fits = [&](int other) {
            const RuntimeWorldConnector& partner = _connectorsByGlobalId.at(other);
            // Two connectors of the same path join if either of them allows it.
            const bool isOwn = partner.pathId == connector.pathId;
            return other != id && (!isOwn || connector.allowSamePathMerge || partner.allowSamePathMerge) &&
                   CanMerge(connector, partner);
        };
        std::vector<int> partners;
        if (connector.connectAllInRadius) {
            _connectorBuckets->VisitAround(connector.worldPosition, connector.maxConnectionDistance, [&](int other) {
                if (fits(other)) {
                    partners.push_back(other);
                }
            });
        } else {
            constexpr float onTheEdge = 1.0001f; // of its reach counts, too
            // The wider search lets nobody in from farther away, because fits asks CanMerge, which
            // compares with the exact reach.
            const float reach = connector.maxConnectionDistance * onTheEdge;
            partners.push_back(_connectorBuckets->FindNearest(connector.worldPosition, reach, fits));
        }
        for (const int partner : partners) {
            // Connectors of one chunk meet twice, once on each one's turn. Without this check the
            // second turn could add the way back that a one-way connector had left out on the
            // first.
            if (partner != noWaypoint && !AreMerged(id, partner)) {
                MergeConnectorPair(connector, _connectorsByGlobalId.at(partner));
            }
        }
    }
}

bool RuntimePathMergeSystem::CanMerge(const RuntimeWorldConnector& a, const RuntimeWorldConnector& b) const {
    // The shorter reach decides: with 10 and 4, two connectors 6 apart don't join, as 36 is more
    // than 16.
    const float reach = std::min(a.maxConnectionDistance, b.maxConnectionDistance);
    if ((a.worldPosition - b.worldPosition).SquareLength() > reach * reach) {
        return false;
    }
    if (!Matches(a.allowedTypeMask, b.waypointType) || !Matches(b.allowedTypeMask, a.waypointType)) {
        return false;
    }
    if (!enableDirectionalMergeCheck || (!a.requireDirectionCheck && !b.requireDirectionCheck)) {
        return true;
    }
    // A side that asks for no check counts as 180, which no angle exceeds, so the other's limit
    // applies. If both ask, with 45 and 90, the limit is 45.
    const float limit = std::min(a.requireDirectionCheck ? a.maxDirectionAngle : 180.0f,
                                 b.requireDirectionCheck ? b.maxDirectionAngle : 180.0f);
    // One direction is reversed because connectors that fit face each other: forward (0, 0, 1) and
    // (0, 0, -1) give an angle of 0.
    return GetAngle(a.forward, b.forward * -1.0f) <= limit;
}

// Adds up to two edges, and none into the other direction where a flag forbids it. A receive-only
// end gets no edge that starts from it, so two of them stay apart.
void RuntimePathMergeSystem::MergeConnectorPair(const RuntimeWorldConnector& a, const RuntimeWorldConnector& b) {
    RuntimeWaypointEdge edge{.fromGlobalId = a.globalId,
                             .toGlobalId = b.globalId,
                             .linkType = twoWayLink,
                             .isMergedExternalEdge = true,
                             .cost = Distance(a.worldPosition, b.worldPosition) *
                                     std::max(mergedEdgeCostMultiplier, 0.01f)};
    if (!a.receiveOnly) {
        AddEdge(edge);
    }
    if (!a.oneWayConnection && !b.receiveOnly) {
        std::swap(edge.fromGlobalId, edge.toGlobalId);
        AddEdge(edge);
    }
}

bool RuntimePathMergeSystem::AreMerged(int a, int b) const {
    const auto leads = [this](int from, int to) {
        return std::ranges::any_of(_globalWaypoints.at(from).edges, [to](const RuntimeWaypointEdge& edge) {
            return edge.isMergedExternalEdge && edge.toGlobalId == to;
        });
    };
    return leads(a, b) || leads(b, a);
}

} // namespace traffic
