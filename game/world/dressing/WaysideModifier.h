#pragma once
// WaysideModifier: puts up what people of this part of the country have built among the fields of a highway, and the
// shelters of those who wait for a bus.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TilePlacer.h"

namespace world {

class WaysideModifier {
public:
    WaysideModifier(TilePlacer& placer, const GOModifierInputData& input, const TilePlan& plan)
        : _placer(placer), _input(input), _plan(plan) {}

    void PlaceWayside(const WaysideSpot& spot);
    void PlaceShelter(const PlannedShelter& shelter);
    void PlaceTeaStall(const PropSpot& spot);

private:
    void EndCanal(const WaysideSpot& piece);

    TilePlacer& _placer;
    const GOModifierInputData& _input;
    const TilePlan& _plan;
    std::size_t _next = 0; // of the small things: each comes before one of them comes again
};

} // namespace world
