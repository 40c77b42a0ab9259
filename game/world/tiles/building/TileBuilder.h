#pragma once
// TileBuilder: what a tile is drawn and bumped into as. Its children "Roads", "Footpaths", "Medians", "Land" and
// "Things" have one collider each: the first two on the layer of the road, the next two on that of the terrain, the
// last one on that of the surroundings.

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

void BuildTile(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
