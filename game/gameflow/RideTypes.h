#pragma once
// The kinds of rides.

#include "engine/core/Enum.h"

namespace gameflow {

GAME_ENUM(GameMode, int, Local, Online)
GAME_ENUM(GameType, int, Job, Custom, Any)
GAME_ENUM(EventManagerEnum, int, None, Tutorial)

GAME_ENUM(SpawnFrom, int, GameData, GameDataAndCheckPointSaveData)

} // namespace gameflow
