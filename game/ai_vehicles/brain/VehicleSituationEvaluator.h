#pragma once
// VehicleSituationEvaluator: judges what the senses have found ahead: how fast it is, and how soon one would hit it.

#include "game/ai_vehicles/brain/VehicleBlackboard.h"

namespace ai_vehicles {

class VehicleSituationEvaluator {
public:
    struct Inputs {
        float Speed = 0.0f;             // m/s
        float EmergencyTTC = 0.0f;      // seconds to the impact below which it is an emergency, at least
        float EmergencyDistance = 0.0f; // metres
        float StationarySpeed = 0.0f;   // m/s below which a lead stands
        engine::Vector3 Velocity;
        engine::Vector3 Forward;
        float BrakeDecel = 0.0f; // m/s²
        float Latency = 0.0f;    // seconds
    };

    // Rewrites the blackboard's situation from its perception.
    void Evaluate(VehicleBlackboard& blackboard, const Inputs& inputs) const;

    // Seconds to the impact at which even full brakes are only just enough.
    static float EmergencyTtcFor(float speed, float brakeDecel, float floor, float latency);
};

} // namespace ai_vehicles
