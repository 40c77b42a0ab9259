#pragma once
// Rails: the crash barriers of a tile. Each copy of the tile builds their meshes anew, see CustomSplineMesh; what a bus
// runs into is there at once.

#include "engine/physics/StaticTile.h"
#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

void AddRails(engine::SceneObject& tile, const TilePlan& plan, std::vector<engine::StaticBox>& boxes);

} // namespace world
