#pragma once
// StandardParameters: what nearly every report begins with: who plays, since when, and which version.

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"

#include <functional>
#include <string>

namespace analytics {

struct PlayerStanding {
    int sessionNumber = 0;
    int level = 0;
    int daysSinceInstall = -1; // below 0 when unknown
};

class StandardParameters {
public:
    // Set by the folder that keeps the player.
    static inline std::function<PlayerStanding()> askPlayer = [] { return PlayerStanding(); };

    static engine::Json::Members Get();

    // "2025-W03": weeks begin on Monday, and the first one of a year has at least four days in it. The year is always
    // the one of the date.
    static std::string GetWeekText(engine::DateTime date);
    // Whoever began in the same week is compared with each other.
    static std::string GetCohortWeek();
    static void KeepCohortWeek();
};

} // namespace analytics
