#include "engine/vehicle/VehicleWheel.h"

#include "engine/physics/Physics.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(VehicleWheel)

// No tyre stands on an upright face: it rolls over the edge. A kerb's would push the rear wheel aside, and so turn a
// bus towards it that steers away.
static Vector3 FindSupport(Vector3 normal, Vector3 up) {
    constexpr float steepest = 0.5f; // cosine of its slope against the vehicle
    return Dot(normal, up) < steepest ? up : normal;
}

void VehicleWheel::FindGround(const Ref<Body>& vehicle, std::span<const GroundSurface> grounds) {
    const Vector3 up = GetObject().GetUp();
    const float reach = travel + radius;
    const QueryFilter filter{.layers = groundLayers, .ignored = vehicle};
    Hit hit;
    _contact.isGrounded = Physics::Raycast({GetObject().GetPosition(), -up}, reach, hit, filter);
    _ground = hit.collider;
    _contact.point = hit.point;
    _contact.normal = FindSupport(hit.normal, up);
    _contact.compression = _contact.isGrounded ? reach - hit.distance : 0.0f;
    _contact.radius = radius;
    _contact.stiffness = stiffness * vehicle->mass;
    _contact.damping = damping * vehicle->mass;
    _contact.friction = friction * (1.0f - 0.5f * damage);
    _contact.driveTorque = motorTorque;
    _contact.brakeTorque = brakeTorque;
    _contact.dragTorque = 0.0f;
    const LayerMask layer = _ground ? MaskOf({_ground->GetObject().GetLayer()}) : 0;
    const auto surface = std::ranges::find_if(grounds, [&](const auto& each) { return (each.layers & layer) != 0; });
    if (surface != grounds.end()) {
        Feel(*surface);
    }
}

// Its bumps always lie in the same places.
void VehicleWheel::Feel(const GroundSurface& ground) {
    const Vector3 place = _contact.point;
    const float bump = std::sin(place.x * 1.3f + place.z * 0.55f) + std::sin(place.z * 0.9f - place.x * 1.7f);
    _contact.compression = std::max(0.0f, _contact.compression + ground.roughness * bump / 2);
    _contact.friction *= ground.grip;
    // Soft ground hardly holds a wheel that crawls, so whoever got in gets out again.
    constexpr float crawling = 0.25f, full = 4.0f; // share of the drag, and m/s from which it is all there
    const float share = Lerp(crawling, 1.0f, std::abs(_contact.forwardVelocity) / full);
    _contact.dragTorque = share * ground.drag * _contact.load * radius; // the load of the last step
}

void VehicleWheel::AfterStep(float seconds) {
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
