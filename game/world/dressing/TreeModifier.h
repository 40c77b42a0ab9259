#pragma once
// TreeModifier: plants trees, bushes and grass on the spots of a tile.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TerrainPixelModifier.h"
#include "game/world/dressing/TilePlacer.h"

namespace world {

class TreeModifier {
public:
    TreeModifier(TilePlacer& placer, const GOModifierInputData& input) : _placer(placer), _input(input) {}

    void PlaceTree(const PlantSpot& spot);

private:
    engine::Color ChooseTint(PlantKind kind);

    TilePlacer& _placer;
    const GOModifierInputData& _input;
    TerrainPixelModifier _detail;
};

} // namespace world
