#pragma once
// ClaimPriority: what somebody claims at a junction without signals: to go from one place to another, since he has been
// there for so long. Two who are in each other's way go one after the other.

#include "engine/maths/Vector.h"

namespace traffic {

struct ClaimPriority {
    double ArrivalTime = 0.0; // on the game's clock: when he came near, or to the line
    int AgentId = 0;
    bool Arrived = false;  // stands at the line
    engine::Vector3 Entry; // where he enters the junction
    engine::Vector3 Exit;  // where he leaves it
    bool HasEntry = false;
    bool FromSideStreet = false; // waits for those on the main road, though not for ever

    static bool Conflicts(const ClaimPriority& a, const ClaimPriority& b);
    // Of two claims of different agents exactly one is higher.
    bool IsHigherThan(const ClaimPriority& other) const;
};

} // namespace traffic
