#pragma once
// TileBuilder: what a tile is drawn and bumped into as. Its children "Roads", "Land" and "Things" have one collider
// each, on the layer of the road, the terrain and the surroundings.

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

void BuildTile(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
