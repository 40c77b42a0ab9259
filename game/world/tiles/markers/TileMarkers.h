#pragma once
// TileMarkers: what the rest of the game finds on a tile by its components, made from its plan.

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

// One child of "Yards" for each yard, at its platform and looking along it, with its WaypointItem.
void AddYards(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
