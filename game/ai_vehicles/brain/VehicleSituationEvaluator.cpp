/*
 * Turns the nearest thing ahead into a judgement for the driver: its speed, whether it stands, the
 * time until one would hit it, and whether that is an emergency. Evaluate starts from a fresh
 * situation, so nothing is left over from the last look, and ReadLeadSpeed fills in the speeds by
 * what is known of the lead.
 */
#include "game/ai_vehicles/brain/VehicleSituationEvaluator.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::infinity;

namespace {

constexpr float slowestClosing = 1.0f;   // m/s; what closes in slower isn't timed
constexpr float usableBrakeShare = 0.8f; // of the full brake

// Returns the closing speed.
float ReadLeadSpeed(const PerceptionHit& lead, const VehicleSituationEvaluator::Inputs& inputs,
                    SituationState& situation) {
    if (const engine::Body* body = lead.Body.Get()) {
        const engine::Vector3 velocity = body->GetVelocity();
        // LeadSpeed counts only along the own direction and not below 0, so a lead that comes
        // towards us or crosses at a right angle gets 0; BlockerSpeed keeps its full speed.
        situation.LeadSpeed = std::max(0.0f, Dot(velocity, inputs.Forward));
        situation.BlockerSpeed = velocity.Length();
        return Dot(inputs.Velocity - velocity, inputs.Forward);
    }
    const bool isSomebody = lead.Class == ObstacleClass::Pedestrian || lead.Class == ObstacleClass::Player ||
                            lead.OtherVehicleId != VehicleId::None;
    if (lead.Held) {
        situation.LeadSpeed = situation.BlockerSpeed = infinity;
        return inputs.Speed;
    }
    if (isSomebody) {
        // Own speed less closing speed: at 15 m/s, closing in at 25, the other does -10, which
        // gives LeadSpeed 0 and BlockerSpeed 10.
        const float speed = inputs.Speed - lead.ClosingSpeed;
        situation.LeadSpeed = std::max(0.0f, speed);
        situation.BlockerSpeed = std::abs(speed);
    }
    return lead.ClosingSpeed;
}

} // namespace

float VehicleSituationEvaluator::EmergencyTtcFor(float speed, float brakeDecel, float floor, float latency) {
    // Braking takes v²/2a metres, which at speed v are v/2a seconds. At 20 m/s with 8 m/s² and 0.2
    // s latency: 20 / (2 * 8 * 0.8) + 0.2 = 1.76 s. Without brakes only the floor is left.
    return brakeDecel > 0 ? std::max(floor, speed / (2 * brakeDecel * usableBrakeShare) + latency) : floor;
}

void VehicleSituationEvaluator::Evaluate(VehicleBlackboard& blackboard, const Inputs& inputs) const {
    SituationState& situation = blackboard.Situation = {};
    const PerceptionHit& lead = blackboard.Perception.Snapshot.Forward;
    if (!lead.Has) {
        situation.LeadSpeed = situation.BlockerSpeed = situation.FrontTimeToCollision = infinity;
        return;
    }
    situation.LeadIsVehicleLike = IsVehicleLike(lead.Class);
    const float closing = ReadLeadSpeed(lead, inputs, situation);
    situation.LeadIsStationary = situation.LeadSpeed <= inputs.StationarySpeed;
    situation.FrontTimeToCollision = closing > slowestClosing ? lead.Distance / closing : infinity;
    const float threshold = EmergencyTtcFor(inputs.Speed, inputs.BrakeDecel, inputs.EmergencyTTC, inputs.Latency);
    // The distance catches what closes in too slowly to be timed.
    situation.EmergencyImminent =
        situation.FrontTimeToCollision < threshold ||
        (lead.Distance < inputs.EmergencyDistance && closing > 0 && inputs.Speed > inputs.StationarySpeed);
}

} // namespace ai_vehicles
