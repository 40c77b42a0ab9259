#pragma once
// LaneNet: waypoints along the middles of lanes, and what leads from one to the next. Plain data in a tile's own frame;
// nets of neighbours are joined at their connectors.

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

#include <vector>

namespace world {

struct LaneWaypoint {
    engine::Vector3 position;
    engine::Vector3 forward; // of travel
    int speedLimit = 50;     // km/h
    float roomLeft = 1.75f;  // metres of asphalt for those who drive this way
    float roomRight = 1.75f;
    int lane = 0;               // 0 is the fast one
    bool isSpawnPoint = false;  // in the kerb lane, away from junctions
    bool isNarrow = false;      // too tight for buses
    bool isServiceLane = false; // in a yard: no through traffic
    bool isTurn = false;        // inside a junction
    bool isCrossing = false;    // of a footpath: people cross a road from here to the next one of these
};

struct LaneLink {
    int from = 0;
    int to = 0;
    bool isLaneChange = false;
};

// Where a lane meets the tile's edge.
struct LaneConnector {
    int waypoint = 0;
    bool leaves = false;
};

struct LaneNet {
    std::vector<LaneWaypoint> waypoints;
    std::vector<LaneLink> links;
    std::vector<LaneConnector> connectors;

    const LaneWaypoint& At(int waypoint) const { return waypoints.at(static_cast<std::size_t>(waypoint)); }

    // Adds another tile's net at its place, and returns by how much its waypoints' numbers have grown.
    int Add(const LaneNet& other, engine::Vector3 position, engine::Quaternion rotation);

    struct JoinReport {
        int joins = 0;
        int unjoined = 0; // connectors that found none, as at closed exits
        float widestGap = 0.0f;
        float widestShift = 0.0f;  // metres sideways
        float sharpestKink = 0.0f; // degrees
    };

    // Links each lane that leaves a tile to the one that goes on from there.
    JoinReport JoinConnectors();

    // Waypoints of a bus from one to another, through no yard on the way; empty when there is none.
    std::vector<int> FindWay(int from, int to) const;
};

} // namespace world
