#pragma once
// FreePass: past somebody without a lane to change into: beside the lane, through the other half of the road, or
// squeezed through what little room there is.

#include "game/ai_vehicles/brain/DriverPart.h"

#include <limits>

namespace ai_vehicles {

class HeldUp;
class LaneChange;
class Leads;
class NarrowRoads;
class OwnRoute;
class PassGeometry;
class RoomBeside;

class FreePass : public DriverPart {
public:
    FreePass(OwnVehicle& own, OwnRoute& route, Leads& leads, PassGeometry& passes, RoomBeside& room,
             NarrowRoads& narrowRoads, HeldUp& heldUp, LaneChange& laneChange)
        : DriverPart(own), _route(route), _leads(leads), _passes(passes), _room(room), _narrowRoads(narrowRoads),
          _heldUp(heldUp), _laneChange(laneChange) {}

    void Reset(); // for another life

    // --- As a manoeuvre ---

    bool FreePassReady() const;
    bool FreePassDesired();
    bool BeginFreePassAttempt();
    bool TickFreePassAttempt(); // whether it is settled, either way
    void CancelFreePassAttempt();
    void ManageFreeOvertake();
    bool FreeOvertaking() const { return _bb.FreePass.Overtaking; }

    // --- The same, out of a jam ---

    bool SidestepDesired();
    bool BeginSidestepAttempt();

    // --- Behind somebody whom it can't steer round ---

    void TickWedge(); // once a tick
    bool LeadWedgedForPass();
    LaneSide PickFreePassSide();

private:
    struct CorridorScan {
        LaneSide side = LaneSide::Unknown;
        float scanned = 0.0f; // metres
        int samples = 0;
        int lanePlaces = 0; // waypoints of lanes that run there
        int lastLanePlace = noWaypoint;
    };

    bool DestinationAllowsFreePass() const;
    bool MayPassNow() const;
    float FreePassStartGap() const;
    bool SqueezeWanted() const;
    bool PickSqueeze(LaneSide& side, float& shift) const;
    bool CanSqueezeNow(LaneSide side) const;
    bool CanFreePassNow(LaneSide side, bool isEscape);

    // The corridor beside the lane
    bool FreePassSideUsable(LaneSide side);
    bool FreePassCorridorOk(LaneSide side);
    bool ScanCorridor(int index, CorridorScan& scan);
    bool IsCorridorDrivable(int index, Vector3 place, Vector3 beside, CorridorScan& scan) const;
    bool SidestepStripProven(LaneSide side) const;

    // Under way
    void CommitFreePass(LaneSide side, bool isSqueeze);
    void TrackFreePassLead();
    bool HasPassedFreely(bool& isAlongside) const;
    bool HomeLaneAheadClear(LaneSide home, float offset) const;
    bool MayEndFreePass(bool isPassed) const;
    void EndFreePass();

    OwnRoute& _route;
    Leads& _leads;
    PassGeometry& _passes;
    RoomBeside& _room;
    NarrowRoads& _narrowRoads;
    HeldUp& _heldUp;
    LaneChange& _laneChange;

    bool _squeezePending = false;
    bool _stuckEscape = false;
    float _corridorFitMin = std::numeric_limits<float>::max(); // metres aside, where the corridor is narrowest
    Vector3 _freePassLeadPoint;
    Vector3 _freePassLeadBodyStart;
    double _passHardDeadline = 0.0;
    ColliderId _wedgedLeadId{};
};

} // namespace ai_vehicles
