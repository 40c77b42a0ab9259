/*
 * Keeps the outgoing links of a node and their costs. Links to destroyed nodes are cleared before
 * one is added or removed, while looking up and recalculating leave them as they are. A cost is
 * measured when the link is made and does not follow nodes that move later.
 */
#include "game/world/map/NodeItem.h"

#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

namespace world {

using foundation::GameDebug;

COMPONENT_CODE(NodeItem)

float NodeItem::GetDistanceTo(const NodeItem& other) const {
    return Distance(GetObject().GetPosition(), other.GetObject().GetPosition());
}

void NodeItem::AddConnectRoadItemNode(engine::Ref<NodeItem> node) {
    RemoveNull();
    if (node == this) {
        GameDebug::LogError("Adding the same node to same node is not allowed!", this);
    } else if (!node) {
        GameDebug::LogError("Cannot add null as a connection", this);
    } else if (ContainsAdjacentNodeItem(node)) {
        GameDebug::LogError("Already connected!!", this);
    } else {
        adjacentNodes.push_back({node, GetDistanceTo(*node)});
    }
}

void NodeItem::RemoveRoadItemNode(engine::Ref<NodeItem> node) {
    RemoveNull();
    const auto last = std::find_if(adjacentNodes.rbegin(), adjacentNodes.rend(),
                                   [&](const NodeItemConnection& link) { return link.roadItem == node; });
    if (last == adjacentNodes.rend()) {
        GameDebug::LogError("connection not found", this);
        return;
    }
    // A reverse iterator's base lies one past its element, hence the step. With links to A, B and
    // A, removing A erases the last one.
    adjacentNodes.erase(std::next(last).base());
}

bool NodeItem::ContainsAdjacentNodeItem(engine::Ref<NodeItem> node) const {
    return std::ranges::any_of(adjacentNodes, [&](const NodeItemConnection& link) { return link.roadItem == node; });
}

void NodeItem::RecalcualteAdjacentNodesCost() {
    // Needs RemoveNull beforehand, as each link is followed; costs set by hand are overwritten.
    for (NodeItemConnection& link : adjacentNodes) {
        link.actualCost = GetDistanceTo(*link.roadItem);
    }
}

void NodeItem::RemoveNull() {
    std::erase_if(adjacentNodes, [](const NodeItemConnection& link) { return !link.roadItem; });
}

} // namespace world
