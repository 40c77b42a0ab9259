#pragma once
// PathFinder: the shortest way from one node of a graph to another. It keeps the last way found: code that needs it for
// longer takes a copy. One search at a time in a graph, as the nodes carry its costs.

#include "game/world/map/NodeItem.h"

#include <vector>

namespace world {

using NodePath = std::vector<engine::Ref<NodeItem>>;

// Says which nodes may be passed, as cities in which the company has an office.
class IPathFinderNodeInclusionCondition {
public:
    virtual bool CanAddNodeToPath(NodeItem& node) = 0;

protected:
    ~IPathFinderNodeInclusionCondition() = default;
};

class PathFinder : public engine::Component {
    COMPONENT(PathFinder, Component)

public:
    engine::Ref<NodeItem> source;
    engine::Ref<NodeItem> dest;
    FIELDS(source, dest)

    // From source to destination, both included. The destination alone when there is no way; empty when an end is
    // missing or the search failed, which is logged.
    const NodePath& FindPath(engine::Ref<NodeItem> from, engine::Ref<NodeItem> to);
    const NodePath& FindPath(IPathFinderNodeInclusionCondition* condition);

    const NodePath& GetNodeItems() const { return nodeItems; }
    void Reset();

    static bool AreThesePathsTheSame(const NodePath& a, const NodePath& b) { return a == b; }

private:
    NodePath nodeItems;
};

} // namespace world
