#pragma once
// TreeNode: a value with others below it, as a city with those that are reached from there.

#include "engine/core/Format.h"
#include "engine/core/Log.h"

#include <vector>

namespace foundation {

template <class T>
struct TreeNode {
    T node{};
    std::vector<TreeNode> children;

    // To the engine's log, each level two blanks further in. References show what they refer to.
    static void PrintTree(const TreeNode& node, int depth = 0) {
        const std::string indent(2 * static_cast<std::size_t>(depth), ' ');
        if constexpr (requires { engine::FormatValue(node.node); }) {
            engine::Log::Info(engine::Format("{0}{1}", indent, node.node));
        } else {
            engine::Log::Info(engine::Format("{0}{1}", indent, node.node->GetDisplayName()));
        }
        for (const TreeNode& child : node.children) {
            PrintTree(child, depth + 1);
        }
    }
};

} // namespace foundation
