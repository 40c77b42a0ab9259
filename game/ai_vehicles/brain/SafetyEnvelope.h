#pragma once
// SafetyEnvelope: two guards beside ordinary following: who is about to cut in, and what the wheels must not run into
// whatever the driver thinks.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Leads;
class OwnRoute;
class PassGeometry;
struct SafetyEnvelopeInput;
class TightPass;

class SafetyEnvelope : public DriverPart {
public:
    SafetyEnvelope(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes)
        : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads), _passes(passes) {}

    void AnticipateCutIn();
    void PushSafetyEnvelope(); // in each frame, also between two ticks

private:
    // What it watches in this tick.
    struct Watch {
        Vector3 front; // its own
        float beside;  // metres that it drives beside its route
        float reach;   // metres ahead
    };

    float FindCutIn(const Ref<Body>& other, engine::Vector2 half, const Watch& watch) const;
    void FillEnvelope(Vector3 center, const VehiclePerception& perception, SafetyEnvelopeInput& input) const;
    bool ContactGuardHit(Vector3 center, const VehiclePerception& perception, SafetyEnvelopeInput& input);
    void DescribeHazard(Vector3 point, const Ref<Body>& body, SafetyEnvelopeInput& input) const;

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;
    PassGeometry& _passes;
};

} // namespace ai_vehicles
