#pragma once
// What the driver of a ride is doing, and how far a ride has been made ready.

#include "engine/core/Enum.h"

namespace gameflow {

GAME_ENUM(GameState, int, None, Initializing, WaitingForPlayerSpawnPosition, PlayerTruckPositionSet, CutScene,
          EngineStartWait, Playing, NavigateToFuelStation, NavigateToRestStop, RideCompleted,
          WaitingForPassengersBoarding)

// It goes forward only; Failed can follow on any.
GAME_ENUM(BootPhase, int, None, Services, TerrainLoader, FirstTerrain, PlayerSpawned, Traffic, AwaitingIgnition,
          Gameplay, Ready, Failed)

} // namespace gameflow
