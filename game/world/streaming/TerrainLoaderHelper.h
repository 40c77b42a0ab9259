#pragma once
// TerrainLoaderHelper: what all who lay tiles do: the boxes into which they come, and their top objects.

#include "game/world/routes/TerrainGenData.h"
#include "game/world/streaming/ITerrainLoader.h"

#include <span>
#include <string>

namespace engine {
class Scene;
}

namespace world {

class TerrainLoaderHelper {
public:
    // A child of `parent` in the tile's cell, with its box and all that is known of it.
    static BoundsAndTerrainInfo AddBox(engine::SceneObject& parent, const TerrainGenData& tile,
                                       const TerrainPrefabInfo& prefabs);
    // Builds what copies of the tile are made from, unless it stands already: longer than a frame.
    static void PrepareScene(int sceneIndex);
    // For a GOModifierInputGenerator.
    static std::vector<GOInputGeneratorInitalizationData> GetDressingPlaces(std::span<const TerrainGenData> tiles);

    // Of the first top object that has one.
    static engine::Ref<TerrainRoot> GetTerrainRoot(const engine::Scene& scene);
    // Puts the tile of a scene that was just built into its box, as it is to lie, and marks it. It stays bare until
    // somebody dresses it. One without a tile is logged, and gives null.
    static engine::Ref<TerrainRoot> PlaceTile(const engine::Scene& scene, const AdditiveSceneBounds& box);
};

} // namespace world
