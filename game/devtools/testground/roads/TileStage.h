#pragma once
// What pages with a few tiles have in common.

#include "engine/scene/SceneObject.h"
#include "game/world/content/GOModifierInputGenerator.h"

#include <memory>

namespace devtools {

// In clear air, as whole tiles are seen.
void LookFromTheAir(engine::Vector3 eye, engine::Vector3 at);

// Below the page. Bare ones are dressed by whoever asked for them.
engine::SceneObject& LayTile(engine::SceneObject& page, const char* name, engine::Vector3 place, bool isBare = false);

// With what such a tile is dressed in this area.
std::shared_ptr<const world::GOModifierInputData> FindDressing(const world::AreaTypeData& area,
                                                               world::TerrainType terrainType);

} // namespace devtools
