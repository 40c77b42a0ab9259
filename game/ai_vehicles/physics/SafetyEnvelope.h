#pragma once
// The safety envelope: keeps a vehicle from running into the nearest thing on its way, between two thoughts of its
// driver. He names the thing; each physics step works out from where both are by then how fast the vehicle may be.

#include "engine/physics/Body.h"

namespace ai_vehicles {

struct SafetyEnvelopeInput {
    engine::Vector3 HazardPoint = {}; // in the world, for what has no body
    bool HasHazard = false;
    float Gap = 0.0f;               // metres to keep, from the vehicle's middle
    float BrakeDecel = 0.0f;        // m/s² that it can count on
    float EmergencyTTC = 0.0f;      // seconds to the impact below which it brakes with all it has
    float EmergencyDistance = 0.0f; // metres, the same
    float StationarySpeed = 0.0f;   // m/s; slower, the distance alone is no emergency
    engine::Ref<engine::Body> HazardBody = {};
    engine::Vector3 HazardLocalPoint = {}; // on that body
    // Up to what stands still it may creep closer.
    float CreepGap = -1.0f; // below 0 it may not
    float CreepDistance = 0.0f;
    float CreepSweepHalfWidth = 0.0f; // then only what lies in a strip of this half width counts; 0 for everything

    static SafetyEnvelopeInput Clear() { return {}; }
};

struct SafetyEnvelopeResult {
    float cap = engine::infinity; // m/s
    bool isEmergency = false;
};

// `body` is the vehicle's. A hazard whose body is gone stays where it was told to be.
SafetyEnvelopeResult SolveSafetyEnvelope(const SafetyEnvelopeInput& envelope, const engine::Body& body);

} // namespace ai_vehicles
