#pragma once
// LandmarkModifier: puts up those landmarks of a tile that depend on the part of the country: what people have on the
// bank of a river, and whether there are houseboats or a bridge of steel. Temples are those of BuildingModifier.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TilePlacer.h"

namespace world {

class LandmarkModifier {
public:
    LandmarkModifier(TilePlacer& placer, const GOModifierInputData& input, const TilePlan& plan)
        : _placer(placer), _input(input), _plan(plan) {}

    void PlaceLandmark(const TileLandmark& landmark);

private:
    void PlaceBank(const std::string& path, const TileLandmark& landmark);

    TilePlacer& _placer;
    const GOModifierInputData& _input;
    const TilePlan& _plan;
};

} // namespace world
