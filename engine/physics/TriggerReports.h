#pragma once
// TriggerReports: who is inside which trigger, found after each step and told to both.
//
// One of the two has to belong to a body. Colliders of one and the same body don't report each other.

#include "engine/physics/BodyProxy.h"
#include "engine/physics/ColliderTrees.h"

#include <span>
#include <vector>

namespace engine {

class TriggerReports {
public:
    void Collect(const ColliderTrees& trees, const std::vector<Body*>& bodies);
    // Callbacks may destroy anything.
    void Deliver();

private:
    struct Pair { // the elder collider first
        Ref<Collider> a;
        Ref<Collider> b;
        Ref<Body> bodyA;
        Ref<Body> bodyB;

        std::pair<ObjectId, ObjectId> GetIds() const { return {a.GetId(), b.GetId()}; }
    };

    void Collect(const ColliderTrees& trees, const BodyProxy& body);
    void Add(const ColliderProxy& a, const ColliderProxy& b);

    std::vector<Pair> _inside; // by ids
    std::vector<Pair> _found;
};

} // namespace engine
