#pragma once
// TileMap: the roads of each tile as flat bands, seen only by the map's camera.

namespace traffic {

class TileMap {
public:
    // From now on all templates of tiles get theirs.
    static void Register();
};

} // namespace traffic
