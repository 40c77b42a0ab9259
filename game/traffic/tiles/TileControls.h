#pragma once
// TileControls: gives each tile the signals, crossings and junctions of its plan. They come and go with the tile.

namespace traffic {

class TileControls {
public:
    // From now on all templates of tiles get theirs.
    static void Register();
};

} // namespace traffic
