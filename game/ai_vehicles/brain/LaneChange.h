#pragma once
// LaneChange: the changes of lane that the route asks for, and the driver's own: to pass somebody, to leave a lane that
// ends, to come home to the kerb. He also makes way for the player here.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Closures;
class Footprint;
class HeldUp;
class JunctionRules;
class LanePlace;
class Leads;
class OwnRoute;
class PassGeometry;
class RoomBeside;
class RoutePlanner;

class LaneChange : public DriverPart {
public:
    CLASS_ENUM(LaneChangeCommit, int, Indicating, Done)

    LaneChange(OwnVehicle& own, OwnRoute& route, Footprint& footprint, Leads& leads, PassGeometry& passes,
               JunctionRules& junctions, RoomBeside& room, LanePlace& place, RoutePlanner& planner, Closures& closures,
               HeldUp& heldUp);

    void Reset(); // for another life

    // --- Those of the route, and for the player ---

    NodeStatus LaneStepDue();
    NodeStatus CommitLaneStep();
    NodeStatus GiveWayForPlayer();

    // --- Its own, as a manoeuvre ---

    bool LaneChangeReady() const;
    bool LaneChangeDesired();
    bool BeginLaneChangeAttempt();
    LaneChangeCommit TickLaneChangeAttempt();
    void CancelLaneChangeAttempt();

    // --- What other ways past somebody ask, too ---

    bool LaneChangeAllowedHere() const;
    bool MayLeaveRoute() const;
    LaneSide PickPassSide();
    int FindLaneAnchor(LaneSide side, bool& sawBlocked, bool leavingClosedLane, float pastAhead) const;
    bool LeadWorthPassing(const PerceptionHit& lead) const;
    float PassTriggerDistance() const;
    bool PassAbandoned() const;
    bool GraphQueuedForControl() const;
    bool ControlInPassWindow(const PerceptionHit& lead) const;
    void IndicateLaneChange(LaneSide side);
    void BeginPassTimes(float leadHalfWidth);

    // --- While it passes somebody ---

    void AskForRoomToPass();
    void AdoptPassLead(const PerceptionHit& lead);
    void TickGraphPassStall();

private:
    bool HornSideSafe(LaneSide side) const;
    void MakeWayForPlayer();

    bool GraphLeadSlowEnoughToPass() const;
    float GraphPassTriggerDistance() const;
    bool TryBeginPass();
    bool TryBeginReturn(bool isAbandoned);
    bool IsLaneChangeStillWanted(bool isPass, bool isEscape) const;
    bool TryLaneChange(LaneSide side, bool leavingClosedLane);
    void RememberPass(bool isPass, LaneSide side);
    bool HasPassLeadPulledOut() const;
    bool TurnsOffBeforePassLead() const;
    bool IsPassSpoilt(const PerceptionHit& lead) const;

    // The lane beside
    bool IsShutInAtJunction() const;
    int FindOpenExit(LaneSide side) const;
    bool TryPlanExit(LaneSide side, std::vector<int>& walk) const;
    LaneSide PickOpenLaneSide();
    bool OpenLaneUsable(LaneSide side);
    bool LaneClosedAhead(LaneSide side);
    bool KerbLaneBlockedAhead(LaneSide kerb) const;
    bool TryPlanLaneWalk(LaneSide side, std::vector<int>& walk, bool leavingClosedLane);
    bool TryWalkFrom(int anchor, std::vector<int>& walk, float mustReach) const;

    OwnRoute& _route;
    Footprint& _footprint;
    Leads& _leads;
    PassGeometry& _passes;
    JunctionRules& _junctions;
    RoomBeside& _room;
    LanePlace& _place;
    RoutePlanner& _planner;
    Closures& _closures;
    HeldUp& _heldUp;

    bool _passPending = false;
    bool _escapePending = false;
    bool _isDrivingBy = false;       // passes without leaving its lane for that
    bool _hasGivenUpTurning = false; // right behind the one whom it passes
    double _laneStepRetryAt = 0.0;
    double _giveWayReturnAt = 0.0;

    // Used again and again, so that a tick allocates nothing
    std::vector<int> _routeScratch;
    std::vector<int> _laneProbeScratch;
};

} // namespace ai_vehicles
