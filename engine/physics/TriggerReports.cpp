#include "engine/physics/TriggerReports.h"

#include "engine/physics/Receivers.h"
#include "engine/physics/ShapeQueries.h"

#include <algorithm>

namespace engine {

void TriggerReports::Add(const ColliderProxy& a, const ColliderProxy& b) {
    const bool isAElder = a.ref.GetId() < b.ref.GetId();
    const ColliderProxy& first = isAElder ? a : b;
    const ColliderProxy& second = isAElder ? b : a;
    _found.push_back({first.ref, second.ref, first.body, second.body});
}

void TriggerReports::Collect(const ColliderTrees& trees, const std::vector<Body*>& bodies) {
    _found.clear();
    for (Body* body : bodies) {
        Collect(trees, *BodyProxy::Of(body));
    }
}

void TriggerReports::Collect(const ColliderTrees& trees, const BodyProxy& body) {
    for (const ColliderProxy* collider : body.colliders) {
        const auto visit = [&](const ColliderProxy* other) {
            if (other->body.GetId() != collider->body.GetId() && DoOverlap(collider->shape, other->shape)) {
                Add(*collider, *other);
            }
            return true;
        };
        trees.GetTree(ColliderTrees::Triggers).VisitBox(collider->bounds, visit);
        if (collider->isTrigger) { // solid colliders of other bodies find it by themselves
            trees.GetTree(ColliderTrees::Fixed).VisitBox(collider->bounds, visit);
        }
    }
}

void TriggerReports::Deliver() {
    const auto getIds = [](const Pair& pair) { return pair.GetIds(); };
    std::ranges::sort(_found, {}, getIds);
    const auto repeated = std::ranges::unique(_found, {}, getIds); // two triggers find each other twice
    _found.erase(repeated.begin(), repeated.end());
    const std::vector<Pair> before = std::exchange(_inside, _found);
    const std::vector<Pair> now = _inside;

    using Callback = void (*Callbacks::*)(Component&, Collider&);
    const auto tell = [](const Pair& pair, const char* name, Callback callback) {
        const auto doBothExist = [&pair] { return pair.a && pair.b; };
        if (doBothExist()) {
            SendToReceivers(pair.a, pair.bodyA, name, callback, *pair.b, doBothExist);
        }
        if (doBothExist()) {
            SendToReceivers(pair.b, pair.bodyB, name, callback, *pair.a, doBothExist);
        }
    };
    for (const Pair& pair : before) {
        if (!std::ranges::binary_search(now, pair.GetIds(), {}, getIds)) {
            tell(pair, "WhenTriggerLeft", &Callbacks::WhenTriggerLeft);
        }
    }
    for (const Pair& pair : now) {
        if (std::ranges::binary_search(before, pair.GetIds(), {}, getIds)) {
            tell(pair, "WhileInTrigger", &Callbacks::WhileInTrigger);
        } else {
            tell(pair, "WhenTriggerEntered", &Callbacks::WhenTriggerEntered);
        }
    }
}

} // namespace engine
