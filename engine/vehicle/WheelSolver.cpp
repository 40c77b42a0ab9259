/*
 * Finds the impulses with which the grounded wheels hold, drive and steer the chassis in one step.
 * Prepare fixes the targets of each wheel from the chassis as it comes in. SolveSpring and
 * SolveTyre then correct the shared velocity wheel by wheel, in several rounds, since a push at
 * one wheel can change the speed at the others. The impulses stay in the contacts, so the next
 * step starts well only if it gets the same contacts again.
 */
#include "engine/vehicle/WheelSolver.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {

namespace {

constexpr int rounds = 6;
constexpr float rollingResistance = 0.008f; // share of the load
constexpr float smallestLoad = 1000.0f;     // N, for wheels that have just touched down

// One direction in which a wheel pushes the chassis.
struct Axis {
    Vector3 direction;
    Vector3 lever; // cross(arm, direction)
    Vector3 turn;  // angular velocity for each unit of impulse
    // Speed gained along direction for each unit of impulse, turning included. A push through the
    // centre of mass has no lever, which leaves 1/mass.
    float inverseMass = 0.0f;

    Axis() = default;
    Axis(const Chassis& chassis, Vector3 arm, Vector3 towards) : direction(towards), lever(Cross(arm, towards)) {
        turn = chassis.ApplyInverseInertia(lever);
        inverseMass = chassis.inverseMass + Dot(lever, turn);
    }

    float GetVelocity(const Chassis& chassis) const {
        return Dot(chassis.velocity, direction) + Dot(chassis.angularVelocity, lever);
    }

