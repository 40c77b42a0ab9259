#pragma once
// TileDresser: puts houses, trees and all that stands beside roads on a tile's spots, from the stock that all tiles
// share. The same plan always gives the same town.

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

// Adds the child "Things", with one collider for all of them.
void DressTile(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
