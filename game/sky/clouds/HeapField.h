#pragma once
// HeapField: the heaps of fair weather in a square piece of sky, which repeats on all sides.

#include "game/sky/clouds/CloudBody.h"

#include <vector>

namespace sky {

struct CloudHeap {
    engine::Vector3 middle;  // of its foot, in metres from the corner of the sky
    float width;             // metres
    std::vector<Puff> puffs; // counted from its middle
};

// In a sky of so many metres from side to side.
std::vector<CloudHeap> PlaceHeaps(float size);

} // namespace sky
