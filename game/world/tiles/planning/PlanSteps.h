#pragma once
// The steps from a description to a plan, in their order. Each reads what those before it have written.

#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/planning/LaneChains.h"
#include "game/world/tiles/planning/TakenGround.h"

namespace world {

// PlanRelief.cpp
void PlanRelief(TilePlan& plan);

// PlanWaters.cpp
void PlanBridges(TilePlan& plan);
void TakeWatersAndLandmarks(const TilePlan& plan, TakenGround& taken);

// PlanRoads.cpp
void PlanJunctions(TilePlan& plan);
void PlanExits(TilePlan& plan);
void PlanPaint(TilePlan& plan);

// PlanLanes.cpp
LaneChains PlanLanes(TilePlan& plan);

// PlanPlaces.cpp
void PlanForecourts(TilePlan& plan, const LaneChains& chains);
void PlanTolls(TilePlan& plan, const LaneChains& chains);
void PlanEventPlaces(TilePlan& plan, const LaneChains& chains);

// PlanFootpaths.cpp
void PlanKerbs(TilePlan& plan);
void PlanWalks(TilePlan& plan);

// PlanSlots.cpp
void PlanSlots(TilePlan& plan, TakenGround& taken);

// PlanRoadsides.cpp and PlanPlants.cpp
void PlanRoadsides(TilePlan& plan, TakenGround& taken);
// Whether a tree there would stand between a board and those who come towards it.
bool HidesBoard(const TilePlan& plan, engine::Vector2 place);
void PlanPlants(TilePlan& plan, TakenGround& taken);

} // namespace world
