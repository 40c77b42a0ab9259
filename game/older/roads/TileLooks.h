#pragma once
// What the older modifiers change of a tile itself: the colours of its ground, and what its rails are made of.

#include "game/world/content/ResourceTables.h"
#include "game/world/dressing/LandColors.h"

namespace older {

// Paints the ground, which blends into that of the tiles around it.
class TerrainModifier : public engine::Component {
    COMPONENT(TerrainModifier, Component)

public:
    void Initialize(const world::TerrainTextures& textures);

private:
    void WhenDestroyed();
    static void ChangeTerrain();

    world::LandTile _land;
    static inline std::vector<engine::Ref<TerrainModifier>> _painted;
};

class MapItemMeshModifier : public engine::Component {
    COMPONENT(MapItemMeshModifier, Component)

public:
    // What no entry names stays as it is.
    void Initialize(const std::vector<world::MapItemMeshSO>& meshes);
};

} // namespace older
