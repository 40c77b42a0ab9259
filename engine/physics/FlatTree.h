#pragma once
// FlatTree: a frozen tree of boxes in one flat array, for what never changes: the triangles of a mesh, the walls of a
// tile. Built once, on any thread, and then read by all of them.
//
// Building sorts the items by place: GetOrder()[k] is the box that stands at k from then on, and the visits name the
// items by k. Keep the items in that order and they lie side by side in memory.

#include "engine/physics/LineTest.h"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

class FlatTree {
public:
    struct Box {
        alignas(16) Vector3 min; // aligned: each corner is read as one register
        alignas(16) Vector3 max;
    };

    FlatTree() = default;
    explicit FlatTree(std::span<const Box> boxes, int itemsPerLeaf = 4);

    const std::vector<std::uint32_t>& GetOrder() const { return _order; }

    // The box around everything; min is above max for an empty tree.
    Vector3 GetMin() const { return _nodes[0].min; }
    Vector3 GetMax() const { return _nodes[0].max; }

    // Calls visit(k, reach) for items whose boxes, grown by `extents` on all sides, are met on the way from `origin` to
    // origin + way * reach, roughly by distance. `visit` may shorten `reach`.
    template <class Visit>
    void VisitAlong(Vector3 origin, Vector3 way, Vector3 extents, float& reach, Visit&& visit) const;

    // Calls visit(k) for items whose boxes touch the box from `min` to `max`, until it returns false.
    template <class Visit>
    bool VisitBox(Vector3 min, Vector3 max, Visit&& visit) const;

    // Calls visit(k, squareReach) for items whose boxes lie within that distance of `point`, roughly the nearest first.
    // `visit` may shorten it.
    template <class Visit>
    void VisitNear(Vector3 point, float& squareReach, Visit&& visit) const;

private:
    // Leaves have a count and name their first item, the others their first of two children, which stand side by side.
    struct alignas(32) Node {
        Vector3 min{infinity, infinity, infinity};
        std::int32_t first = 0;
        Vector3 max{-infinity, -infinity, -infinity};
        std::int32_t count = 0;

        float GetSquareDistance(Vector3 point) const { return (Min(Max(point, min), max) - point).SquareLength(); }
    };

    struct Builder;

    static constexpr int deepest = 64;

    std::vector<Node> _nodes{Node{}};
    std::vector<std::uint32_t> _order;
};

template <class Visit>
void FlatTree::VisitAlong(Vector3 origin, Vector3 way, Vector3 extents, float& reach, Visit&& visit) const {
    struct Waiting {
        std::int32_t node;
        float entry;
    };

    const LineTest line(origin, way, extents);
    Waiting waiting[deepest];
    int waitingCount = 0;
    std::int32_t index = 0;
    if (_order.empty() || !line.Meet(_nodes[0], _nodes[0], reach).meetsA) {
        return;
    }
    for (;;) {
        const Node& node = _nodes[static_cast<std::size_t>(index)];
        if (node.count > 0) {
            for (std::int32_t k = node.first; k < node.first + node.count; ++k) {
                visit(static_cast<std::uint32_t>(k), reach);
            }
        } else {
            const Node* children = &_nodes[static_cast<std::size_t>(node.first)];
            const auto [meetsA, meetsB, entryA, entryB] = line.Meet(children[0], children[1], reach);
            if (meetsA && meetsB) { // the nearer one first
                const bool isAFirst = entryA <= entryB;
                waiting[waitingCount++] = {node.first + isAFirst, isAFirst ? entryB : entryA};
                index = node.first + !isAFirst;
                continue;
            }
            if (meetsA || meetsB) {
                index = node.first + meetsB;
                continue;
            }
        }
        do {
            if (waitingCount == 0) {
                return;
            }
            --waitingCount;
        } while (waiting[waitingCount].entry > reach);
        index = waiting[waitingCount].node;
    }
}

template <class Visit>
bool FlatTree::VisitBox(Vector3 min, Vector3 max, Visit&& visit) const {
    const __m128 low = LineTest::Spread(min);
    const __m128 high = LineTest::Spread(max);
    std::int32_t waiting[deepest] = {0};
    int waitingCount = 1;
    while (waitingCount > 0) {
        const Node& node = _nodes[static_cast<std::size_t>(waiting[--waitingCount])];
        const __m128 nodeMin = _mm_load_ps(&node.min.x);
        const __m128 nodeMax = _mm_load_ps(&node.max.x);
        const int isApart = _mm_movemask_ps(_mm_or_ps(_mm_cmpgt_ps(nodeMin, high), _mm_cmplt_ps(nodeMax, low)));
        if (isApart & 7) {
            continue;
        }
        if (node.count == 0) {
            waiting[waitingCount++] = node.first;
            waiting[waitingCount++] = node.first + 1;
            continue;
        }
        for (std::int32_t k = node.first; k < node.first + node.count; ++k) {
            if (!visit(static_cast<std::uint32_t>(k))) {
                return false;
            }
        }
    }
    return true;
}

template <class Visit>
void FlatTree::VisitNear(Vector3 point, float& squareReach, Visit&& visit) const {
    std::int32_t waiting[deepest] = {0};
    int waitingCount = 1;
    while (waitingCount > 0) {
        const Node& node = _nodes[static_cast<std::size_t>(waiting[--waitingCount])];
        if (!(node.GetSquareDistance(point) < squareReach)) {
            continue;
        }
        for (std::int32_t k = node.first; k < node.first + node.count; ++k) {
            visit(static_cast<std::uint32_t>(k), squareReach);
        }
        if (node.count == 0) {
            const Node* children = &_nodes[static_cast<std::size_t>(node.first)];
            const bool isFirstNearer = children[0].GetSquareDistance(point) < children[1].GetSquareDistance(point);
            waiting[waitingCount++] = node.first + isFirstNearer; // the nearer one comes off the pile first
            waiting[waitingCount++] = node.first + !isFirstNearer;
        }
    }
}

} // namespace engine
