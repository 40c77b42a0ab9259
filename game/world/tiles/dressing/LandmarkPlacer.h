#pragma once
// LandmarkPlacer: stands the landmarks of a tile on it, and the stalls of its market.

#include "engine/physics/StaticShapes.h"
#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

void AddLandmarks(engine::SceneObject& tile, const TilePlan& plan, std::vector<engine::StaticBox>& boxes);

} // namespace world
