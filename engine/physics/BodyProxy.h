#pragma once
// BodyProxy: what the physics world keeps of a body while it is switched on.

#include "engine/physics/Body.h"
#include "engine/physics/Solid.h"

#include <BulletDynamics/Dynamics/btRigidBody.h>

namespace engine {

struct BodyProxy {
    struct Pose { // of the scene object
        Vector3 position;
        Quaternion rotation;
    };

    explicit BodyProxy(Body& owner);

    btRigidBody& GetRigid() const { return static_cast<btRigidBody&>(*solid.object); }

    // Makes the form anew from the solid colliders around the centre of mass.
    void BuildForm();
    void ApplyMass(float newMass, Vector3 newInertia, bool isNowKinematic);
    void ApplyConstraints(const Body::Constraints& constraints);

    Body* body;
    std::vector<ColliderProxy*> colliders; // triggers too
    Solid solid;
    bool isFormStale = true;

    // What Bullet was given.
    Vector3 center; // of mass, in the object's space
    float mass = 0.0f;
    Vector3 inertia;
    bool isKinematic = false;

    bool isInWorld = false;
    int depth = 0;                 // in the tree of scene objects: a body is moved before those below it
    std::uint32_t poseVersion = 0; // of the object's pose that is known here

    // What is drawn glides from one to the other.
    Pose previous;
    Pose current;

    Pose GetBetween(float share) const {
        return {Lerp(previous.position, current.position, share), Lerp(previous.rotation, current.rotation, share)};
    }

    Pose lastGood; // where it was neither falling nor flying
};

} // namespace engine
