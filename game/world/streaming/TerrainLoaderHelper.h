#pragma once
// TerrainLoaderHelper: finds, marks and places the top object of a tile.

#include "game/world/streaming/TerrainRoot.h"

#include <string>

namespace engine {
class Scene;
}

namespace world {

class TerrainLoaderHelper {
public:
    // Of the first top object that has one.
    static engine::Ref<TerrainRoot> GetTerrainRoot(const engine::Scene& scene);
    static TerrainIDMarker& AddGeneratedTerrainIDMarker(engine::SceneObject& root, std::string generatedTerrainID);
    // Puts the tile where `place` is, turned by `rotation` degrees.
    static void PlaceTerrainRoot(TerrainRoot& root, const engine::SceneObject& place, int rotation);
};

} // namespace world
