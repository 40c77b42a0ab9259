#pragma once
// RoadPosters: what billboards beside the road praise: a painting on the left, and on the right a shop of the state, in
// its script. They are boards of YardBoards.h.

#include "game/world/builders/SurfacePainter.h"
#include "game/world/tiles/dressing/YardBoards.h"

#include <cstddef>
#include <cstdint>

namespace world {

struct RoadPoster {
    YardBoard board;
    std::uint32_t ground;
    std::uint32_t ink;
    void (*draw)(SurfacePainter&); // as high as the board is, and as wide
    std::size_t sign;              // of the shop, in StateLook::signs
};

const RoadPoster* FindRoadPoster(YardBoard board); // null for other boards

} // namespace world
