#pragma once
// The build indices of the game's scenes. Tiles have those from FirstTile on, the scenes of developers those from 90
// on.

#include "engine/core/Enum.h"

namespace gameflow {

GAME_ENUM(SceneIndex, int, Boot = 0, Menu = 1, Ride = 2, MenuSurroundings = 14, OnlineRide = 15, FirstTile = 20)

} // namespace gameflow
