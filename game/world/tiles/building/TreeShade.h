#pragma once
// TreeShade: how much of the sun the trees of a tile keep off its ground. It is stored in the ground itself, and seen
// where the sun's own shadows end.

#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

class TreeShade {
public:
    explicit TreeShade(const TilePlan& plan);

    float At(engine::Vector2 place) const; // 0..1

private:
    void Add(engine::Vector2 middle, float reach, float strength);

    std::vector<float> _shares; // on a grid, row by row
};

} // namespace world
