#pragma once
// Body: makes a scene object and the colliders below it move by forces.
//
// Each step of 0.02 s:  v = (v + (gravity + force / mass) * dt) * max(0, 1 - damping * dt). That law is a promise: what
// steers AI vehicles counts on it. The object's pose is that of the last step; what is drawn glides between the last
// two.

#include "engine/maths/Quaternion.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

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
    Vector3 impulse;          // in all, on the receiver
    Vector3 relativeVelocity; // of the other against the receiver, before they hit
};

class Body : public Component {
    COMPONENT(Body, Component)
    friend class PhysicsWorld;

public:
    static constexpr bool isOnePerObject = true;

    float mass = 1.0f;          // kg
    float linearDamping = 0.0f; // a second
    float angularDamping = 0.05f;
    bool usesGravity = true;
    Interpolation interpolation = Interpolation::Interpolate;
    // Small fast things that must not pass through walls.
    bool isFast = false;

    // A kinematic body goes only where it is put, and pushes others.
    bool IsKinematic() const { return _isKinematic; }
    void SetKinematic(bool isKinematic);

    Vector3 GetVelocity() const;        // m/s, of the centre of mass
    Vector3 GetAngularVelocity() const; // radians a second
    void SetVelocity(Vector3 velocity);
    void SetAngularVelocity(Vector3 velocity);
    Vector3 GetPointVelocity(Vector3 worldPoint) const;

    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddTorque(Vector3 torque, ForceMode mode = ForceMode::Force);
    void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode::Force);

    // In the object's space. Worked out from the colliders until it is set.
    Vector3 GetCenterOfMass() const;
    void SetCenterOfMass(Vector3 center);
    void ResetCenterOfMass();
    Vector3 GetWorldCenterOfMass() const;
    Vector3 GetInertia() const; // about the object's axes
    void SetInertia(Vector3 inertia);
    void ResetInertia();

    // Puts the body somewhere else at once, without a trace of movement between.
    void Teleport(Vector3 position, Quaternion rotation);

    // Between the last two steps, for drawing and cameras.
    Vector3 GetSmoothPosition() const;
    Quaternion GetSmoothRotation() const;

    // Freezes single axes of the world.
    struct Constraints {
        bool freezeX = false, freezeY = false, freezeZ = false;
        bool freezePitch = false, freezeYaw = false, freezeRoll = false;
    };

    void SetConstraints(Constraints constraints);

    FIELDS(mass, linearDamping, angularDamping, usesGravity, interpolation, isFast, _isKinematic)

private:
    void WhenEnabled();
    void WhenDisabled();

    bool _isKinematic = false;
    int _proxy = -1; // its place in the physics world
};

} // namespace engine
