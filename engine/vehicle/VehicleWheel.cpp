#include "engine/vehicle/VehicleWheel.h"

#include "engine/physics/Physics.h"

#include <cmath>

namespace engine {

COMPONENT_CODE(VehicleWheel)

void VehicleWheel::FindGround(const Ref<Body>& vehicle) {
    const Vector3 down = GetObject().GetUp() * -1.0f;
    const float reach = travel + radius;
    const QueryFilter filter{.layers = groundLayers, .ignored = vehicle};
    Hit hit;
    _contact.isGrounded = Physics::Raycast({GetObject().GetPosition(), down}, reach, hit, filter);
    _ground = hit.collider;
    _contact.point = hit.point;
    _contact.normal = hit.normal;
    _contact.compression = _contact.isGrounded ? reach - hit.distance : 0.0f;
    _contact.radius = radius;
    _contact.stiffness = stiffness * vehicle->mass;
    _contact.damping = damping * vehicle->mass;
    _contact.friction = friction * (1.0f - 0.5f * damage);
    _contact.driveTorque = motorTorque;
    _contact.brakeTorque = brakeTorque;
}

void VehicleWheel::AfterStep(float seconds) {
    _lastAngularVelocity = _angularVelocity;
    const float rolling = _contact.forwardVelocity / radius;
    const bool isLocked = _contact.isSliding && brakeTorque > std::abs(motorTorque);
    if (_contact.isGrounded) {
        _angularVelocity = isLocked ? _angularVelocity * 0.8f : rolling;
    } else {                             // in the air it follows the engine, and the brake stops it
        constexpr float inertia = 12.0f; // kg m², of a bus wheel
        _angularVelocity += motorTorque / inertia * seconds;
        const float braked = (brakeTorque + 20.0f) / inertia * seconds;
        _angularVelocity = MoveTowards(_angularVelocity, 0.0f, braked);
    }
}

void VehicleWheel::PlaceModel(float seconds) {
    if (!model) {
        return;
    }
    _turn = Repeat(_turn + _angularVelocity * radiansToDegrees * seconds, 360.0f);
    const float drop = _contact.isGrounded ? Clamp(travel - _contact.compression, 0.0f, travel) : travel;
    _shownDrop = MoveTowards(_shownDrop, drop, seconds); // 1 m/s: the ray knows no rounded kerb
    model->SetLocalPose({0.0f, -_shownDrop, 0.0f},
                        Quaternion::Euler(0, _contact.steerAngle, 0) * Quaternion::Euler(_turn, 0, 0));
}

void VehicleWheel::Wake() {
    _contact.normalImpulse = 0.0f;
    _contact.forwardImpulse = 0.0f;
    _contact.sideImpulse = 0.0f;
}

} // namespace engine
