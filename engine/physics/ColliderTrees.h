#pragma once
// ColliderTrees: all colliders that are switched on, found by place.
//
// Three trees, so that a query leaves out at once what it doesn't ask for: colliders of bodies, which move all the
// time; those of the fixed world; and triggers. Most queries ask for the ground or for vehicles, which is one of them.

#include "engine/physics/ColliderProxy.h"
#include "engine/physics/DynamicTree.h"
#include "engine/physics/Physics.h"

#include <array>

namespace engine {

class ColliderTrees {
public:
    enum Group {
        Moving,
        Fixed,
        Triggers,
        GroupCount
    };

    // Puts the collider where its shape is now, in the group where it belongs now.
    void Place(ColliderProxy& proxy);
    void Remove(ColliderProxy& proxy);

    // Calls visit(proxy, reach) for colliders that the filter lets through and whose bounds, grown by `extents`, are
    // met on the way from `origin` to origin + way * reach. `visit` may shorten `reach`.
    template <class Visit>
    void VisitAlong(Vector3 origin, Vector3 way, Vector3 extents, const QueryFilter& filter, float& reach,
                    Visit&& visit) const {
        const auto visitPassing = [&](const ColliderProxy* proxy, float& limit) {
            if (Passes(filter, *proxy)) {
                visit(*proxy, limit);
            }
        };
        for (std::size_t group = 0; group < GroupCount; ++group) {
            if (MayPass(filter, group)) {
                _trees[group].VisitAlong(origin, way, extents, reach, visitPassing);
            }
        }
    }

    // Calls visit(proxy) for colliders that the filter lets through and whose bounds touch these, until it returns
    // false.
    template <class Visit>
    void VisitBox(const Bounds& bounds, const QueryFilter& filter, Visit&& visit) const {
        const auto visitPassing = [&](const ColliderProxy* proxy) { return !Passes(filter, *proxy) || visit(*proxy); };
        for (std::size_t group = 0; group < GroupCount; ++group) {
            if (MayPass(filter, group) && !_trees[group].VisitBox(bounds, visitPassing)) {
                return;
            }
        }
    }

    const DynamicTree<ColliderProxy*>& GetTree(Group group) const { return _trees[group]; }

private:
    bool MayPass(const QueryFilter& filter, std::size_t group) const {
        return (filter.layers & _layers[group]) && (group != Triggers || filter.withTriggers);
    }
    static bool Passes(const QueryFilter& filter, const ColliderProxy& proxy) {
        return (filter.layers >> proxy.layer & 1) && (!filter.ignored || filter.ignored.GetId() != proxy.body.GetId());
    }

    std::array<DynamicTree<ColliderProxy*>, GroupCount> _trees;
    std::array<LayerMask, GroupCount> _layers{}; // of all that were ever in a tree
};

} // namespace engine
