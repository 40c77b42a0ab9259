/*
 * Keeps the motion and mass of a body between physics steps. Forces and accelerations are
 * collected in sums for the next step, while impulses and velocity changes alter the velocities at
 * once. Mass values are worked out lazily: setters only mark them as outdated, and RefreshMass
 * renews them before they are read. Poses go through the physics world while the body has a proxy,
 * otherwise straight to the object.
 */
#include "engine/physics/Body.h"

#include "engine/core/Time.h"
#include "engine/physics/BodyProxy.h"
#include "engine/physics/MassProperties.h"
#include "engine/physics/PhysicsWorld.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(Body)

Body::Body() = default;
// Stands here because the header only declares BodyProxy, and the unique_ptr needs the whole type
// to delete it.
Body::~Body() = default;

static constexpr float leastMass = 0.001f; // kg

void Body::WhenEnabled() { PhysicsWorld::Get().Add(*this); }

void Body::WhenDisabled() {
    PhysicsWorld::Get().Remove(*this);
    Stop();
}

void Body::Stop() {
    _velocity = _angularVelocity = Vector3::Zero();
    ForgetForces();
}

void Body::SetKinematic(bool isKinematic) {
    if (_isKinematic == isKinematic) {
        return;
    }
    _isKinematic = isKinematic;
    Stop();
    // The inverse mass and inertia depend on being kinematic, but `mass` itself hasn't changed, so
    // RefreshMass would otherwise keep the old ones.
    NoticeMassChanged();
    if (_proxy) {
        _proxy->ForgetContacts();
    }
}

// --- Forces ---

void Body::SetVelocity(Vector3 velocity) {
    if (!_isKinematic) {
        _velocity = velocity;
    }
}

void Body::SetAngularVelocity(Vector3 velocity) {
    if (!_isKinematic) {
        _angularVelocity = velocity;
    }
}

void Body::AddForce(Vector3 force, ForceMode mode) {
    if (_isKinematic) {
        return;
    }
    switch (mode) {
    case ForceMode::Force:
        _force += force;
        break;
    case ForceMode::Acceleration:
        _acceleration += force;
        break;
    case ForceMode::Impulse:
        // The floor prevents division by zero: with a mass of 0, an impulse of 1 N s adds 1000
        // m/s.
        _velocity += force / std::max(mass, leastMass);
        break;
    case ForceMode::VelocityChange:
        _velocity += force;
        break;
    }
}

void Body::AddTorque(Vector3 torque, ForceMode mode) {
    if (_isKinematic) {
        return;
    }
    switch (mode) {
    case ForceMode::Force:
        _torque += torque;
        break;
    case ForceMode::Acceleration:
        _angularAcceleration += torque;
        break;
    case ForceMode::Impulse:
        // GetTurnBy reads the stored inverse inertia without renewing it.
        RefreshMass();
        _angularVelocity += GetTurnBy(torque);
        break;
    case ForceMode::VelocityChange:
        _angularVelocity += torque;
        break;
    }
}

void Body::AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode) {
    // What is given for each kilogram turns the body as the force behind it does.
    const bool isPerMass = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange;
    const bool isAtOnce = mode == ForceMode::Impulse || mode == ForceMode::VelocityChange;
    // With 2 kg, an acceleration of 3 m/s² at a lever of 1 m gives 6 N m, as a force of 6 N would.
    // Passed on as a force or impulse, it is then divided by the inertia.
    const Vector3 torque = Cross(worldPoint - GetWorldCenterOfMass(), force) * (isPerMass ? mass : 1.0f);
    AddForce(force, mode);
    AddTorque(torque, isAtOnce ? ForceMode::Impulse : ForceMode::Force);
}

// --- Mass ---

void Body::RefreshMass() const {
    // `mass` is a public field, so comparing it is how a direct write gets noticed. Without a
    // proxy it measures on every call.
    if (_measuredMass == mass && _proxy && !_proxy->isFormStale) {
        return;
    }
    if (!_hasOwnCenterOfMass || !_hasOwnInertia) {
        const MassProperties measured = MeasureMass(*this, _hasOwnCenterOfMass ? &_centerOfMass : nullptr);
        _centerOfMass = measured.center;
        // The measured inertia is for one kilogram, hence the factor. One that was set stays as it
        // is when the mass changes.
        _inertia = _hasOwnInertia ? _inertia : measured.inertia * std::max(mass, leastMass);
    }
    constexpr float leastInertia = 1e-6f;
    _inertia = Max(_inertia, Vector3::One() * leastInertia);
    // Zero inverses make ApplyImpulse leave a kinematic body's velocities alone.
    _inverseMass = _isKinematic ? 0.0f : 1.0f / std::max(mass, leastMass);
    _inverseInertia = _isKinematic ? Vector3::Zero() : Vector3{1.0f / _inertia.x, 1.0f / _inertia.y, 1.0f / _inertia.z};
    _measuredMass = mass;
}

Vector3 Body::GetCenterOfMass() const {
    RefreshMass();
    return _centerOfMass;
}

Vector3 Body::GetWorldCenterOfMass() const {
    return GetObject().GetPosition() + GetObject().GetRotation() * GetCenterOfMass();
}

Vector3 Body::GetInertia() const {
    RefreshMass();
    return _inertia;
}

void Body::SetCenterOfMass(Vector3 center) {
    _hasOwnCenterOfMass = true;
    _centerOfMass = center;
    NoticeMassChanged();
}

void Body::ResetCenterOfMass() {
    // The old centre stays stored until the next RefreshMass measures a new one.
    _hasOwnCenterOfMass = false;
    NoticeMassChanged();
}

void Body::SetInertia(Vector3 inertia) {
    _hasOwnInertia = true;
    _inertia = inertia;
    NoticeMassChanged();
}

// --- Places ---

void Body::Teleport(Vector3 position, Quaternion rotation) {
    if (_proxy) {
        PhysicsWorld::Get().Teleport(*this, position, rotation);
    } else {
        GetObject().SetPose(position, rotation);
    }
}

Vector3 Body::GetSmoothPosition() const {
    // Without a proxy there are no step poses to blend.
    if (!_proxy || interpolation == Interpolation::None) {
        return GetObject().GetPosition();
    }
    PhysicsWorld::Get().FollowMoves();
    return _proxy->GetBetween(Time::GetPhysicsStepShare()).position;
}

Quaternion Body::GetSmoothRotation() const {
    if (!_proxy || interpolation == Interpolation::None) {
        return GetObject().GetRotation();
    }
    PhysicsWorld::Get().FollowMoves();
    return _proxy->GetBetween(Time::GetPhysicsStepShare()).rotation;
}

} // namespace engine
