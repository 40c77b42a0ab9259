#pragma once
// Leads: what the driver makes of the lead: whether he stands, and for what, whether he drives in another lane, and how
// wide the strip is that he takes.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class OwnRoute;

class Leads : public DriverPart {
public:
    Leads(OwnVehicle& own, OwnRoute& route) : DriverPart(own), _route(route) {}

    // --- Who it is ---

    bool RoadAheadClear() const;
    bool HasCloseLead() const;
    bool LeadStands() const; // or nearly: he is passed like a parked vehicle
    bool HasStandingLead() const;
    bool HasIdleLead() const; // who stands there for no reason that the driver can see
    bool LeadStandsInLane(LaneSide side) const;
    bool MovingOpposite(const PerceptionHit& lead) const;
    bool TakesSameLane(const Ref<Body>& lead) const;
    bool ComesAlongOtherLane(const Ref<Body>& body) const;
    // Whether what was hit there lies more than `limit` beside its path; below 0 is the usual limit.
    bool HitOffPath(Vector3 point, float hitDistance, float limit) const;
    bool StandsAcrossRoute(const Ref<Body>& lead) const; // wherever it was hit
    // The first vehicle along the route, or along a line that runs `offset` metres to its right.
    bool LaneLeadAlongRoute(float offset, float range, bool withPlayer, float& distance, float& speed,
                            engine::Hit& leadHit) const;

    // --- What the lead waits for ---

    static bool WaitsForControl(VehicleId vehicle);
    static bool LeadInControlQueue(const PerceptionHit& lead);
    static bool LeadInQueue(const PerceptionHit& lead);
    bool InQueue(const PerceptionHit& lead) const; // this vehicle, behind that lead
    bool IsLeadHeldUp() const;                     // by somebody else
    bool StandsForLong(const PerceptionHit& lead) const;
    static bool IsFreePassing(VehicleId vehicle);
    bool LeadBlocksPassing() const; // he is about to pass somebody, too

    // --- How much room the lead takes ---

    float LeadHalfWidth() const;
    float HalfWidthToPass(const PerceptionHit& lead) const;
    float MinUsefulPassOffset() const;
    float RearToCentre(const PerceptionHit& lead) const;
    bool StandsAskew(const Ref<Body>& lead) const;
    Vector3 GetWayPast(const Ref<Body>& lead) const;
    bool BodyNotYetPassed(const Ref<Body>& lead, float halfLength) const;

private:
    OwnRoute& _route;

    mutable Ref<Body> _wayPastLead; // about whom `GetWayPast` was last asked,
    mutable Vector3 _wayPastPlace;  // where he stood,
    mutable Vector3 _wayPast;       // and the answer
};

} // namespace ai_vehicles
