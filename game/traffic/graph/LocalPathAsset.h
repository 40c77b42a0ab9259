#pragma once
// LocalPathAsset: the lanes or footpaths of one tile or facility, in the frame of the object that carries them.
// LocalPathCollection puts them into the world, as often as there are such objects.

#include "engine/assets/DataAsset.h"
#include "game/foundation/grid/GridMath.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

#include <vector>

namespace traffic {

struct LocalWaypoint {
    int packedLocalId = 0;
    engine::Vector3 localPosition;
    engine::Vector3 localEuler; // degrees; looks in the direction of travel
    bool isSpawnPoint = false;
    int allowedAgentTypes = -1;
    int tags = 0;
    int speedLimitKmh = 0;
    float halfWidthLeft = 0.0f;
    float halfWidthRight = 0.0f;
    RECORD(LocalWaypoint, packedLocalId, localPosition, localEuler, isSpawnPoint, allowedAgentTypes, tags,
           speedLimitKmh, halfWidthLeft, halfWidthRight)
};

struct LocalWaypointLink {
    int sourcePackedLocalId = 0;
    int targetPackedLocalId = 0;
    int linkType = oneWayLink;
    RECORD(LocalWaypointLink, sourcePackedLocalId, targetPackedLocalId, linkType)
};

struct LocalLaneLink {
    int sourcePackedLocalId = 0;
    int targetPackedLocalId = 0;
    LaneSide side = LaneSide::Unknown; // worked out when unknown
    RECORD(LocalLaneLink, sourcePackedLocalId, targetPackedLocalId, side)
};

// Where the path is joined to others: see RuntimeWorldConnector.
struct WorldConnectionWaypoint {
    int sourcePackedLocalId = 0;
    float maxConnectionDistance = 2.0f;
    WaypointType allowedTypeMask = WaypointType::All;
    bool requireDirectionCheck = false;
    float maxDirectionAngle = 60.0f;
    bool allowSamePathMerge = false;
    bool oneWay = false;
    bool receiveOnly = false;
    bool connectAllInRadius = false;
    RECORD(WorldConnectionWaypoint, sourcePackedLocalId, maxConnectionDistance, allowedTypeMask, requireDirectionCheck,
           maxDirectionAngle, allowSamePathMerge, oneWay, receiveOnly, connectAllInRadius)
};

class LocalPathAsset : public engine::DataAsset {
    DATA_ASSET(LocalPathAsset, DataAsset)

public:
    WaypointType waypointType = WaypointType::Vehicle; // of waypoints whose id has none, and of the connectors
    std::vector<LocalWaypoint> waypoints;
    std::vector<LocalWaypointLink> localLinks;
    std::vector<LocalLaneLink> laneLinks;
    std::vector<WorldConnectionWaypoint> worldConnectionWaypoints;
    int globalDefaultMaxPeds = 3; // how many of those who spawn here a cell of the grid holds
    bool isChecked = false;       // made at run time: what it lacks has been told
    FIELDS(waypointType, waypoints, localLinks, laneLinks, worldConnectionWaypoints, globalDefaultMaxPeds)
};

} // namespace traffic
