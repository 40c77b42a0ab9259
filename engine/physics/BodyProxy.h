#pragma once
// BodyProxy: a body in the physics world while it is switched on. It hands the body to Bullet's solver and takes it
// back, and keeps what is needed to draw it between two steps and to save it when it flies out of the world.

#include "engine/physics/Body.h"
#include "engine/physics/Solid.h"

#include <BulletDynamics/Dynamics/btRigidBody.h>

#include <optional>
#include <string_view>

namespace engine {

class BulletWorld;

// When game code has put a body somewhere.
enum class Phase {
    BetweenSteps, // it jumps there
    BeforeSolve,  // it moves there with the step that is being made
    AfterSolve    // it ends the step there
};

struct BodyProxy {
    struct Pose { // of the scene object
        Vector3 position;
        Quaternion rotation;
    };

    BodyProxy(Body& owner, BulletWorld& bullet);
    ~BodyProxy();

    // Null for none, and while the body is off.
    static BodyProxy* Of(const Ref<Body>& body) { return body ? body->_proxy.get() : nullptr; }

    void Add(ColliderProxy& collider);
    void Remove(ColliderProxy& collider);

    // Goes where game code has put the object, if it has.
    void FollowPose(Phase phase);
    // From now on nobody has moved the object.
    void TakeNoticeOfPose();
    bool HasMoved() const { return _poseVersion != body->GetObject().GetPoseVersion(); } // since then
    // Somebody has, whatever it looks like.
    void ForgetPose() { --_poseVersion; }
    void Jump(); // without a trace of where it was

    // Tells Bullet what changed about colliders, mass and kind.
    void Refresh();
    void ForgetContacts();

    void Accelerate(Vector3 gravity, float seconds);
    void HandToSolver();
    void TakeFromSolver();

    btRigidBody& GetRigid() const { return static_cast<btRigidBody&>(*solid.object); }

    Pose GetBetween(float share) const {
        return {Lerp(previous.position, current.position, share), Lerp(previous.rotation, current.rotation, share)};
    }

    Body* body;
    std::vector<ColliderProxy*> colliders; // by id, triggers too
    Solid solid;
    bool isFormStale = true;
    int depth = 0;  // in the tree of scene objects
    Vector3 center; // of mass, in the object's space, as Bullet knows it

    // What is drawn glides from one to the other.
    Pose previous;
    Pose current;

private:
    void Place(const Pose& pose);
    void PutBack(std::string_view reason);
    void BuildForm();
    void ApplyMass();
    void ApplyConstraints();

    BulletWorld& _bullet;
    bool _isInWorld = false;
    std::uint32_t _poseVersion = 0; // of the object's pose that is known here
    std::optional<Pose> _placed;    // where game code has put it, until the solver moves it
    Pose _lastGood;                 // where it was neither falling nor flying

    // What Bullet was given.
    float _mass = 0.0f;
    Vector3 _inertia;
    bool _isKinematic = false;
};

} // namespace engine
