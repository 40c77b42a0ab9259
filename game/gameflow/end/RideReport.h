#pragma once
// What is reported about the end of a ride.

#include "game/gameflow/end/EndScreenInput.h"

#include <string>

namespace gameflow {

class GameData;

// What the player did on the end screen; of his first fifty rides.
void ReportEndScreen(const std::string& action);
void ReportRideComplete(const EndScreenInput& result, bool doubleCashUsed, int cashCredited);

// "unknown", "special", "freight", "quick" or "curated".
std::string ResolveGameMode(const GameData* ride);

} // namespace gameflow
