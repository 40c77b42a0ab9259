#pragma once
// What the GPS tells those who listen to it: the map, the arrows on the road, the display of the way that is left.

#include "engine/core/Enum.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <vector>

namespace traffic {

GAME_ENUM(GPSNoPathReason, int, NotInitialized, NoPlayer, DestinationNotRoutable, DestinationNotFound,
          NoWaypointNearPlayer, NoRouteToDestination, RouteHadNoPositions, CustomRouteNotRoutable)
GAME_ENUM(GPSMarkerType, int, None, Destination, Reststop, PetrolBunk)

// What is left of the way, from just ahead of the player to the destination. A changed route is another object, so that
// who keeps one can go on reading it.
struct GPSRoute {
    std::vector<engine::Vector3> gpsPoints;
    std::vector<int> waypointIds; // one for each point
    float length = 0.0f;          // metres, along the points
};

struct GPSInfoData {
    GPSMarkerType currentDestination = GPSMarkerType::None; // its kind, when it was asked for by that
    float distanceToDestination = 0.0f;                     // metres
    bool positionMoved = false;                             // the route isn't the one that was told last
    bool farFromGpsPoint = false;                           // the player isn't on it
    engine::Vector3 playerPosition;
    std::shared_ptr<const GPSRoute> route; // never null; empty without a way, and once it is done

    bool HasPath() const { return !route->gpsPoints.empty(); }
};

// Told each frame while there is a route, and once when it ends.
class IGPSUpdateReciver {
public:
    virtual void OnGPSUpdate(const GPSInfoData& info) = 0;
    virtual void OnDestinationUpdated(GPSMarkerType /*currentDestination*/) {} // with each route to another place

protected:
    ~IGPSUpdateReciver() = default;
};

} // namespace traffic
