#pragma once
// RouteScene: the scene "route": a ride between two cities without a company around it, with the bus driving itself.

#include "game/world/map/RouteInfo.h"
#include "game/world/streaming/SurroundingLand.h"

namespace devtools {

// What such scenes have in common: a bus that drives itself over the tiles of a loader until the player takes the
// wheel, with its cameras and its HUD, and the land around them.
struct RouteStage {
    engine::Ref<world::SurroundingLand> land; // around all tiles of the loader, unless it gets another one
    engine::Ref<world::CustomBounds> reach;   // around the bus, in which tiles are to lie
    engine::Ref<world::RouteInfo> map;        // without its caches
};

RouteStage BuildRouteStage(engine::Scene& scene, engine::Ref<world::ITerrainLoader> loader, world::TerrainID from,
                           world::TerrainID to);

// Registers the scene and its console commands: route.start and route.look.
void RegisterRouteScene();

} // namespace devtools
