/*
 * Sorts colliders into three trees by trigger flag and body, shifting a leaf within its tree while
 * the group holds and reinserting it when the group changes.
 */
#include "engine/physics/ColliderTrees.h"

namespace engine {

void ColliderTrees::Place(ColliderProxy& proxy) {
    const int group = proxy.isTrigger ? Triggers : proxy.body.GetId() != 0 ? Moving : Fixed;
    // Done before the early return, as the layer may change while the group stays.
    _layers[static_cast<std::size_t>(group)] |= 1u << proxy.layer;
    if (proxy.group == group) {
        _trees[static_cast<std::size_t>(group)].Move(proxy.leaf, proxy.bounds);
        return;
    }
    Remove(proxy);
    proxy.group = group;
    proxy.leaf = _trees[static_cast<std::size_t>(group)].Insert(proxy.bounds, &proxy);
}

void ColliderTrees::Remove(ColliderProxy& proxy) {
    if (proxy.group >= 0) {
        _trees[static_cast<std::size_t>(proxy.group)].Remove(proxy.leaf);
        proxy.group = -1;
    }
}

} // namespace engine
