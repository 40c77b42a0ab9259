#pragma once
// RoomBeside: whether there is room beside the vehicle, in the next lane or without one: ahead, behind, and from those
// who come the other way. Offsets are metres from the middle of its lane; below 0 stands for the width of a lane.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Leads;
class OwnRoute;
class PassGeometry;

class RoomBeside : public DriverPart {
public:
    RoomBeside(OwnVehicle& own, OwnRoute& route, Leads& leads, PassGeometry& passes)
        : DriverPart(own), _route(route), _leads(leads), _passes(passes) {}

    // --- Which lanes there are ---

    bool HasLaneLinkAhead(LaneSide side, bool committable) const;
    bool HasLaneBeside() const;
    bool TryGetLaneBeside(int waypoint, LaneSide side, int& beside) const;
    bool LaneConnectionAhead(LaneSide side) const;

    // --- Who is in the way ---

    Vector3 GetWayAside(LaneSide side, float offset) const;
    bool SideBlocked(LaneSide side) const;
    bool PassSideSafe(LaneSide side, float offset) const;
    bool RearApproachSafe(LaneSide side, float offset, bool predict) const;
    bool LaneClearBehind(LaneSide side, float distance, float offset, const Ref<Body>& ignored) const;
    float PullOutClearance() const;
    bool OncomingClear(LaneSide side, float offset) const;
    bool AdjacentLaneLead(LaneSide side, float range, float& distance, float& speed) const;
    bool PassLaneGains(LaneSide side) const;
    float EstimatePassTime() const;

    // --- How much room there is ---

    float SideRoom(LaneSide side) const;
    float PassOffsetFor(LaneSide side) const;
    float FindOffsetPastLead(LaneSide side) const;
    float GetPassRoom(int index, LaneSide side) const;
    bool HasRoomPast(const Ref<Body>& body, LaneSide side) const;
    bool SqueezeClear(LaneSide side, float shift) const;
    static bool HasWallBeside(Vector3 place, Vector3 aside, float within);

private:
    bool HasLevelLaneAhead(LaneSide side) const; // whether linked to this one or not
    bool PullsOutSlowly() const;
    bool AdjacentLeadFollowable(LaneSide side, float& entrySpeed) const;
    bool PredictedLaneEntryClear(LaneSide side, float offset) const;
    float EstimatePassWay() const;
    float OncomingAssumedSpeed() const;
    static bool GroundLevelWith(Vector3 probe, Vector3 reference);

    OwnRoute& _route;
    Leads& _leads;
    PassGeometry& _passes;

    static inline std::array<Ref<engine::Collider>, 8> _laneOverlapHits;
};

} // namespace ai_vehicles
