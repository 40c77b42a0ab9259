#pragma once
// ContactReports: who touches whom, found after each step and told to the components.
//
// Two colliders begin to touch at less than 5 mm or with an impulse, and end beyond 2 cm, so that things at rest don't
// flicker. Each box of a static tile counts as a thing of its own.

#include "engine/physics/Body.h"
#include "engine/physics/BulletWorld.h"

#include <compare>
#include <span>
#include <vector>

namespace engine {

class ContactReports {
public:
    void Collect(const BulletWorld& bullet);
    // Callbacks may destroy anything, and change what the next step starts from.
    void Deliver();

private:
    struct Pair {
        ObjectId colliderA;
        ObjectId colliderB;
        int partA;
        int partB;

        auto operator<=>(const Pair&) const = default;
    };

    struct Touch { // the elder collider is a, whatever order Bullet has them in
        Pair pair;
        Ref<Collider> colliderA;
        Ref<Collider> colliderB;
        Ref<Body> bodyA;
        Ref<Body> bodyB;
        const btPersistentManifold* points; // of this step
        float side;                         // 1 when a is the first of their solids, -1 when it is the second
    };

    using Callback = void (*Callbacks::*)(Component&, const Contact&);

    struct Report {
        Contact contact;
        Ref<Body> body; // of the receiver
        const char* name;
        Callback callback;
    };

    static std::vector<Touch> FindNear(const BulletWorld& bullet);
    static bool DoesTouch(std::span<const Touch> manifolds);
    void Add(std::span<const Touch> manifolds, const char* name, Callback callback);

    std::vector<Touch> _touching; // by pair
    std::vector<Report> _reports;
};

} // namespace engine
