#pragma once
// RouteGuide: leads the GPS over the tiles of a route, most of which aren't there yet. It knows how long the way over
// those is, too.
//
//   guide.Lead();               // to a bay of the bus stand at the route's end, farther with each tile that comes
//   guide.LeadTo(restStop);     // or to a place; whoever knows the places calls it again as tiles come

#include "game/traffic/gps/GPSController.h"
#include "game/world/streaming/ITerrainLoader.h"

namespace traffic {

class RouteGuide : public engine::Component {
    COMPONENT(RouteGuide, Component)

public:
    engine::Ref<world::ITerrainLoader> loader;
    engine::Ref<GPSController> gps;
    FIELDS(loader, gps)

    void Lead();
    void LeadTo(engine::Vector3 place);

    // Metres to the route's end; 0 once the bus is there.
    float GetDistance() const { return gps->GetDistance() + _beyond; }
    float GetWholeLength(); // from the first bay to the last one
    // Metres to the middle of a tile that is still to come, by its place in the route.
    float GetDistanceTo(int tile);

private:
    // The way through a tile of the route.
    struct Leg {
        int lastWaypoint = 0; // of the tile's lanes
        float length = 0.0f;  // metres
    };

    void WhenCreated();
    void FollowTiles();
    void HandleNoPath(GPSNoPathReason reason);
    void Extend();
    void LeadAnew(int end);
    const std::vector<Leg>& GetLegs();
    bool TryFindExit(std::size_t tile, int& waypoint);
    bool TryFindEnd(int& waypoint);
    float MeasureBeyond(int waypoint);

    std::vector<Leg> _legs;                // one for each tile
    std::optional<engine::Vector3> _place; // to lead to; else the route's end
    bool _isLeading = false;
    float _beyond = 0.0f; // metres from where the GPS leads to the route's end
};

} // namespace traffic
