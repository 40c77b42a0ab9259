#include "game/traffic/control/ClaimPriority.h"

#include "engine/maths/Flat.h"

namespace traffic {

using engine::Vector3;

namespace {

bool Near(Vector3 a, Vector3 b) {
    constexpr float reach = 4.0f; // metres
    return Flat(a - b).SquareLength() < reach * reach;
}

bool Unknown(const ClaimPriority& claim) {
    const Vector3 way = claim.Exit - claim.Entry;
    return way.x * way.x + way.z * way.z < 0.01f;
}

// Above 0 on one side of the line from a to b, below 0 on the other.
float Side(Vector3 a, Vector3 b, Vector3 p) { return (b.x - a.x) * (p.z - a.z) - (b.z - a.z) * (p.x - a.x); }

bool PathsCross(Vector3 a1, Vector3 a2, Vector3 b1, Vector3 b2) {
    return Side(b1, b2, a1) * Side(b1, b2, a2) < 0 && Side(a1, a2, b1) * Side(a1, a2, b2) < 0;
}

// It is the turn of the first one in a side street. Those behind him couldn't use it, and would hold up the main road.
bool HasWaitedEnough(const ClaimPriority& sideStreet, const ClaimPriority& mainRoad) {
    constexpr double patience = 30.0; // seconds
    return sideStreet.Arrived && sideStreet.ArrivalTime + patience < mainRoad.ArrivalTime;
}

} // namespace

bool ClaimPriority::Conflicts(const ClaimPriority& a, const ClaimPriority& b) {
    if (a.HasEntry && b.HasEntry && Near(a.Entry, b.Entry)) {
        return false; // one drives behind the other
    }
    return Unknown(a) || Unknown(b) || Near(a.Exit, b.Exit) || PathsCross(a.Entry, a.Exit, b.Entry, b.Exit);
}

bool ClaimPriority::IsHigherThan(const ClaimPriority& other) const {
    if (FromSideStreet != other.FromSideStreet) {
        return FromSideStreet ? HasWaitedEnough(*this, other) : !HasWaitedEnough(other, *this);
    }
    if (Arrived != other.Arrived) {
        return Arrived;
    }
    return ArrivalTime != other.ArrivalTime ? ArrivalTime < other.ArrivalTime : AgentId < other.AgentId;
}

} // namespace traffic
