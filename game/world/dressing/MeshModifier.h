#pragma once
// MeshModifier: gives what follows the roads of a tile, as rails and parapets, the look of its part of the country.

#include "engine/scene/SceneObject.h"
#include "game/world/content/ResourceTables.h"

#include <span>

namespace world {

class MeshModifier {
public:
    // For a tile that sleeps still: its meshes are built when it wakes. The first entry for a part holds; what no entry
    // names stays as it is.
    static void ChangeMapItemMeshes(engine::SceneObject& tile, std::span<const MapItemMeshSO> meshes);
};

} // namespace world
