/*
 * Builds the world version of a path asset in one pass and offers two checks on the result. A
 * short-lived builder first turns the local waypoints into world ones and notes each one's place
 * by global id; edges, lane links and connectors are then resolved through these places, so the
 * waypoints must come first. Links with an end that can't be found are dropped, while a repeated
 * waypoint id ends the build with an exception. The gap check works on a finished path alone, and
 * the side check on two waypoints, so neither needs the builder.
 */
#include "game/traffic/graph/RuntimePathBuilder.h"

#include "engine/core/Format.h"
#include "engine/maths/Flat.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <unordered_map>
#include <unordered_set>

namespace traffic {

using engine::Vector2;
using engine::Vector3;

namespace {

// Good for a single Build, which moves the result out. It holds references to the asset and the
// root, so both must outlive it.
class Builder {
public:
    Builder(const LocalPathAsset& asset, const engine::SceneObject& root, int pathId)
        : _asset(asset), _root(root), _pathId(pathId) {}

    // AddWaypoints has to run first: the other steps look waypoints up in _places and read their
    // world positions. AddConnectors also marks waypoints that are already in the list.
    RuntimePath Build() {
        AddWaypoints();
        AddEdges();
        AddLaneLinks();
        AddConnectors();
        // A member isn't moved by a plain return, so without std::move the whole path would be
        // copied.
        return std::move(_path);
    }

private:
    int GetGlobalId(int packedLocalId) const { return GlobalWaypointIdUtility::Pack(_pathId, packedLocalId); }

    // The pointer leads into the vector of waypoints and holds only as long as that doesn't grow.
    // The steps after AddWaypoints add none, so they may keep two such pointers at once.
    const RuntimeWaypoint* Find(int packedLocalId) const {
        const auto found = _places.find(GetGlobalId(packedLocalId));
        return found == _places.end() ? nullptr : &_path.waypoints[found->second];
    }

    void AddWaypoints() {
        const engine::Quaternion rotation = _root.GetRotation();
        _path.waypoints.reserve(_asset.waypoints.size());
        _places.reserve(_asset.waypoints.size());
        for (const LocalWaypoint& local : _asset.waypoints) {
            const WaypointType type = PackedWaypointLocalIdUtility::UnpackWaypointType(local.packedLocalId);
            // The type packed into the local id wins; the asset's type fills in only where the id
            // says None.
            RuntimeWaypoint waypoint{.globalId = GetGlobalId(local.packedLocalId),
                                     .pathId = _pathId,
                                     .packedLocalId = local.packedLocalId,
                                     .waypointType = type == WaypointType::None ? _asset.waypointType : type,
                                     .worldPosition = _root.TransformPoint(local.localPosition),
                                     .worldRotation = rotation * engine::Quaternion::Euler(local.localEuler),
                                     .isSpawnPoint = local.isSpawnPoint,
                                     .allowedPedTypes = local.allowedAgentTypes,
                                     .tags = local.tags,
                                     .speedLimitKmh = local.speedLimitKmh,
                                     .halfWidthLeft = local.halfWidthLeft,
                                     .halfWidthRight = local.halfWidthRight};
            // The size before push_back is the index the waypoint is about to get: the first is
            // noted as 0, the second as 1. emplace leaves an existing entry alone and reports
            // false, which is how a repeated id is noticed.
            if (!_places.emplace(waypoint.globalId, _path.waypoints.size()).second) {
                throw std::invalid_argument(engine::Format("two waypoints have the local id {0}", local.packedLocalId));
            }
            _path.waypoints.push_back(waypoint);
        }
    }

    // Gives each link whose ends both exist one edge, and a two-way link a second one in the
    // opposite direction. A two-way link from A to B becomes A to B and B to A at the same cost,
    // with only the latter marked as synthesized.
    void AddEdges() {
        _path.edges.reserve(_asset.localLinks.size());
        for (const LocalWaypointLink& link : _asset.localLinks) {
            const RuntimeWaypoint* source = Find(link.sourcePackedLocalId);
            const RuntimeWaypoint* target = Find(link.targetPackedLocalId);
            if (!source || !target) {
                continue;
            }
            // The cost is the straight distance in the world, so it is measured after the root has
            // placed both ends.
            RuntimeWaypointEdge edge{.fromGlobalId = source->globalId,
                                     .toGlobalId = target->globalId,
                                     .linkType = link.linkType,
                                     .cost = Distance(source->worldPosition, target->worldPosition)};
            _path.edges.push_back(edge);
            if (link.linkType == twoWayLink) {
                std::swap(edge.fromGlobalId, edge.toGlobalId);
                edge.isSynthesizedReverse = true;
                _path.edges.push_back(edge);
            }
        }
    }

    void AddLaneLinks() {
        for (const LocalLaneLink& link : _asset.laneLinks) {
            const RuntimeWaypoint* source = Find(link.sourcePackedLocalId);
            const RuntimeWaypoint* target = Find(link.targetPackedLocalId);
            if (source && target) {
                // A side set in the asset is kept. Only Unknown is worked out from the positions,
                // and it may stay Unknown when the target lies nearly straight ahead or behind.
                const LaneSide side =
                    link.side == LaneSide::Unknown ? RuntimePathBuilder::ComputeLaneSide(*source, *target) : link.side;
                _path.laneLinks.push_back({source->globalId, target->globalId, side});
            }
        }
    }

