#pragma once
// Times that were stored while the machine's clock was wrong. A player who sets it forward for the next gift waits
// until that day has come, but nobody waits for years.

#include "engine/core/DateTime.h"

namespace foundation {

inline bool IsFromWrongClock(engine::DateTime time) { return time > engine::WallClock::GetNow().AddDays(366); }

} // namespace foundation
