#pragma once
// JunctionRules: lights and zebras, the contest for the right of way where there are none, and keeping the middle of a
// junction free.

#include "game/ai_vehicles/brain/DriverPart.h"
#include "game/ai_vehicles/brain/YellowChoice.h"
#include "game/foundation/ai/Request.h"

#include <memory>

namespace traffic {
struct ClaimPriority;
class TrafficRuleSystem;
} // namespace traffic

namespace ai_vehicles {

class Leads;
class OwnRoute;
class TightPass;

class JunctionRules : public DriverPart {
public:
    JunctionRules(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads)
        : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads) {}

    void Leave(); // whatever junction it is in
    void Reset(); // for another life

    NodeStatus ObeyTrafficControl();
    NodeStatus GiveWay();
    NodeStatus IntersectionSpace();
    bool IsStopHeld(int waypoint) const;
    static bool IsOpen(int waypoint); // no light there asks anybody to stop
    bool IsAtJunction() const;        // in one, or just before it

private:
    template <class Visit>
    void ScanForControls(Visit&& visit) const;

    // Lights and crossings
    bool HasToStopAt(traffic::TrafficRuleSystem& rules, int waypoint, Vector3 line);
    bool IsShutInBeyondZebra(traffic::TrafficRuleSystem& rules, int waypoint) const;
    void StayAtLineJustPassed(traffic::TrafficRuleSystem& rules);
    void ReportSignalDemand(traffic::TrafficRuleSystem& rules);

    // The contest for the right of way
    void JoinContest(traffic::UncontrolledIntersection& junction);
    void LeaveContest();
    bool IsStillInContest() const;
    void ResolveJunctionMovement(const traffic::UncontrolledIntersection& junction, int entryWaypoint, int entryIndex);
    void RebuildClaim();
    void RefreshClaim();
    traffic::ClaimPriority GetClaim() const;
    bool IsClaimConfirmed(traffic::UncontrolledIntersection& junction) const;
    bool ConfirmClaim(const foundation::Request& request) const; // of another vehicle at the same junction
    void WatchRightOfWay();

    void LeaveBox(); // the middle of the junction that it is in

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;

    double _nextDemandReport = 0.0;
    int _decidedSignal = noWaypoint; // at whose yellow light it has made up its mind
    YellowChoice _yellow;            // what that is
    std::unique_ptr<foundation::RequestReceiver> _contestReceiver;
    foundation::Request _claimRequest;
    Vector3 _claimEntry;
    Vector3 _claimExit;
    bool _claimHasEntry = false;
    double _priorityStuckSince = -1.0;
    float _stoodInsideFor = 0.0f; // seconds, beyond its line
};

} // namespace ai_vehicles
