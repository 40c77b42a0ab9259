#pragma once
// What is reported about a ride: its start, its end, and why it had none.

#include "game/analytics/events/GeneralEvents.h"
#include "game/gameflow/end/EndScreenInput.h"

#include <string>

namespace gameflow {

class GameData;
class GameManager;

void ReportRideStart(const GameManager& ride);
// `reason` is "abandoned" or "backgrounded".
void ReportRideFail(const GameManager& ride, const std::string& reason);

// Another tile of the way is entered, or left behind.
void ReportTerrainLoad(const GameManager& ride, analytics::ProgressionStatus status, int tile);
// The first ten rides are steps that advertising was for.
void ReportFinishedRides();

// What the player did on the end screen; of his first fifty rides.
void ReportEndScreen(const std::string& action);
// A finished ride is reported when its pay is taken, which may be after the next start of the game: until then the
// report is kept as text. An empty one isn't sent.
std::string DescribeRideComplete(const EndScreenInput& result);
void ReportRideComplete(const std::string& report, bool doubleCashUsed, int cashCredited);

// "unknown", "special", "freight", "quick" or "curated".
std::string ResolveGameMode(const GameData* ride);

} // namespace gameflow
