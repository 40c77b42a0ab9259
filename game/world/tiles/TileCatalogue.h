#pragma once
// TileCatalogue: all tiles that the world is laid of.

#include "game/world/tiles/TileDescription.h"

#include <string_view>

namespace world {

const std::vector<TileDescription>& GetTileCatalogue();

// Null when there is none of this name.
const TileDescription* FindTile(std::string_view name);

const TileDescription* FindTile(int sceneIndex);
// By the name of its TerrainPrefabID.
const TileDescription* FindTileByID(std::string_view terrainPrefabID);

// The build index of a tile's scene; -1 for one that isn't in the catalogue.
int GetTileSceneIndex(std::string_view name);

} // namespace world
