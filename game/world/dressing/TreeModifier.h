#pragma once
// TreeModifier: plants trees, bushes and grass on the spots of a tile.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TerrainPixelModifier.h"
#include "game/world/dressing/TilePlacer.h"

namespace world {

class TreeModifier {
public:
    TreeModifier(TilePlacer& placer, const GOModifierInputData& input);

    void PlaceTree(const PlantSpot& spot);

private:
    const TreeSO& ChoosePlant(PlantKind kind);
    engine::Color ChooseTint(PlantKind kind);

    TilePlacer& _placer;
    const GOModifierInputData& _input;
    TerrainPixelModifier _detail;
    std::map<PlantKind, const TreeSO*> _leading; // what most spots of a kind have on this tile
};

} // namespace world
