#pragma once
// DrawnGround: how high the ground of a tile is where it is drawn. It is a grid, the coarser the farther from a road,
// and cuts off what lies between its corners: trees that stood on the true height would float.

#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

class DrawnGround {
public:
    explicit DrawnGround(const TilePlan& plan);

    // From near or from afar, whichever is lower.
    float GetHeight(engine::Vector2 place);

private:
    float GetHeight(engine::Vector2 place, float cell);
    float GetCorner(engine::Vector2 place);

    const TilePlan& _plan;
    std::vector<float> _corners; // those that were asked for; many trees share them
};

} // namespace world
