#pragma once
// NodeItem: a place in any graph that is searched for ways: a city or highway of the map, a stand or signal beside a
// road. Links lead one way and cost what they are long, unless somebody says otherwise.
//
// A search leaves its costs on the nodes: what a way was long is read from them afterwards.

#include "engine/scene/Component.h"

#include <vector>

namespace world {

class NodeItem;

struct NodeItemConnection {
    engine::Ref<NodeItem> roadItem;
    float actualCost = 0.0f;
    RECORD(NodeItemConnection, roadItem, actualCost)
};

class NodeItem : public engine::Component {
    COMPONENT(NodeItem, Component)

public:
    int roadItemID = 0;
    std::vector<NodeItemConnection> adjacentNodes;
    FIELDS(roadItemID, adjacentNodes)

    // Made at run time, by the search that is running.
    float actualCost = 0.0f;      // from where it began
    float heuristicCost = 0.0f;   // straight to where it leads
    engine::Ref<NodeItem> Parent; // from which it came here

    float GetTotalCost() const { return heuristicCost + actualCost; }
    float GetDistanceTo(const NodeItem& other) const;

    // Links to itself, to nothing and to what is linked already are logged and left out.
    void AddConnectRoadItemNode(engine::Ref<NodeItem> node);
    void RemoveRoadItemNode(engine::Ref<NodeItem> node);
    bool ContainsAdjacentNodeItem(engine::Ref<NodeItem> node) const;
    void ResetAdjacentNodes() { adjacentNodes.clear(); }
    void RecalcualteAdjacentNodesCost();
    void RemoveNull(); // links to what was destroyed
};

} // namespace world
