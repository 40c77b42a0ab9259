#pragma once
// Ids of waypoints. A local id names one inside its path asset: its type and its index. A global id names one on the
// merged graph: the path that it came with and its index.
//
// A global id below 0 is no waypoint. It holds for as long as its path is registered, and may then name another one.

#include "engine/core/Enum.h"

namespace traffic {

// Masks of several types are asked for with Matches.
GAME_ENUM(WaypointType, int, None = 0, Vehicle = 1, Pedestrian = 2, Highway = 4, All = -1)

constexpr bool Matches(WaypointType mask, WaypointType type) {
    return (static_cast<int>(mask) & static_cast<int>(type)) != 0;
}

inline constexpr int noWaypoint = -1;

// More paths can't take part at once: the ids of their waypoints would be below 0.
inline constexpr int highestPathCount = 512;

// Bits 31-24 hold the type, 0 for that of the asset; bits 23-0 the index.
class PackedWaypointLocalIdUtility {
public:
    static constexpr int Pack(WaypointType type, int localIndex) {
        return static_cast<int>((static_cast<unsigned>(type) & 0xFFu) << 24 |
                                (static_cast<unsigned>(localIndex) & 0xFFFFFFu));
    }
    static constexpr WaypointType UnpackWaypointType(int packedLocalId) {
        return static_cast<WaypointType>(static_cast<unsigned>(packedLocalId) >> 24);
    }
    static constexpr int UnpackLocalIndex(int packedLocalId) { return packedLocalId & 0xFFFFFF; }
};

// Bits 31-22 hold the path id, bits 21-0 the index.
class GlobalWaypointIdUtility {
public:
    static constexpr int Pack(int pathId, int packedLocalId) {
        return static_cast<int>((static_cast<unsigned>(pathId) & 0x3FFu) << 22 |
                                (static_cast<unsigned>(packedLocalId) & 0x3FFFFFu));
    }
    static constexpr int UnpackPathId(int globalId) { return static_cast<int>(static_cast<unsigned>(globalId) >> 22); }
    static constexpr int UnpackLocalId(int globalId) { return globalId & 0x3FFFFF; }
};

} // namespace traffic
