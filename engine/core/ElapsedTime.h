#pragma once

#include "engine/core/DateTime.h"

#include <string>

namespace engine {

// Seconds that have really passed since some moment, also while the device slept: setting its clock doesn't change
// them. After WallClock::Set as much time has passed; tests turn the clock alone with TurnWallClock.
double GetElapsedTime();
void TurnWallClock(TimeSpan by);
// One word that stays the same for as long as those seconds are counted from the same moment.
std::string GetRunOfMachine();

} // namespace engine
