#pragma once
// Body: makes a scene object and the colliders below it move by forces.
//
// Each step of 0.02 s:  v = (v + (gravity + force / mass) * dt) * max(0, 1 - damping * dt). That law is a promise: what
// steers AI vehicles counts on it. The object's pose is that of the last step; what is drawn glides between the last
// two.
//
// Write the object's pose to put a body somewhere. Inside a physics step that counts as a movement: it is drawn
// smoothly, and a kinematic body pushes what is in its way. Anywhere else the body is simply there.

#include "engine/maths/Quaternion.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

struct BodyProxy;

GAME_ENUM(ForceMode, int, Force, Acceleration, Impulse, VelocityChange)
GAME_ENUM(Interpolation, int, None, Interpolate)

struct ContactPoint {
    Vector3 point;
    Vector3 normal; // out of the other collider, towards this body
    float impulse = 0.0f;
};

// Two colliders that touch, seen from one of them. One record a pair and step.
struct Contact {
    Ref<Collider> collider; // of the receiver
    Ref<Collider> otherCollider;
    Ref<Body> otherBody;          // none for the fixed world
    Ref<SceneObject> otherObject; // that of the body, else of the collider
    std::vector<ContactPoint> points;
    Vector3 impulse;          // in all, on the receiver, N s
    Vector3 relativeVelocity; // of the other against the receiver, before they hit
};

class Body : public Component {
    COMPONENT(Body, Component)
    friend struct BodyProxy;
    friend class PhysicsWorld;

public:
    static constexpr bool isOnePerObject = true;

    float mass = 1.0f;          // kg; what is given none weighs a gram
    float linearDamping = 0.0f; // a second
    float angularDamping = 0.05f;
    bool usesGravity = true;
    Interpolation interpolation = Interpolation::Interpolate;
    // Small fast things that must not pass through walls.
    bool isFast = false;

    float maxAngularSpeed = 50.0f;       // radians a second
    float maxDepenetrationSpeed = 10.0f; // m/s at which it leaves what it is stuck in
    // Kept with the rest of a tuning: all bodies share the rounds of one solver.
    int solverIterations = 6;
    int solverVelocityIterations = 1;

    // Freezes single axes of the world.
    struct Constraints {
        bool freezeX = false;
        bool freezeY = false;
        bool freezeZ = false;
        bool freezePitch = false;
        bool freezeYaw = false;
        bool freezeRoll = false;

        RECORD(Constraints, freezeX, freezeY, freezeZ, freezePitch, freezeYaw, freezeRoll)
    };

    Constraints constraints;

    Body();
    ~Body() override;

    // A kinematic body goes only where it is put, and pushes others. Switching either way leaves it at rest.
    bool IsKinematic() const { return _isKinematic; }
    void SetKinematic(bool isKinematic);

    Vector3 GetVelocity() const { return _velocity; }               // m/s, of the centre of mass
    Vector3 GetAngularVelocity() const { return _angularVelocity; } // radians a second
    Vector3 GetPointVelocity(Vector3 worldPoint) const {
        return _velocity + Cross(_angularVelocity, worldPoint - GetWorldCenterOfMass());
    }
    // Without effect on kinematic bodies.
    void SetVelocity(Vector3 velocity);
    void SetAngularVelocity(Vector3 velocity);

    // Forces and accelerations work during the next step, impulses and velocity changes at once.
    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddTorque(Vector3 torque, ForceMode mode = ForceMode::Force);
    void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode::Force);

    // In the object's space, metres. Worked out from the solid colliders until it is set.
    Vector3 GetCenterOfMass() const;
    void SetCenterOfMass(Vector3 center);
    void ResetCenterOfMass();
    Vector3 GetWorldCenterOfMass() const;
    Vector3 GetInertia() const; // kg m², about the object's axes
    void SetInertia(Vector3 inertia);

    // Puts the body somewhere else at once, without a trace of movement between, wherever it is called.
    void Teleport(Vector3 position, Quaternion rotation);

    // Between the last two steps, where it is drawn. Cameras and pictures needn't ask: while they are made the object
    // itself stands there.
    Vector3 GetSmoothPosition() const;
    Quaternion GetSmoothRotation() const;

    FIELDS(mass, linearDamping, angularDamping, usesGravity, interpolation, isFast, maxAngularSpeed,
           maxDepenetrationSpeed, solverIterations, solverVelocityIterations, constraints, _isKinematic,
           _hasOwnCenterOfMass, _centerOfMass, _hasOwnInertia, _inertia)

    // --- For what solves forces of its own, as vehicles do with their wheels ---
    //
    // Between Physics::OnBeforeSolve and the solver the velocities already contain gravity and all forces of the step.
    // Whatever is applied then is an impulse on them.

    // How much an angular impulse (N m s) changes the angular velocity.
    Vector3 GetTurnBy(Vector3 angularImpulse) const {
        return _frame.VectorToWorld(_inverseInertia * _frame.VectorToLocal(angularImpulse));
    }

    void ApplyImpulse(Vector3 impulse, Vector3 worldPoint) {
        _velocity += impulse * _inverseMass;
        _angularVelocity += GetTurnBy(Cross(worldPoint - _frame.origin, impulse));
    }

    // The centre of mass and the axes, as of the last step or of the last pose that was written.
    const Frame& GetFrame() const { return _frame; }

private:
    void WhenEnabled();
    void WhenDisabled();

    void Stop();
    void ForgetForces() { _force = _torque = _acceleration = _angularAcceleration = Vector3::Zero(); }
    void RefreshMass() const;
    void NoticeMassChanged() { _measuredMass = -1.0f; }

    Vector3 _velocity;
    Vector3 _angularVelocity;
    // Collected for the next step.
    Vector3 _force;
    Vector3 _torque;
    Vector3 _acceleration;
    Vector3 _angularAcceleration;

    Frame _frame;
    mutable float _inverseMass = 1.0f;
    mutable Vector3 _inverseInertia = Vector3::One();
    mutable Vector3 _centerOfMass;
    mutable Vector3 _inertia = Vector3::One();
    mutable float _measuredMass = -1.0f; // for which these hold
    bool _hasOwnCenterOfMass = false;
    bool _hasOwnInertia = false;
    bool _isKinematic = false;

    std::unique_ptr<BodyProxy> _proxy; // while it is on
};

} // namespace engine
