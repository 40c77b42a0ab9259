#pragma once
// LandColors: the colours of the ground by place. Each tile has its own, and they blend into those of the next one.
// Land beside a tile looks like it.

#include "game/world/content/TerrainPresets.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"

#include <span>

namespace world {

struct LandTile {
    TerrainCell cell;
    TerrainTextures textures;
};

// Replaces what was shown. Without tiles the ground has the colours of its pictures everywhere.
void ShowLandColors(std::span<const LandTile> tiles);

} // namespace world
