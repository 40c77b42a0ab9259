#pragma once
// Rails: the crash barriers of a tile. Each copy of the tile builds their meshes anew, see CustomSplineMesh; what a bus
// runs into is there at once.

#include "engine/physics/StaticTile.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

#include <memory>
#include <string_view>
#include <vector>

namespace world {

inline constexpr const char* railsName = "Rails"; // the object above all of a tile

// Metres up to which a rail holds a bus: over one that ends where it seems to, it would fall at once.
inline constexpr float barrierHeight = 1.2f;

inline constexpr float barrierRebound = 0.5f; // of the speed with which a bus runs into one

void AddRails(engine::SceneObject& tile, const TilePlan& plan);
// They give a little and push back what is springy, too: a bus that runs into one glances off, where a stiff wall would
// tip it over.
const std::shared_ptr<engine::PhysicsMaterial>& GetBarrierSpring();
// Along these a bus slides.
void AddBarrier(engine::SceneObject& tile, const std::vector<engine::StaticBox>& boxes);

// A piece of which rails are made, "Rails/Steel Beam". One that is missing is logged once, and null.
std::shared_ptr<engine::Mesh> FindRailPiece(std::string_view path);

} // namespace world
