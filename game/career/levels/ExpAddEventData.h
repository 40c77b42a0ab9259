#pragma once
// ExpAddEventData: experience that the player has gained, and what it did to his level.

#include "engine/core/Fields.h"

namespace career {

struct ExpAddEventData {
    bool isLevelUp = false;
    bool shouldOpenLevelupScreen = false;
    int prevLevel = 0; // the one before the last step: of two levels gained at once, the one between
    int nexLevel = 0;
    RECORD(ExpAddEventData, isLevelUp, shouldOpenLevelupScreen, prevLevel, nexLevel)
};

} // namespace career
