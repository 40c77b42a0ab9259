#pragma once
// RouteGuide: leads the GPS over the tiles of a route, most of which aren't there yet: to the end of the last one that
// is, and on from there as others come. At the route's end waits a bay of the bus stand.

#include "game/traffic/gps/GPSController.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

namespace traffic {

class RouteGuide : public engine::Component {
    COMPONENT(RouteGuide, Component)

public:
    engine::Ref<world::RouteGenTerrainLoader> loader;
    engine::Ref<GPSController> gps;
    FIELDS(loader, gps)

    // Metres to the bay, over tiles that are still to come, too. 0 once the bus is there.
    float GetDistance() const { return _isLed ? gps->GetDistance() + _beyond : 0.0f; }

    // Anew from where the bus is now. So it begins, once there is a bus.
    void Lead();

private:
    // The way through a tile of the route.
    struct Leg {
        int lastWaypoint = 0; // of the tile's lanes
        float length = 0.0f;  // metres
    };

    void WhenCreated();
    void FollowTiles();
    void HandleNoPath(GPSNoPathReason) { Lead(); }
    void FindLegs();
    bool TryFindEnd(int& waypoint);

    std::vector<Leg> _legs; // one for each tile
    bool _isLed = false;
    float _beyond = 0.0f; // metres, over tiles that are still to come
};

} // namespace traffic
