#pragma once
// Footprint: whether the body fits through when it changes lane: a box of its size is swept along the way.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class OwnRoute;

class Footprint : public DriverPart {
public:
    Footprint(OwnVehicle& own, OwnRoute& route) : DriverPart(own), _route(route) {}

    // From one waypoint to another one beside it; with `settle` also while it swings into the new lane. `takeoffLag` is
    // how far beside the old one it still is there.
    bool HopClear(int takeoff, int landing, Vector3 takeoffLag, bool settle) const;
    // What a change of lane before it has left of that, `extra` metres behind a waypoint of the route.
    Vector3 SettleLagAt(int index, float extra) const;
    // From where it is now.
    bool HopPathBlocked(Vector3 lanePosition) const;
    bool EarlyHopCornerHits(Vector3 lanePosition) const;

private:
    bool FootprintSweepHits(Vector3 from, Vector3 to, Vector3 laneForward, float early, Vector3 startLag) const;
    bool SettleHits(Vector3 landing, Vector3 laneForward, Vector3 fromLanding) const;
    bool BoxHits(Vector3 center, Vector3 halfExtents, Quaternion rotation) const;
    static bool IsRoadEdge(const Ref<engine::Collider>& collider);
    Vector3 FootprintHalfExtents() const;
    float SettleDecay() const;

    OwnRoute& _route;

    static inline std::array<Ref<engine::Collider>, 16> s_sweepOverlaps;
    static inline std::array<engine::Hit, 16> s_sweepHits;
};

} // namespace ai_vehicles
