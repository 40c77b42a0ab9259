#pragma once
// Behaviour trees: what to do next, asked anew from the top at each tick. No node remembers what ran before, so that a
// more urgent branch takes over at once.
//
//   RootNode brain(std::make_unique<Selector>(
//       std::make_unique<Sequence>(std::make_unique<TaskNode>([this] { return IsTired(); }),
//                                  std::make_unique<TaskNode>([this] { return SitDown(); })),
//       std::make_unique<TaskNode>([this] { return Stroll(); })));

#include "engine/core/Enum.h"

#include <functional>
#include <memory>
#include <vector>

namespace foundation {

GAME_ENUM(NodeStatus, int, Success, Failure, Running)

class Node {
public:
    virtual ~Node() = default;
    virtual NodeStatus Tick() = 0;
};

class RootNode : public Node {
public:
    explicit RootNode(std::unique_ptr<Node> child) : _child(std::move(child)) {}
    NodeStatus Tick() override { return _child->Tick(); }

private:
    std::unique_ptr<Node> _child;
};

class NodeWithChildren : public Node {
protected:
    template <class... Children>
    explicit NodeWithChildren(std::unique_ptr<Children>... children) {
        (_children.push_back(std::move(children)), ...);
    }

    // The first answer that isn't `passed`; that when there is none.
    NodeStatus TickWhile(NodeStatus passed);

private:
    std::vector<std::unique_ptr<Node>> _children;
};

// Does the first thing that can be done: goes on to the next child when one fails.
class Selector : public NodeWithChildren {
public:
    template <class... Children>
    explicit Selector(std::unique_ptr<Children>... children) : NodeWithChildren(std::move(children)...) {}
    NodeStatus Tick() override { return TickWhile(NodeStatus::Failure); }
};

// Does one thing after the other: goes on to the next child when one has succeeded.
class Sequence : public NodeWithChildren {
public:
    template <class... Children>
    explicit Sequence(std::unique_ptr<Children>... children) : NodeWithChildren(std::move(children)...) {}
    NodeStatus Tick() override { return TickWhile(NodeStatus::Success); }
};

class TaskNode : public Node {
public:
    explicit TaskNode(std::function<NodeStatus()> task) : _task(std::move(task)) {}
    NodeStatus Tick() override { return _task(); }

private:
    std::function<NodeStatus()> _task;
};

} // namespace foundation
