#pragma once

#include "engine/core/DateTime.h"

namespace engine {

// Seconds that have really passed since some moment, also while the device slept: setting its clock doesn't change
// them. After WallClock::Set as much time has passed; tests turn the clock alone with TurnWallClock.
double GetElapsedTime();
void TurnWallClock(TimeSpan by);

} // namespace engine
