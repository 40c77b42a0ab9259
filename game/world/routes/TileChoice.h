#pragma once
// TileChoice: with which tiles a route is laid. Each fits into the country around it, those that were used least come
// first, none comes twice while there are others, nor woods, and somewhere on the way there is a fuel station with a
// mechanic, but seldom two in a row. The way to a town by the sea shows the sea.

#include "game/world/routes/TerrainGenData.h"

#include <span>

namespace world {

// `tiles` say where each road leads, and which area it lies in; `landscapes` has one for each of them.
void ChooseTiles(std::span<TerrainGenData> tiles, std::span<const TerrainPresetType> landscapes,
                 const TerrainPrefabVariants& all);

} // namespace world
