#pragma once
// DynamicTree: boxes that come, go and move, found by place. Leaves are a little larger than asked for, so that small
// moves cost nothing, and rotations keep the tree low. The same calls build the same tree, whatever the addresses.

#include "engine/maths/Shapes.h"
#include "engine/physics/LineTest.h"

#include <vector>

namespace engine {

template <class Item>
class DynamicTree;

// The part that doesn't depend on what the boxes stand for. Nodes go by their numbers; -1 is none.
class DynamicTreeNodes {
public:
    static constexpr float margin = 0.1f; // metres

    int Insert(const Bounds& bounds);
    void Remove(int leaf);
    void Move(int leaf, const Bounds& bounds);

    int GetHeight() const { return _root < 0 ? 0 : _links[static_cast<std::size_t>(_root)].height; }

protected:
    static constexpr int deepest = 128; // the height is at most 1.44 times that of an even tree

    // Leaves have no children.
    struct Node {
        alignas(16) Vector3 min;
        int childA = -1;
        alignas(16) Vector3 max;
        int childB = -1;
    };

    struct Links { // what only building needs
        int parent = -1;
        int height = 0;
    };

    Node& At(int node) { return _nodes[static_cast<std::size_t>(node)]; }
    const Node& At(int node) const { return _nodes[static_cast<std::size_t>(node)]; }

    int _root = -1;

private:
    int TakeNode();
    void Attach(int leaf);
    void Detach(int leaf);
    int FindSibling(const Node& leaf) const;
    void Replace(int parent, int oldChild, int newChild);
    void Refit(int node);
    void RepairUpwards(int node);
    int Balance(int node);
    int LiftChild(int node, int child);

    std::vector<Node> _nodes;
    std::vector<Links> _links;
    std::vector<int> _free;
};

template <class Item>
class DynamicTree : public DynamicTreeNodes {
public:
    int Insert(const Bounds& bounds, Item item) {
        const auto leaf = static_cast<std::size_t>(DynamicTreeNodes::Insert(bounds));
        _items.resize(std::max(_items.size(), leaf + 1));
        _items[leaf] = item;
        return static_cast<int>(leaf);
    }

    // Calls visit(item, reach) for boxes that, grown by `extents`, are met on the way from `origin` to
    // origin + way * reach, roughly by distance. `visit` may shorten `reach`.
    template <class Visit>
    void VisitAlong(Vector3 origin, Vector3 way, Vector3 extents, float& reach, Visit&& visit) const;

    // Calls visit(item) for boxes that touch these bounds, until it returns false.
    template <class Visit>
    bool VisitBox(const Bounds& bounds, Visit&& visit) const;

private:
    std::vector<Item> _items; // by leaf
};

template <class Item>
template <class Visit>
void DynamicTree<Item>::VisitAlong(Vector3 origin, Vector3 way, Vector3 extents, float& reach, Visit&& visit) const {
    struct Waiting {
        int node;
        float entry;
    };

    const LineTest line(origin, way, extents);
    Waiting waiting[deepest];
    int waitingCount = 0;
    if (_root >= 0 && line.Meet(At(_root), At(_root), reach).meetsA) {
        waiting[waitingCount++] = {_root, 0.0f};
    }
    while (waitingCount > 0) {
        const Waiting next = waiting[--waitingCount];
        if (next.entry > reach) {
            continue;
        }
        const Node& node = At(next.node);
        if (node.childA < 0) {
            visit(_items[static_cast<std::size_t>(next.node)], reach);
            continue;
        }
        const auto [meetsA, meetsB, entryA, entryB] = line.Meet(At(node.childA), At(node.childB), reach);
        const bool isAFirst = entryA <= entryB;
        if (meetsA && isAFirst && meetsB) { // the nearer one comes off the pile first
            waiting[waitingCount++] = {node.childB, entryB};
            waiting[waitingCount++] = {node.childA, entryA};
            continue;
        }
        if (meetsA) {
            waiting[waitingCount++] = {node.childA, entryA};
        }
        if (meetsB) {
            waiting[waitingCount++] = {node.childB, entryB};
        }
    }
}

template <class Item>
template <class Visit>
bool DynamicTree<Item>::VisitBox(const Bounds& bounds, Visit&& visit) const {
    const __m128 low = LineTest::Spread(bounds.GetMin());
    const __m128 high = LineTest::Spread(bounds.GetMax());
    int waiting[deepest] = {_root};
    int waitingCount = _root < 0 ? 0 : 1;
    while (waitingCount > 0) {
        const int index = waiting[--waitingCount];
        const Node& node = At(index);
        const __m128 isAbove = _mm_cmpgt_ps(_mm_load_ps(&node.min.x), high);
        const __m128 isBelow = _mm_cmplt_ps(_mm_load_ps(&node.max.x), low);
        if (_mm_movemask_ps(_mm_or_ps(isAbove, isBelow)) & 7) {
            continue;
        }
        if (node.childA >= 0) {
            waiting[waitingCount++] = node.childB;
            waiting[waitingCount++] = node.childA;
        } else if (!visit(_items[static_cast<std::size_t>(index)])) {
            return false;
        }
    }
    return true;
}

} // namespace engine
