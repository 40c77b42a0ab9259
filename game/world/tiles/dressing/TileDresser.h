#pragma once
// TileDresser: what stands on a tile whatever part of the country it lies in: the things of its yards, boards, poles
// and toll plazas. Houses, trees and props are the matter of SceneAssetModifier.

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

// Adds the child "Things", with one collider for all of them.
void DressTile(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
