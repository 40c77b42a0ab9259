#pragma once
// RuntimePathBuilder: turns a path asset into waypoints, edges and connectors in the world.

#include "engine/scene/SceneObject.h"
#include "game/traffic/graph/LocalPathAsset.h"

namespace traffic {

struct RuntimePath {
    std::vector<RuntimeWaypoint> waypoints;
    std::vector<RuntimeWaypointEdge> edges;
    std::vector<RuntimeLaneLink> laneLinks;
    std::vector<RuntimeWorldConnector> connectors;
};

class RuntimePathBuilder {
public:
    // Links to waypoints that aren't there are left out. Throws std::invalid_argument when two have the same id.
    static RuntimePath Build(const LocalPathAsset& asset, const engine::SceneObject& root, int pathId);

    // What its lanes lack for those who drive there, as "3 without a width"; empty when nothing is missing.
    static std::string FindGaps(const RuntimePath& path);

    // On which side of one waypoint's lane another one lies; unknown straight before and behind it.
    static LaneSide ComputeLaneSide(const RuntimeWaypoint& from, const RuntimeWaypoint& to);
};

} // namespace traffic
