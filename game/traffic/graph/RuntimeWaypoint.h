#pragma once
// What the merged graph consists of: waypoints in the world, edges and lane links between them, and the connectors by
// which paths are joined.

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"
#include "game/traffic/graph/WaypointIds.h"

namespace traffic {

// Seen from the lane's direction of travel.
GAME_ENUM(LaneSide, int, Unknown, Left, Right)

struct RuntimeWaypoint {
    int globalId = noWaypoint;
    int pathId = 0;
    int packedLocalId = 0;
    WaypointType waypointType = WaypointType::None;
    engine::Vector3 worldPosition;
    engine::Quaternion worldRotation; // looks in the direction of travel
    bool isWorldConnector = false;    // paths are joined here
    bool isSpawnPoint = false;        // traffic may appear here
    int allowedPedTypes = -1;         // people and vehicles that may be here: bits of agent types
    int tags = 0;                     // bits of the waypoint system
    int speedLimitKmh = 0;
    float halfWidthLeft = 0.0f; // metres to the end of what one may drive on
    float halfWidthRight = 0.0f;

    engine::Vector3 GetForward() const { return worldRotation * engine::Vector3::Forward(); }
};

inline constexpr int oneWayLink = 1;
inline constexpr int twoWayLink = 2;

struct RuntimeWaypointEdge {
    int fromGlobalId = noWaypoint;
    int toGlobalId = noWaypoint;
    int linkType = oneWayLink;
    bool isMergedExternalEdge = false; // joins two paths
    bool isSynthesizedReverse = false; // the way back of a two-way link
    float cost = 0.0f;                 // metres, times a factor
};

// To the lane beside.
struct RuntimeLaneLink {
    int fromGlobalId = noWaypoint;
    int toGlobalId = noWaypoint;
    LaneSide side = LaneSide::Unknown;
};

struct RuntimeWorldConnector {
    int globalId = noWaypoint;
    int pathId = 0;
    WaypointType waypointType = WaypointType::None; // of its path
    engine::Vector3 worldPosition;
    engine::Vector3 forward;
    float maxConnectionDistance = 2.0f;
    WaypointType allowedTypeMask = WaypointType::All; // of those that it joins
    bool requireDirectionCheck = false;
    float maxDirectionAngle = 180.0f; // degrees; 0 when both look at each other
    bool allowSamePathMerge = false;
    bool oneWayConnection = false;   // nothing comes back from the other one
    bool receiveOnly = false;        // nothing leaves from here
    bool connectAllInRadius = false; // else the nearest
};

// A waypoint of a route, and how it is reached from the one before.
struct RoutePathStep {
    int globalId = noWaypoint;
    bool viaLaneChange = false;
    LaneSide laneSide = LaneSide::Unknown;

    static RoutePathStep Travel(int globalId) { return {globalId}; }
    bool operator==(const RoutePathStep&) const = default;
};

} // namespace traffic
