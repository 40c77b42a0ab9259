#pragma once
// RouteGuide: leads the GPS over the tiles of a route, most of which aren't there yet. It knows how long the way over
// those is, too.
//
//   guide.Lead();               // to a bay of the bus stand at the route's end, farther with each tile that comes
//   guide.LeadTo(restStop);     // or to a place; whoever knows the places calls it again as tiles come

#include "game/traffic/gps/GPSController.h"
#include "game/world/routes/Journey.h"
#include "game/world/routes/TileWay.h"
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
    float GetDistance();
    float GetWholeLength();                        // from the first bay to the last one
    std::vector<world::Journey::Halt> FindHalts(); // rest stops and fuel stations on the way
    // Metres to the rest stop of a tile that is still to come, by its place in the route.
    float GetDistanceToRestStop(int tile);
    // Metres to the first fuel station that the bus gets to on this tile or a later one; infinite without any.
    float MeasureToFuelStation(int tile);

private:
    void WhenCreated();
    void FollowTiles();
    void HandleNoPath(GPSNoPathReason reason);
    void Extend();
    void LeadAnew(int end);
    const std::vector<world::TileWay>& GetLegs();
    std::vector<int> FindLeg(std::size_t tile);
    bool TryFindEnd(int& waypoint);
    float MeasureBeyond(int waypoint);
    float GetDistanceToTile(std::size_t tile);

    std::vector<world::TileWay> _legs;     // through each tile
    std::optional<engine::Vector3> _place; // to lead to; else the route's end
    bool _isLeading = false;
    int _end = -1;        // waypoint to which the GPS leads
    float _beyond = 0.0f; // metres from there to the route's end
};

} // namespace traffic
