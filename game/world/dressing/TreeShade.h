#pragma once
// TreeShade: how much of the sun trees keep off the ground. One sees it where the sun's own shadows end. It lies in a
// picture with a part for each tile that is laid, as the same tile has other trees in each place.

#include "game/world/tiles/TilePlan.h"

namespace world {

// For the trees of a tile that lies there. Replaces what an earlier one has thrown there.
void ShowTreeShade(const TilePlan& plan, engine::Vector3 position, engine::Quaternion rotation);

} // namespace world
