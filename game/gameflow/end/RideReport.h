#pragma once
// What is reported about a ride: its start, its end, and why it had none.

#include "game/gameflow/end/EndScreenInput.h"

#include <string>

namespace gameflow {

class GameData;
class GameManager;

void ReportRideStart(const GameManager& ride);
// `reason` is "abandoned" or "backgrounded".
void ReportRideFail(const GameManager& ride, const std::string& reason);

// What the player did on the end screen; of his first fifty rides.
void ReportEndScreen(const std::string& action);
void ReportRideComplete(const EndScreenInput& result, bool doubleCashUsed, int cashCredited);

// "unknown", "special", "freight", "quick" or "curated".
std::string ResolveGameMode(const GameData* ride);

} // namespace gameflow
