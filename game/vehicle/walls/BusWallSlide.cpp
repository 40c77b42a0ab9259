/*
 * Keeps a bus that grazes a wall moving along it by setting its velocity directly. Each physics
 * step notes the speed over the ground; each contact then goes through TrySlide, which leaves it
 * to physics, lets the bus coast or drives it along the wall. _slideSpeed lasts from step to step,
 * so that a slide gathers speed gradually, and falls back to 0 when the wall is gone.
 */
#include "game/vehicle/walls/BusWallSlide.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(BusWallSlide)

static Vector3 WithoutPartAlong(Vector3 vector, Vector3 normal) { return vector - normal * Dot(vector, normal); }

void BusWallSlide::WhenCreated() {
    _body = GetComponent<Body>();
    _vehicle = GetComponent<VehicleController>();
}

void BusWallSlide::EachPhysicsStep() {
    constexpr double slideEnds = 0.1; // seconds without a wall
    _preContactSpeed = Flat(_body->GetVelocity()).Length();
    _hasRamped = false;
    // A gap of up to 0.1 s keeps the speed, so that a body which briefly loses touch needn't begin
    // its slide anew.
    if (Time::GetPhysicsNow() - _lastSlideTime > slideEnds) {
        _slideSpeed = 0.0f;
    }
}

static Vector3 GetNormal(const Contact& contact) {
    Vector3 sum;
    for (const ContactPoint& point : contact.points) {
        sum += point.normal;
    }
    return sum.Normalized();
}

void BusWallSlide::TrySlide(const Contact& contact) {
    // The shift brings the bit of the wall's layer to the lowest place: a mask of 8 lets only
    // layer 3 pass.
    if (_body->IsKinematic() || !_vehicle || !contact.otherCollider ||
        !(barrierLayers >> contact.otherCollider->GetObject().GetLayer() & 1u)) {
        return;
    }
    const Vector3 normal = GetNormal(contact);
    if (normal == Vector3{} || std::abs(normal.y) > maxNormalY) {
        return;
    }
    const Vector3 velocity = _body->GetVelocity();
    const float speed = velocity.Length();
    constexpr float still = 0.01f; // m/s
    // 10 m/s of which 5 go into the wall give 0.5, still a graze. Below minSpeed the share isn't
    // asked, so that a bus standing at a wall can set off.
    const float into = speed > still ? std::abs(Dot(velocity, normal)) / speed : 0.0f;
    if (speed >= minSpeed && into > maintainMaxInto) {
        return;
    }
    if (_vehicle->transmission.GetGear() < 0) {
        return Coast(normal);
    }
    const Vector3 forward = GetObject().GetForward();
    const float away = Dot(forward, normal);
    const Vector3 along = Flat(WithoutPartAlong(forward, normal));
    constexpr float slowest = 0.1f; // m/s
    // -away is the sine of the angle between nose and wall. At 35 degrees away is about -0.57, the
    // curve gives 0.7, and the bus may do 0.7 * 9.7 = 6.8 m/s.
    const float angle = std::asin(Clamp01(-away)) * radiansToDegrees;
    const float fastest = maxDriveSpeed * Clamp01(angleToSlideSpeed.Evaluate(angle));
    if (away > exitReleaseDot || fastest < slowest || along.Length() < still) {
        _slideSpeed = 0.0f;
        return;
    }
    _lastSlideTime = Time::GetPhysicsNow();
    if (!driveAlongWall || _vehicle->input.GetThrottle() < driveThrottle) {
        Coast(normal);
    } else {
        DriveAlong(normal, along.Normalized(), fastest);
    }
}

// Nothing presses it into the wall, and all else stays as it is.
void BusWallSlide::Coast(Vector3 normal) {
    const Vector3 velocity = _body->GetVelocity();
    if (velocity.Length() >= minSpeed) {
        // Only a negative part, into the wall, is taken out; speed away from it stays.
        _body->SetVelocity(velocity - normal * std::min(Dot(velocity, normal), 0.0f));
    }
}

void BusWallSlide::DriveAlong(Vector3 normal, Vector3 along, float fastest) {
    constexpr float begun = 0.001f; // m/s
    // The first contact of a step alone changes the speed: two walls at once would otherwise
    // accelerate it twice.
    if (!std::exchange(_hasRamped, true)) {
        // A slide at 8 m/s that comes in at 5 has lost more than 2.5, so it goes on from 5.
        if (_slideSpeed <= begun || _preContactSpeed < _slideSpeed - impactSlowdown) {
            _slideSpeed = _preContactSpeed;
        }
        _slideSpeed = MoveTowards(_slideSpeed, fastest, driveAccel * Time::physicsStep);
    }
    const Vector3 velocity = _body->GetVelocity();
    const float leaving = std::max(Dot(velocity, normal), 0.0f);
    // Height speed is left to gravity and springs, and what already leads away from the wall is
    // kept.
    _body->SetVelocity(
        {along.x * _slideSpeed + leaving * normal.x, velocity.y, along.z * _slideSpeed + leaving * normal.z});
}

} // namespace vehicle
