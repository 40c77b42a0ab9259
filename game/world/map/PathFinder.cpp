/*
 * Searches a graph of nodes from source to destination, ranking candidates by cost so far plus
 * straight distance to the goal. A Search lives for one FindPath call: its constructor opens the
 * source, Run closes nodes and writes Parent and costs on those it meets, and GetPath follows
 * Parent back from the destination. That has to happen before the Search is destroyed, as its
 * destructor clears the Parents; the costs stay behind for callers to read.
 */
#include "game/world/map/PathFinder.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/structures/PriorityQueue.h"

#include <algorithm>
#include <map>
#include <string>

namespace world {

using engine::ObjectId;
using engine::Ref;

COMPONENT_CODE(PathFinder)

namespace {

// One search. Nodes that it has met forget where they were reached from when it ends, however it ends.
class Search {
public:
    Search(NodeItem& source, NodeItem& destination, IPathFinderNodeInclusionCondition* condition)
        : _destination(destination), _condition(condition) {
        source.actualCost = 0.0f;
        source.heuristicCost = 0.0f;
        Open(source);
    }

    ~Search() {
        for (const auto& [id, met] : _met) {
            if (met.node) {
                met.node->Parent = nullptr;
            }
        }
    }

    Search(const Search&) = delete;
    Search& operator=(const Search&) = delete;

    void Run() {
        while (_open.GetCount() > 0) {
            const Ref<NodeItem> node = _open.Dequeue().node;
            bool& isClosed = _met.at(node.GetId()).isClosed;
            if (std::exchange(isClosed, true)) {
                continue; // it was reached more cheaply, and looked at then
            }
            if (&*node == &_destination) {
                return;
            }
            for (const NodeItemConnection& link : node->adjacentNodes) {
                Visit(*node, link);
            }
        }
    }

    NodePath GetPath() const {
        NodePath path;
        // The walk ends at a node without Parent: the source, or the destination itself if Run
        // never reached it, which then stands alone.
        for (Ref<NodeItem> node = &_destination; node; node = node->Parent) {
            path.push_back(node);
        }
        std::ranges::reverse(path);
        return path;
    }

    std::string Describe() const {
        std::string open = "OpenList:\n";
        std::string closed = "closedListHash:\n";
        for (const auto& [id, met] : _met) {
            (met.isClosed ? closed : open) += (met.node ? met.node->GetObject().GetName() : "(null)") + "\n";
        }
        return open + "\n" + closed;
    }

private:
    struct Met {
        Ref<NodeItem> node;
        bool isClosed = false;
    };

    struct Candidate {
        float cost;
        Ref<NodeItem> node;
        // Compares the cost copied when it was queued, so the order in the queue holds when a
        // node's costs are rewritten.
        bool operator<(const Candidate& other) const { return cost < other.cost; }
    };

    void Open(NodeItem& node) {
        // Leaves an existing entry alone: a node can be queued more than once but is listed once.
        _met.try_emplace(node.GetId(), Met{&node});
        _open.Enqueue({node.GetTotalCost(), &node});
    }

    void Visit(NodeItem& node, const NodeItemConnection& link) {
        NodeItem& next = *link.roadItem;
        const auto met = _met.find(next.GetId());
        // The condition is asked for the destination too, but not for the source. A closed node is
        // not opened again.
        if ((_condition && !_condition->CanAddNodeToPath(next)) || (met != _met.end() && met->second.isClosed)) {
            return;
        }
        const bool isNew = met == _met.end();
        const float cost = node.actualCost + (isNew ? link.actualCost : node.GetDistanceTo(next));
        // A node first reached at cost 9 and then at 7 gets its new Parent and is queued again;
        // Run passes over the older candidate when it comes out.
        if (isNew || cost < next.actualCost) {
            next.Parent = &node;
            next.actualCost = cost;
            next.heuristicCost = next.GetDistanceTo(_destination);
            Open(next);
        }
    }

    NodeItem& _destination;
    IPathFinderNodeInclusionCondition* _condition;
    foundation::PriorityQueue<Candidate> _open;
    std::map<ObjectId, Met> _met;
};

} // namespace

const NodePath& PathFinder::FindPath(Ref<NodeItem> from, Ref<NodeItem> to) {
    source = from;
    dest = to;
    return FindPath(nullptr);
}

const NodePath& PathFinder::FindPath(IPathFinderNodeInclusionCondition* condition) {
    nodeItems.clear();
    if (!source || !dest) {
        return nodeItems;
    }
    // Stands outside the try, so that its lists can still be described after a failure.
    Search search(*source, *dest, condition);
    try {
        search.Run();
        nodeItems = search.GetPath();
    } catch (const std::exception&) {
        foundation::GameDebug::LogException();
        foundation::GameDebug::LogError("Source:" + source->GetObject().GetName() +
                                            "\nDestination:" + dest->GetObject().GetName() + "\n" + search.Describe(),
                                        this);
    }
    return nodeItems;
}

void PathFinder::Reset() {
    source = nullptr;
    dest = nullptr;
    nodeItems.clear();
}

} // namespace world
