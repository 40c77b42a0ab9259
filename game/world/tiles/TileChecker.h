#pragma once
// TileChecker: finds what doesn't fit on a tile, for whoever designs one. "tiles.check" lists it for all of them.

#include "game/world/tiles/TilePlan.h"

#include <string>
#include <vector>

namespace world {

// One line for each fault, with the tile, the place and the reason: "city, slot 12 at (20, -81): stands on slot 9".
std::vector<std::string> CheckTile(const TilePlan& plan);

// A catalogue as a whole: names, ids, and each tile. One that can't even be planned is a fault like the others.
std::vector<std::string> CheckTiles(const std::vector<TileDescription>& tiles);
std::vector<std::string> CheckTileCatalogue(); // the game's

} // namespace world