    void Push(Chassis& chassis, float impulse) const {
        chassis.velocity += direction * (impulse * chassis.inverseMass);
        chassis.angularVelocity += turn * impulse;
    }
};

struct Wheel {
    WheelContact* contact;
    Axis up;
    Axis forward;
    Axis side;
    // Softness is the speed yielded for each unit of impulse: 0 holds rigidly, more lets the wheel
    // give way.
    float springSoftness;
    float springVelocity;
    float sideSoftness;
    float driveImpulse;
    float brakeReach;
};

Wheel Prepare(const WheelSolver& solver, const Chassis& chassis, WheelContact& contact, float seconds) {
    Wheel wheel{};
    wheel.contact = &contact;
    const Vector3 arm = contact.point - chassis.centerOfMass;
    const float angle = contact.steerAngle * degreesToRadians;
    const Vector3 heading = chassis.forward * std::cos(angle) + chassis.right * std::sin(angle);
    const Vector3 side = Cross(contact.normal, heading).Normalized();
    const float height = -Dot(arm, chassis.up);
    // With the centre of mass 1.2 m above the contact and a share of 0.35, side forces act 0.42 m
    // up, so their lever shrinks to 0.78 m.
    const Vector3 sideArm = arm + chassis.up * (height * solver.sideForceHeight);
    wheel.up = Axis(chassis, arm, contact.normal);
    wheel.forward = Axis(chassis, arm, Cross(side, contact.normal));
    wheel.side = Axis(chassis, sideArm, side);

    // The spring pushes with the force that it will have at the end of the step: it can't overshoot.
    const float give = seconds * (contact.stiffness * seconds + contact.damping);
    // With 100000 N/m, 5000 N s/m, 0.1 m and 0.02 s, give is 140 and springVelocity 1.43 m/s: at
    // rest that makes 200 N s, or 10000 N during the step.
    wheel.springSoftness = 1.0f / std::max(give, 1e-6f);
    wheel.springVelocity =
        contact.stiffness * contact.compression / std::max(contact.stiffness * seconds + contact.damping, 1e-6f);

    // This is still the impulse of the last step. The lower limit also keeps sideSoftness from
    // dividing by zero after a touchdown.
    const float load = std::max(contact.normalImpulse / seconds, smallestLoad);
    const float speed = std::abs(wheel.forward.GetVelocity(chassis));
    // Side force becomes corneringStiffness * load * slip: 9 * 10000 N * 0.05 is 4500 N. At
    // standstill the softness is 0 and the wheel holds fully.
    wheel.sideSoftness = speed / (solver.corneringStiffness * load * seconds);

    // More torque than the tyre can hold would only spin the wheel.
    const float grip = 0.95f * contact.friction * load * contact.radius;
    wheel.driveImpulse = Clamp(contact.driveTorque, -grip, grip) * seconds / contact.radius;
    const float resisting = contact.brakeTorque + contact.dragTorque + rollingResistance * load * contact.radius;
    wheel.brakeReach = resisting * seconds / contact.radius;
    return wheel;
}

void SolveSpring(Chassis& chassis, const Wheel& wheel) {
    WheelContact& contact = *wheel.contact;
    const float missing =
        wheel.springVelocity - wheel.up.GetVelocity(chassis) - wheel.springSoftness * contact.normalImpulse;
    const float wanted = contact.normalImpulse + missing / (wheel.up.inverseMass + wheel.springSoftness);
    // The limit is on the total of the step, not on the change, so a later round can take back
    // what an earlier one pushed too much.
    const float impulse = std::max(0.0f, wanted); // the ground doesn't pull
    wheel.up.Push(chassis, impulse - contact.normalImpulse);
    contact.normalImpulse = impulse;
}

void SolveTyre(Chassis& chassis, const Wheel& wheel) {
    WheelContact& contact = *wheel.contact;
    // As near to standstill as the brakes bring it from what the engine does.
    const float toStandstill = contact.forwardImpulse - wheel.forward.GetVelocity(chassis) / wheel.forward.inverseMass;
    // With 10 N s of drive and 4 of brake the range is 6 to 14: if standstill needs 3, the wheel
    // gets 6 and moves off. With 15 of brake the range is -5 to 25, and it stands.
    float forward = Clamp(toStandstill, wheel.driveImpulse - wheel.brakeReach, wheel.driveImpulse + wheel.brakeReach);
    const float slip = wheel.side.GetVelocity(chassis) + wheel.sideSoftness * contact.sideImpulse;
    float side = contact.sideImpulse - slip / (wheel.side.inverseMass + wheel.sideSoftness);

    // Needs the normal impulse that SolveSpring has just set. If 180 can be held, 180 forward and
    // 240 sideways make 300 together, and both shrink by 0.6 to 108 and 144.
    const float most = contact.friction * contact.normalImpulse;
    const float both = std::sqrt(forward * forward + side * side);
    contact.isSliding = both > most;
    if (contact.isSliding) {
        forward *= most / both;
        side *= most / both;
    }
    wheel.forward.Push(chassis, forward - contact.forwardImpulse);
    wheel.side.Push(chassis, side - contact.sideImpulse);
    contact.forwardImpulse = forward;
    contact.sideImpulse = side;
}

} // namespace

void WheelSolver::Solve(Chassis& chassis, std::span<WheelContact> contacts, float seconds) const {
    static thread_local std::vector<Wheel> wheels;
    wheels.clear();
    for (WheelContact& contact : contacts) {
        if (contact.isGrounded) {
            wheels.push_back(Prepare(*this, chassis, contact, seconds));
        } else {
            contact.normalImpulse = contact.forwardImpulse = contact.sideImpulse = contact.load = 0.0f;
            contact.isSliding = false;
        }
    }
    for (const Wheel& wheel : wheels) { // what held last time is nearly right
        // The solvers push only differences from these totals, so the chassis must have received
        // them first. Prepare has finished for all wheels by now and measured an untouched
        // chassis.
        wheel.up.Push(chassis, wheel.contact->normalImpulse);
        wheel.forward.Push(chassis, wheel.contact->forwardImpulse);
        wheel.side.Push(chassis, wheel.contact->sideImpulse);
    }
    for (int round = 0; round < rounds; ++round) {
        for (const Wheel& wheel : wheels) {
            SolveSpring(chassis, wheel);
            SolveTyre(chassis, wheel);
        }
    }
    for (const Wheel& wheel : wheels) {
        wheel.contact->load = wheel.contact->normalImpulse / seconds;
        wheel.contact->forwardVelocity = wheel.forward.GetVelocity(chassis);
        wheel.contact->sideVelocity = wheel.side.GetVelocity(chassis);
    }
}

} // namespace engine
