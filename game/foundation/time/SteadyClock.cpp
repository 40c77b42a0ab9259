#include "game/foundation/time/SteadyClock.h"

#include "engine/core/ElapsedTime.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/saving/SaveRecord.h"

#include <algorithm>
#include <sstream>

using engine::ClockKind;
using engine::DateTime;
using engine::StoredSettings;
using engine::TimeSpan;
using engine::WallClock;

namespace foundation {

namespace {

constexpr const char* setting = "SteadyClock";

// Both clocks at one moment.
struct Pair {
    DateTime wall;
    DateTime steady;
};

struct Mark {
    Pair now = {};
    Pair before = {}; // when the wall clock was set back; it is right again once it gets there. Zeros when it wasn't
    double elapsed = -1.0; // by the machine's own count; below 0 when that began anew since
    std::string text = {}; // as it is stored
};

Mark mark;

bool IsFar(TimeSpan span) {
    constexpr TimeSpan unnoticed{TimeSpan::ticksPerMinute}; // clocks are set right a little by themselves
    return span > unnoticed || span < -unnoticed;
}

Mark Read(const std::string& text) {
    Mark read{.text = text};
    std::istringstream ticks(text);
    for (DateTime* time : {&read.now.wall, &read.now.steady, &read.before.wall, &read.before.steady}) {
        ticks >> time->ticks;
        time->kind = ClockKind::Utc;
    }
    double elapsed = 0.0;
    std::string run;
    if (ticks >> elapsed >> run && run == engine::GetRunOfMachine()) {
        read.elapsed = elapsed;
    }
    return read;
}

void Store(Mark next) {
    std::ostringstream ticks;
    ticks << next.now.wall.ticks << ' ' << next.now.steady.ticks << ' ' << next.before.wall.ticks << ' '
          << next.before.steady.ticks << ' ' << std::fixed << next.elapsed << ' ' << engine::GetRunOfMachine();
    next.text = ticks.str();
    mark = next;
    StoredSettings::SetText(setting, mark.text); // reaches the disk with the next thing that is saved
}

// How much time has gone by. What somebody does to the clock while the machine is off can't be known.
TimeSpan GetPassed(DateTime wall) {
    constexpr double longest = 1e9; // seconds
    const double elapsed = engine::GetElapsedTime() - mark.elapsed;
    const bool isKnown = mark.elapsed >= 0.0 && elapsed < longest;
    return std::max(isKnown ? TimeSpan::FromSeconds(elapsed) : wall - mark.now.wall, TimeSpan());
}

Mark Follow(DateTime wall) {
    const TimeSpan passed = GetPassed(wall);
    const Pair expected{mark.now.wall + passed, mark.now.steady + passed};
    Mark next{.now = {wall, expected.steady}, .before = mark.before, .elapsed = engine::GetElapsedTime()};
    if (wall < expected.wall && IsFar(expected.wall - wall)) {
        next.before = expected;
    } else if (mark.before.wall.ticks != 0 && wall >= mark.before.wall) {
        next.now.steady = std::max(mark.now.steady, mark.before.steady + (wall - mark.before.wall));
        next.before = {};
    }
    if (!IsFar(next.now.steady - wall)) {
        next.now.steady = wall;
        next.before = {};
    }
    return next;
}

} // namespace

DateTime SteadyClock::GetUtcNow() {
    const DateTime wall = WallClock::GetUtcNow();
    const std::string stored = StoredSettings::GetText(setting);
    if (stored.empty()) {
        Store({.now = {wall, wall}, .elapsed = engine::GetElapsedTime()});
        return wall;
    }
    if (stored != mark.text) {
        mark = Read(stored);
    }
    const Mark next = Follow(wall);
    const bool wasTurned = IsFar((next.now.steady - wall) - (mark.now.steady - mark.now.wall));
    if (wasTurned || IsFar(wall - mark.now.wall)) {
        Store(next);
    }
    if (wasTurned) {
        StoredSettings::Save(); // the game may be killed, and wouldn't know any more since when
    }
    return next.now.steady;
}

void SteadyClock::Check(RecordCheck& check, std::string_view field, DateTime& time, double hours) {
    time = time.ToUtc();
    const DateTime latest = GetUtcNow().AddHours(hours);
    if (time > latest && IsFar(time - latest)) {
        check.Report(field, time.ToIsoText(), latest.ToIsoText());
        time = latest;
    }
}

} // namespace foundation
