#pragma once
// RouteRide: prepares the tiles of a route as they are laid, closes the roads that it doesn't take, and leads the bus
// over them from the first city's stand to the last one's, until the player steers or presses a pedal.

#include "game/gameflow/ride/RouteDriver.h"
#include "game/world/streaming/ITerrainLoader.h"

#include <span>

namespace gameflow {
class RideWay;
}

namespace vehicle {
class HUDController;
}

namespace devtools {

// Turns the roads of a tile that was just laid as it lies, and closes all that leave it elsewhere than on these sides.
void OpenRoads(const world::AssignedTerrainInfo& tile, const world::TerrainRoot& root,
               std::span<const world::TerrainMergeDirection> open);

class RouteRide : public engine::Component {
    COMPONENT(RouteRide, Component)

public:
    engine::Ref<world::ITerrainLoader> loader;
    engine::Ref<engine::SceneObject> bus; // inactive until its first tile lies
    engine::Ref<vehicle::HUDController> hud;
    engine::Ref<gameflow::RideWay> way;
    std::string source; // cities
    std::string destination;
    FIELDS(loader, bus, hud, way, source, destination)

private:
    void WhenCreated();
    void EachFrame();
    void OpenTile(world::AssignedTerrainInfo& tile, world::TerrainRoot& root);
    void AddWay(const world::AssignedTerrainInfo& tile, const engine::SceneObject& root);
    void PlaceBus(engine::Vector3 place, engine::Vector3 next);

    int _nextTile = 0; // of the route, to lead over
};

} // namespace devtools
