#pragma once
// PlayerCompensation: what a player gets when all of his buses are of models that the game no longer has: keys and a
// basic bus, for the cheapest of them. GameVersionHandler: marks old records once, and then lets that be checked.
//
//   GameVersionHandler::CheckAndUpdateGameVersion();

#include "engine/core/Event.h"

namespace gameflow {

struct PlayerCompensation {
    static constexpr int keys = 15;

    // Whether it was given.
    static bool CheckWhetherPlayerCompensationNeedToGiven();
};

struct GameVersionHandler {
    static constexpr int CURRENT_GAME_VERSION = 1;

    static inline engine::Event<> OnGameVersionChanged;

    static void CheckAndUpdateGameVersion();
};

} // namespace gameflow
