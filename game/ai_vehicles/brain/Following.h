#pragma once
// Following: keeps a gap to whoever is ahead, stands behind what stands, steers round fixed things, and stops for
// people.

#include "game/ai_vehicles/brain/DriverPart.h"

#include <optional>

namespace ai_vehicles {

class Leads;
class OwnRoute;
class PassGeometry;
class RoomBeside;
class TightPass;

class Following : public DriverPart {
public:
    Following(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes,
              RoomBeside& room)
        : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads), _passes(passes), _room(room) {}

    void Reset(); // for another life

    void BrakeForStaticInPath();
    void FollowLead(const PerceptionHit& lead);
    void FollowRouteLead(const PerceptionHit& forward);
    void GuardUnseenGraphPassLead(const PerceptionHit& forward);
    NodeStatus YieldPedestrian();
    NodeStatus LetPlayerPassAtLaneEnd();

private:
    bool BrakeInEmergency(const PerceptionHit& lead);
    bool CreepPastLead(const PerceptionHit& lead);
    void AimPastLead(float distance);
    float FindShiftPastLead() const;
    void SteerAwayFromStatic(Vector3 point, float half);
    void StayClearOfStatic();
    void YieldAtZebra();
    bool PlayerStopStands(const PerceptionHit& hit) const;
    void ConsiderSoft(const PerceptionHit& hit);
    std::optional<Vector3> FindLineBesidePlayer(const Ref<Body>& player) const;

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;
    PassGeometry& _passes;
    RoomBeside& _room;

    float _parkReleaseDistance = 0.0f;
    Vector3 _staticPassed;         // the fixed thing that it steers round
    float _waitedForPlayer = 0.0f; // seconds, where its lane ends beside him

    // The lead round the next bend
    Ref<Body> _routeLeadBody;
    Vector3 _routeLeadLocal;
    double _routeLeadNextCast = 0.0;
};

} // namespace ai_vehicles
