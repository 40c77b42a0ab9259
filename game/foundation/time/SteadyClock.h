#pragma once
// SteadyClock: the time by which the player waits: for gifts and spins, and for his drivers on the road. It is the
// machine's clock for as long as nobody sets that back. Then this one goes on from where it was, and follows the other
// one again once that is right: nobody waits for years, and nothing is due before its time. As long as the machine
// isn't started anew, it also knows how long the game was closed, whatever the clock says.
//
// It only has universal time, as a journey would bring the next gift sooner. What he sees on a calendar, as the month
// of an event, is asked of the WallClock.

#include "engine/core/DateTime.h"

#include <string_view>

namespace foundation {

class RecordCheck;

class SteadyClock {
public:
    static engine::DateTime GetUtcNow();

    // For the time of a record, which can't be later than so many hours from now: else it came from another clock.
    // Records of older versions hold local times.
    static void Check(RecordCheck& check, std::string_view field, engine::DateTime& time, double hours = 0.0);
};

} // namespace foundation
