#pragma once
// BuildingModifier: puts houses on the plots of a tile.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TilePlacer.h"

namespace world {

class BuildingModifier {
public:
    BuildingModifier(TilePlacer& placer, const GOModifierInputData& input) : _placer(placer), _input(input) {}

    void PlaceBuilding(const BuildingSlot& slot);
    // Behind a bus stand or the like.
    void PlaceBuildings(const PlannedForecourt& court);

private:
    const std::vector<BuildingPrefabSO>& GetBuildings(const BuildingSlot& slot) const;

    TilePlacer& _placer;
    const GOModifierInputData& _input;
};

} // namespace world
