#pragma once
// BuildingModifier: puts houses on the plots of a tile.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TilePlacer.h"

namespace world {

class BuildingModifier {
public:
    BuildingModifier(TilePlacer& placer, const GOModifierInputData& input) : _placer(placer), _input(input) {}

    // Whether fuel stations are of several brands; else all are of the first one.
    static inline bool VaryFuelStations = false;

    void PlaceBuilding(const BuildingSlot& slot);
    // For those who choose by themselves: what fits there, and a house of it.
    const std::vector<BuildingPrefabSO>& GetBuildings(const BuildingSlot& slot) const;
    void PutHouse(const BuildingSlot& slot, const BuildingPrefabSO& building, const ModelAsset& house);
    // What a yard needs: a whole fuel station, or the houses behind a bus stand or the like.
    void PlaceBuildings(const PlannedForecourt& court);
    // In parks, and those that are landmarks.
    void PlaceTemples(const TilePlan& plan);

private:
    void PlaceFuelStation(const PlannedForecourt& court);

    TilePlacer& _placer;
    const GOModifierInputData& _input;
};

} // namespace world
