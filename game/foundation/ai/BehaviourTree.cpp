#include "game/foundation/ai/BehaviourTree.h"

namespace foundation {

NodeStatus NodeWithChildren::TickWhile(NodeStatus passed) {
    for (const std::unique_ptr<Node>& child : _children) {
        const NodeStatus status = child->Tick();
        if (status != passed) {
            return status;
        }
    }
    return passed;
}

} // namespace foundation
