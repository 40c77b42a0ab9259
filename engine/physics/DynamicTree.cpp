/*
 * Keeps a binary tree of boxes in which each inner node encloses its two children and leaves carry
 * the margin. Insert and Remove attach or detach a leaf, then repair boxes, heights and balance up
 * to the root; Move does both, unless the old box still fits. Nodes lie in one vector and links in
 * another under the same number, and freed numbers are used again. Taking a node may move the
 * vectors, so references from At don't outlive it.
 */
#include "engine/physics/DynamicTree.h"

#include <algorithm>

namespace engine {

namespace {

// Half the surface of the box around both: how likely a random line meets it.
float GetCommonArea(Vector3 minA, Vector3 maxA, Vector3 minB, Vector3 maxB) {
    const Vector3 size = Max(maxA, maxB) - Min(minA, minB);
    return size.x * size.y + size.y * size.z + size.z * size.x;
}

} // namespace

int DynamicTreeNodes::TakeNode() {
    if (_free.empty()) {
        _nodes.emplace_back();
        _links.emplace_back();
        return static_cast<int>(_nodes.size()) - 1;
    }
    const int node = _free.back();
    _free.pop_back();
    // A reused number still holds its old children and parent, and childA = -1 is what marks a
    // leaf.
    At(node) = Node{};
    _links[static_cast<std::size_t>(node)] = Links{};
    return node;
}

int DynamicTreeNodes::Insert(const Bounds& bounds) {
    const int leaf = TakeNode();
    At(leaf).min = bounds.GetMin() - Vector3::One() * margin;
    At(leaf).max = bounds.GetMax() + Vector3::One() * margin;
    Attach(leaf);
    return leaf;
}

void DynamicTreeNodes::Remove(int leaf) {
    Detach(leaf);
    _free.push_back(leaf);
}

void DynamicTreeNodes::Move(int leaf, const Bounds& bounds) {
    const Vector3 min = bounds.GetMin();
    const Vector3 max = bounds.GetMax();
    Node& node = At(leaf);
    // For a box from 0 to 1 the leaf spans -0.1 to 1.1. Moved by 0.05 the box still fits and
    // nothing happens; moved by 0.2 its end at 1.2 lies outside and the leaf is attached anew. A
    // leaf reaching more than 0.4 beyond the box is renewed as well.
    const Vector3 slack = Vector3::One() * (4.0f * margin); // a leaf that shrank is made smaller too
    const auto isWithin = [](Vector3 inner, Vector3 outer) {
        return inner.x <= outer.x && inner.y <= outer.y && inner.z <= outer.z;
    };
    if (isWithin(node.min, min) && isWithin(max, node.max) && isWithin(min - slack, node.min) &&
        isWithin(node.max, max + slack)) {
        return;
    }
    // The leaf keeps its number, so what callers and `_items` hold for it stays right.
    Detach(leaf);
    At(leaf).min = min - Vector3::One() * margin;
    At(leaf).max = max + Vector3::One() * margin;
    Attach(leaf);
}

void DynamicTreeNodes::Attach(int leaf) {
    if (_root < 0) {
        _root = leaf;
        return;
    }
    const int sibling = FindSibling(At(leaf));
    const int parent = _links[static_cast<std::size_t>(sibling)].parent;
    // A leaf can't take children, so a new joint takes the sibling's place and holds both.
    const int joint = TakeNode();
    At(joint).childA = sibling;
    At(joint).childB = leaf;
    Replace(parent, sibling, joint);
    _links[static_cast<std::size_t>(sibling)].parent = joint;
    _links[static_cast<std::size_t>(leaf)].parent = joint;
    RepairUpwards(joint);
}

void DynamicTreeNodes::Detach(int leaf) {
    const int joint = _links[static_cast<std::size_t>(leaf)].parent;
    _links[static_cast<std::size_t>(leaf)].parent = -1;
    // Without a joint the leaf was the root, so the tree is now empty.
    if (joint < 0) {
        _root = -1;
        return;
    }
    const int sibling = At(joint).childA == leaf ? At(joint).childB : At(joint).childA;
    const int parent = _links[static_cast<std::size_t>(joint)].parent;
    // Inner nodes have two children, so the joint goes and the sibling moves up into its place.
    Replace(parent, joint, sibling);
    _free.push_back(joint);
    RepairUpwards(parent);
}

// Goes down to where the tree's surface grows least.
int DynamicTreeNodes::FindSibling(const Node& leaf) const {
    struct Place {
        int index;
        float area;   // 0 for a leaf
        float common; // with the new leaf
    };
    const auto measure = [&](int index) {
        const Node& node = At(index);
        return Place{index, node.childA < 0 ? 0.0f : GetCommonArea(node.min, node.max, node.min, node.max),
                     GetCommonArea(node.min, node.max, leaf.min, leaf.max)};
    };
    Place here = measure(_root);
    while (At(here.index).childA >= 0) {
        const Place a = measure(At(here.index).childA);
        const Place b = measure(At(here.index).childB);
        // Stopping here makes a joint around both; going down makes this node grow and adds that
        // cost to either child. With area 10 and common 12, stopping costs 24 and going down costs
        // 4 plus the child's own growth. A leaf's area of 0 makes its whole common box count, as a
        // joint would be needed there.
        const float costHere = 2.0f * here.common;
        const float costOfGrowth = 2.0f * (here.common - here.area);
        const float costA = a.common - a.area + costOfGrowth;
        const float costB = b.common - b.area + costOfGrowth;
        if (costHere < costA && costHere < costB) {
            break;
        }
        here = costA < costB ? a : b;
    }
    return here.index;
}

// Leaves the old child's own parent link as it was; that is up to the caller.
void DynamicTreeNodes::Replace(int parent, int oldChild, int newChild) {
    _links[static_cast<std::size_t>(newChild)].parent = parent;
    if (parent < 0) {
        _root = newChild;
    } else if (At(parent).childA == oldChild) {
        At(parent).childA = newChild;
    } else {
        At(parent).childB = newChild;
    }
}

void DynamicTreeNodes::Refit(int index) {
    Node& node = At(index);
    // Both children must be right already, which is why repairs go from the bottom up.
    node.min = Min(At(node.childA).min, At(node.childB).min);
    node.max = Max(At(node.childA).max, At(node.childB).max);
    _links[static_cast<std::size_t>(index)].height = 1 + std::max(_links[static_cast<std::size_t>(node.childA)].height,
                                                                  _links[static_cast<std::size_t>(node.childB)].height);
}

void DynamicTreeNodes::RepairUpwards(int node) {
    while (node >= 0) {
        Refit(node);
        // Another node may stand here after a lift, and the climb goes on from that one's parent.
        node = Balance(node);
        node = _links[static_cast<std::size_t>(node)].parent;
    }
}

// Lifts the higher child when the two differ by more than one. Returns who stands in the node's place.
int DynamicTreeNodes::Balance(int node) {
    const int a = At(node).childA;
    const int b = At(node).childB;
    const int difference = _links[static_cast<std::size_t>(a)].height - _links[static_cast<std::size_t>(b)].height;
    // A difference of two or more means that the higher child has a height of at least 2, so it
    // has children for LiftChild to read.
    return std::abs(difference) > 1 ? LiftChild(node, difference > 0 ? a : b) : node;
}

// The child takes the node's place and keeps its own higher child; the node gets the other one.
int DynamicTreeNodes::LiftChild(int node, int child) {
    const int a = At(child).childA;
    const int b = At(child).childB;
    const bool isAHigher = _links[static_cast<std::size_t>(a)].height > _links[static_cast<std::size_t>(b)].height;
    const int kept = isAHigher ? a : b;
    const int given = isAHigher ? b : a;
    // Reads the node's old parent, so it must come before that link is set to the child below.
    Replace(_links[static_cast<std::size_t>(node)].parent, node, child);
    Replace(node, child, given);
    At(child).childA = node;
    At(child).childB = kept;
    _links[static_cast<std::size_t>(node)].parent = child;
    // The node now lies below the child, so it is refitted first. With heights 2 and 0 under the
    // node and 1 and 0 under the child, the node falls from 3 to 1 and the child stays at 2.
    Refit(node);
    Refit(child);
    return child;
}

} // namespace engine
