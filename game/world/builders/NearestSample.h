#pragma once
// FindNearestSample: the sample of a curve that lies nearest. It looks at each `stride`th one first, and then around
// the best of these.

#include <algorithm>
#include <cstddef>

namespace world {

template <class SquareTo>
std::size_t FindNearestSample(std::size_t count, std::size_t stride, SquareTo&& squareTo) {
    std::size_t nearest = 0;
    for (std::size_t i = 0; i < count; i += stride) {
        nearest = squareTo(i) < squareTo(nearest) ? i : nearest;
    }
    const std::size_t end = std::min(nearest + stride, count - 1);
    for (std::size_t i = nearest > stride ? nearest - stride : 0; i <= end; ++i) {
        nearest = squareTo(i) < squareTo(nearest) ? i : nearest;
    }
    return nearest;
}

} // namespace world
