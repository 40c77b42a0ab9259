#pragma once
// WheelSolver: holds a vehicle up, drives, brakes and steers it through its wheels' contacts with the ground.
//
// All forces are solved together as impulses on a velocity that already contains gravity, so that a braked bus stands
// on a slope to the millimetre and stiff springs don't explode.

#include "engine/maths/Vector.h"

#include <array>
#include <span>

namespace engine {

// The vehicle's body during one step.
struct Chassis {
    Vector3 centerOfMass; // in the world
    Vector3 right;
    Vector3 up;
    Vector3 forward;
    Vector3 velocity;
    Vector3 angularVelocity; // radians a second
    float inverseMass = 0.0f;
    std::array<Vector3, 3> inverseInertia; // columns, in the world

    Vector3 ApplyInverseInertia(Vector3 torque) const {
        return inverseInertia[0] * torque.x + inverseInertia[1] * torque.y + inverseInertia[2] * torque.z;
    }
};

struct WheelContact {
    // Set before each step.
    bool isGrounded = false;
    Vector3 point;
    Vector3 normal;
    float compression = 0.0f; // metres that the spring is pressed in
    float radius = 0.5f;      // metres
    float stiffness = 0.0f;   // N/m
    float damping = 0.0f;     // N s/m
    float steerAngle = 0.0f;  // degrees, to the right
    float driveTorque = 0.0f; // N m
    float brakeTorque = 0.0f; // N m that it can hold
    float dragTorque = 0.0f;  // N m by which soft ground holds it
    float friction = 0.9f;    // of tyre and ground together

    // The results.
    float load = 0.0f;            // N on the ground
    float forwardVelocity = 0.0f; // m/s of the ground under the wheel
    float sideVelocity = 0.0f;
    bool isSliding = false;

    // Impulses of the last step, which the next one starts with.
    float normalImpulse = 0.0f;
    float forwardImpulse = 0.0f;
    float sideImpulse = 0.0f;
};

class WheelSolver {
public:
    // How high above the ground the side forces act, as a share of the centre of mass' height: a bus leans, but doesn't
    // fall over.
    float sideForceHeight = 0.35f;
    // Side grip for each unit of slip and load: smaller slips more before it holds.
    float corneringStiffness = 9.0f;

    void Solve(Chassis& chassis, std::span<WheelContact> wheels, float seconds) const;
};

} // namespace engine
