/*
 * Sorts boxes into a tree in one array, from the root down, with a list of ranges still to do in
 * place of recursion. Each range of _order becomes one node: the constructor measures its boxes,
 * then either makes a leaf or has Builder::Split rearrange that stretch in place and queues the
 * two halves as children. Builder refers to the tree's own _order, so the constructor sees the new
 * order at once. Neither half may be empty, since a count of 0 marks a node with children.
 */
#include "engine/physics/FlatTree.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace engine {

namespace {

// Starts inside out, so the first Add sets both corners and adding an empty one changes nothing.
// Loads and stores move 16 bytes: the corners must be aligned, and the fourth number is only
// padding.
struct GrowingBox {
    __m128 min = _mm_set1_ps(infinity);
    __m128 max = _mm_set1_ps(-infinity);

    void Add(__m128 low, __m128 high) {
        min = _mm_min_ps(min, low);
        max = _mm_max_ps(max, high);
    }

    void Add(const FlatTree::Box& box) { Add(_mm_load_ps(&box.min.x), _mm_load_ps(&box.max.x)); }

    FlatTree::Box Get() const {
        FlatTree::Box box;
        _mm_store_ps(&box.min.x, min);
        _mm_store_ps(&box.max.x, max);
        return box;
    }

    // Half the surface: how likely a random line meets the box.
    float GetArea() const {
        const FlatTree::Box box = Get();
        const Vector3 size = box.max - box.min;
        return size.x * size.y + size.y * size.z + size.z * size.x;
    }
};

struct Center {
    // Twice the centre: only places relative to each other matter, so halving is left out.
    alignas(16) Vector3 doubled;
};

} // namespace

// Splits where the sum of (likelihood of a visit * items) is least, as seen from 16 slices along the longest axis.
struct FlatTree::Builder {
    struct Range {
        std::int32_t node;
        std::uint32_t first;
        std::uint32_t end;
        int depth;
    };

    static constexpr int sliceCount = 16;
    static constexpr int deepestUneven = 32; // beyond it ranges are halved, which 32 more levels are enough for

    std::span<const Box> boxes;
    std::vector<Center> centers;
    std::vector<std::uint32_t>& order;

    // Where the second half of the range begins.
    std::uint32_t Split(const Range& range, int axis, float from, float length) {
        const std::uint32_t middle = (range.first + range.end) / 2;
        // The negated test also catches NaN. Centres this close can't be told apart by slices, and
        // halving keeps the depth within what the visits' arrays of 64 waiting nodes rely on.
        if (!(length >= 1e-6f) || range.depth > deepestUneven) {
            return middle;
        }
        // Slightly less than 16 slices' worth, so the farthest centre still falls into the last
        // one. From 2 with length 8 the scale is 1.9998: 5 goes to slice 5, and 10 gives 15.998,
        // slice 15.
        const float scale = sliceCount * 0.9999f / length;
        const auto sliceOf = [&](std::uint32_t item) {
            return std::clamp(static_cast<int>((centers[item].doubled[axis] - from) * scale), 0, sliceCount - 1);
        };

        std::array<GrowingBox, sliceCount> slices;
        std::array<int, sliceCount> counts{};
        for (std::uint32_t i = range.first; i < range.end; ++i) {
            const int slice = sliceOf(order[i]);
            slices[static_cast<std::size_t>(slice)].Add(boxes[order[i]]);
            ++counts[static_cast<std::size_t>(slice)];
        }

        std::array<float, sliceCount> costsBehind{}; // of all slices from this one on
        std::array<int, sliceCount> countsBehind{};
        GrowingBox behind;
        int count = 0;
        for (std::size_t slice = sliceCount; slice-- > 1;) {
            behind.Add(slices[slice].min, slices[slice].max);
            count += counts[slice];
            countsBehind[slice] = count;
            // An empty box has an infinite area, and infinity times 0 would be NaN.
            costsBehind[slice] = count ? behind.GetArea() * static_cast<float>(count) : 0.0f;
        }

        GrowingBox before;
        count = 0;
        float bestCost = infinity;
        int bestSlice = -1;
        for (std::size_t slice = 0; slice + 1 < sliceCount; ++slice) {
            before.Add(slices[slice].min, slices[slice].max);
            count += counts[slice];
            if (count == 0 || countsBehind[slice + 1] == 0) {
                continue;
            }
            const float cost = before.GetArea() * static_cast<float>(count) + costsBehind[slice + 1];
            if (cost < bestCost) {
                bestCost = cost;
                bestSlice = static_cast<int>(slice);
            }
        }
        if (bestSlice < 0) {
            return middle;
        }
        // Sorts by the same sliceOf that counted the items, so neither side comes out empty.
        const auto second = std::partition(order.begin() + range.first, order.begin() + range.end,
                                           [&](std::uint32_t item) { return sliceOf(item) <= bestSlice; });
        return static_cast<std::uint32_t>(second - order.begin());
    }
};

FlatTree::FlatTree(std::span<const Box> boxes, int itemsPerLeaf) {
    // The single default node stays, so GetMin and GetMax still have one to read.
    if (boxes.empty()) {
        return;
    }
    _order.resize(boxes.size());
    std::iota(_order.begin(), _order.end(), 0u);
    Builder builder{.boxes = boxes, .centers = std::vector<Center>(boxes.size()), .order = _order};
    std::ranges::transform(boxes, builder.centers.begin(), [](const Box& box) { return Center{box.min + box.max}; });
    _nodes.reserve(boxes.size());

    std::vector<Builder::Range> ranges{{0, 0, static_cast<std::uint32_t>(boxes.size()), 0}};
    while (!ranges.empty()) {
        const Builder::Range range = ranges.back();
        ranges.pop_back();
        GrowingBox all;
        GrowingBox centers;
        for (std::uint32_t i = range.first; i < range.end; ++i) {
            const std::uint32_t item = _order[i];
            all.Add(boxes[item]);
            const __m128 center = _mm_load_ps(&builder.centers[item].doubled.x);
            centers.Add(center, center);
        }
        const Box box = all.Get();
        const Box middles = centers.Get();
        Node node;
        node.min = box.min;
        node.max = box.max;
        const std::uint32_t count = range.end - range.first;
        const Vector3 spread = middles.max - middles.min;
        const int axis = spread.x > spread.y ? (spread.x > spread.z ? 0 : 2) : (spread.y > spread.z ? 1 : 2);
        // Needs itemsPerLeaf of at least 1, as one item can't be split. Ten items with four per
        // leaf, halved each time, end as 0..2, 2..5, 5..7 and 7..10, ends not included.
        if (count <= static_cast<std::uint32_t>(itemsPerLeaf)) {
            node.first = static_cast<std::int32_t>(range.first);
            node.count = static_cast<std::int32_t>(count);
        } else {
            const std::uint32_t middle = builder.Split(range, axis, middles.min[axis], spread[axis]);
            // Both children are added at once, so they are neighbours and one index names the
            // pair.
            node.first = static_cast<std::int32_t>(_nodes.size());
            _nodes.resize(_nodes.size() + 2);
            ranges.push_back({node.first, range.first, middle, range.depth + 1});
            ranges.push_back({node.first + 1, middle, range.end, range.depth + 1});
        }
        // Written by index only now, because the resize may have moved the array.
        _nodes[static_cast<std::size_t>(range.node)] = node;
    }
}

} // namespace engine
