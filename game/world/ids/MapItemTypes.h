#pragma once
// What buildings and places of a tile are for.

#include "engine/core/Enum.h"

namespace world {

// Which kind of slot a building fills. Bus stands are Factory.
GAME_ENUM(MapItemBuildingType, int, Building, FuelStation, Toll, Signal, SignalForMedian, WeightBridge, RestStop,
          GodDown, Factory, None, Props, Environment, Depot)

GAME_ENUM(WaypointItemType, int, Factory, RestStop, PetrolPump, Depot, BusStop, BusDepot)

// What a point on a way into, through and out of a building's yard is for.
GAME_ENUM(WaypointRole, int, Normal, Entry, Exit, StopPoint, SpawnPoint, DecidingEntry, DecidingExit, DecidingExitRoad,
          LocalBusStop, MultiConnection, RoadExit, RoadEntry, RoadSpawn, TargetPoint)

} // namespace world
