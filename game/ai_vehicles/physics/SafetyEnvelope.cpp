/*
 * Turns the distance to one hazard into a speed cap, or into an emergency with a cap of 0.
 * FindHazard first places the point in the world, and SolveSafetyEnvelope then takes the gap and
 * the hazard's own approach off the distance. No state is kept, so each call judges afresh from
 * the current positions and speeds.
 */
#include "game/ai_vehicles/physics/SafetyEnvelope.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Vector3;

namespace {

constexpr float CreepMaxHazardSpeed = 0.5f; // m/s
constexpr float EnvelopeLatency = 0.1f;     // seconds

struct Hazard {
    Vector3 point, velocity;
};

Hazard FindHazard(const SafetyEnvelopeInput& envelope) {
    if (!envelope.HazardBody) {
        return {envelope.HazardPoint, {}};
    }
    const engine::SceneObject& object = envelope.HazardBody->GetObject();
    return {object.GetPosition() + object.GetRotation() * envelope.HazardLocalPoint,
            envelope.HazardBody->GetVelocity()};
}

} // namespace

SafetyEnvelopeResult SolveSafetyEnvelope(const SafetyEnvelopeInput& envelope, const engine::Body& body) {
    // The negated test also refuses a deceleration that isn't a number, and keeps the divisions by
    // it below from meeting zero.
    if (!envelope.HasHazard || !(envelope.BrakeDecel > 0)) {
        return {};
    }
    const Hazard hazard = FindHazard(envelope);
    const Vector3 way = hazard.point - body.GetObject().GetPosition();
    float distance = way.Length();
    const Vector3 velocity = body.GetVelocity();
    if (distance < 0.001f || !(Dot(velocity, way) > 0)) {
        return {}; // stands, or moves away
    }
    const Vector3 towards = way * (1 / distance);
    float gap = envelope.Gap, emergencyDistance = envelope.EmergencyDistance;
    if (envelope.CreepGap >= 0 && hazard.velocity.SquareLength() < CreepMaxHazardSpeed * CreepMaxHazardSpeed) {
        gap = envelope.CreepGap;
        emergencyDistance = envelope.CreepDistance;
        if (envelope.CreepSweepHalfWidth > 0) {
            if (std::fabs(Dot(way, body.GetObject().GetRight())) > envelope.CreepSweepHalfWidth) {
                return {};
            }
            distance = Dot(way, body.GetObject().GetForward());
        }
    }
    // What comes towards it comes nearer while it brakes. A speed that isn't a number counts as none.
    const float speed = velocity.Length(), braking = envelope.BrakeDecel;
    const float oncoming = std::fmax(0.0f, -Dot(hazard.velocity, towards));
    // At 10 m/s and 5 m/s² it brakes for 2 s, in which a hazard coming at 4 m/s takes 8 m away.
    const float room = std::fmax(0.0f, distance - gap - oncoming * speed / braking);
    const float closing = Dot(towards, velocity - hazard.velocity);
    // With 6 m/s² and 12 m/s this is 12 / 9.6 + 0.1 = 1.35 s. To something that stands, 15 m of
    // room last 1.25 s, so it is too late although the cap would still be 13.4 m/s.
    const float needed = std::fmax(envelope.EmergencyTTC, speed / (2 * braking * 0.8f) + EnvelopeLatency);
    const bool isTooLate = closing > 1 && room / closing < needed;
    if (isTooLate || (emergencyDistance > distance && speed > envelope.StationarySpeed)) {
        return {0, true};
    }
    return {std::sqrt(2 * braking * room), false};
}

} // namespace ai_vehicles