    void AddConnectors() {
        std::map<int, const WorldConnectionWaypoint*> connections; // a later one for the same waypoint replaces others
        for (const WorldConnectionWaypoint& connection : _asset.worldConnectionWaypoints) {
            connections[connection.sourcePackedLocalId] = &connection;
        }
        // The map holds one entry per waypoint, sorted by packed id, so the order of the
        // connectors doesn't depend on their order in the asset.
        for (const auto& [packedLocalId, connection] : connections) {
            const auto found = _places.find(GetGlobalId(packedLocalId));
            if (found == _places.end()) {
                continue;
            }
            RuntimeWaypoint& waypoint = _path.waypoints[found->second];
            waypoint.isWorldConnector = true;
            // Limits are brought into range here: a reach of 0 or less becomes 0.01, and an angle
            // of 200 becomes 180. The merge can then compare with them as they are.
            _path.connectors.push_back({.globalId = waypoint.globalId,
                                        .pathId = _pathId,
                                        .waypointType = _asset.waypointType,
                                        .worldPosition = waypoint.worldPosition,
                                        .forward = waypoint.GetForward(),
                                        .maxConnectionDistance = std::max(connection->maxConnectionDistance, 0.01f),
                                        .allowedTypeMask = connection->allowedTypeMask,
                                        .requireDirectionCheck = connection->requireDirectionCheck,
                                        .maxDirectionAngle = engine::Clamp(connection->maxDirectionAngle, 0.0f, 180.0f),
                                        .allowSamePathMerge = connection->allowSamePathMerge,
                                        .oneWayConnection = connection->oneWay,
                                        .receiveOnly = connection->receiveOnly,
                                        .connectAllInRadius = connection->connectAllInRadius});
        }
    }

    const LocalPathAsset& _asset;
    const engine::SceneObject& _root;
    int _pathId;
    RuntimePath _path;
    std::unordered_map<int, std::size_t> _places; // in the list of waypoints, by global id
};

} // namespace

RuntimePath RuntimePathBuilder::Build(const LocalPathAsset& asset, const engine::SceneObject& root, int pathId) {
    return Builder(asset, root, pathId).Build();
}

std::string RuntimePathBuilder::FindGaps(const RuntimePath& path) {
    if (path.connectors.empty()) { // a road of its own, which may end and needs no limit
        return "";
    }
    // Waypoints with at least one outgoing edge. The reverse edges of two-way links are in the
    // list too, so the last waypoint of a two-way road counts as leading on.
    std::unordered_set<int> leadOn;
    for (const RuntimeWaypointEdge& edge : path.edges) {
        leadOn.insert(edge.fromGlobalId);
    }
    int withoutLimit = 0, withoutWidth = 0, withoutLink = 0;
    for (const RuntimeWaypoint& waypoint : path.waypoints) {
        // Only waypoints that vehicles may use are counted, and one waypoint can add to several
        // counts. One side with a width is enough. A connector may lack an outgoing edge, since
        // its way on can come from another path.
        if (Matches(WaypointType::Vehicle, waypoint.waypointType)) {
            withoutLimit += waypoint.speedLimitKmh < 1;
            withoutWidth += waypoint.halfWidthLeft <= 0 && waypoint.halfWidthRight <= 0;
            withoutLink += !waypoint.isWorldConnector && !leadOn.contains(waypoint.globalId);
        }
    }
    std::string gaps;
    // Skips counts of zero and puts a comma only before later entries. With 2, 0 and 1 the text is
    // "2 without a speed limit, 1 that lead nowhere".
    const auto add = [&gaps](int count, const char* what) {
        if (count > 0) {
            gaps += engine::Format("{0}{1} {2}", gaps.empty() ? "" : ", ", count, what);
        }
    };
    add(withoutLimit, "without a speed limit");
    add(withoutWidth, "without a width");
    add(withoutLink, "that lead nowhere");
    return gaps;
}

LaneSide RuntimePathBuilder::ComputeLaneSide(const RuntimeWaypoint& from, const RuntimeWaypoint& to) {
    constexpr float shortest = 0.0001f; // squared
    constexpr float straight = 0.05f;
    const Vector3 look = from.GetForward();
    const Vector3 away = to.worldPosition - from.worldPosition;
    const Vector2 forward = FromAbove(look), way = FromAbove(away);
    // Seen from above, a direction straight up or a target directly overhead shrinks to nearly
    // nothing; normalizing it would give no usable direction. The limit is squared, so it stands
    // for a length of 0.01.
    if (forward.SquareLength() < shortest || way.SquareLength() < shortest) {
        return LaneSide::Unknown;
    }
    const Vector2 f = forward.Normalized(), d = way.Normalized();
    // The sine of the angle between the two directions, positive to the right. For f = (0, 1) and
    // d = (1, 0) it is 1 * 1 - 0 * 0 = 1, so Right; with d = (-1, 0) it is -1, so Left. Up to
    // 0.05, about 3 degrees, counts as straight, ahead as well as behind.
    const float across = f.y * d.x - f.x * d.y;
    if (std::fabs(across) <= straight) {
        return LaneSide::Unknown;
    }
    return across > 0 ? LaneSide::Right : LaneSide::Left;
}

} // namespace traffic
