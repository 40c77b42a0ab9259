#pragma once
// SteadyClock: the time by which the player waits: for gifts and spins, and for his drivers on the road. It is the
// machine's clock for as long as nobody sets that back. Then this one goes on from where it was, and follows the other
// one again once that is right: nobody waits for years, and nothing is due before its time.
//
// What he sees on a calendar, as the month of an event, is asked of the WallClock.

#include "engine/core/DateTime.h"

namespace foundation {

class SteadyClock {
public:
    static engine::DateTime GetNow() { return GetUtcNow().ToLocal(); }
    static engine::DateTime GetUtcNow();
};

} // namespace foundation
