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
void PlanShelters(TilePlan& plan);
void PlanLayBys(TilePlan& plan);

// PlanFootpaths.cpp
void PlanKerbs(TilePlan& plan);
void PlanWalks(TilePlan& plan);

// PlanLorries.cpp
void PlanLorries(TilePlan& plan, TakenGround& taken);

// PlanWaysides.cpp
void PlanSights(TilePlan& plan, TakenGround& taken);
void PlanWaysides(TilePlan& plan, TakenGround& taken);
// Whether something tall there would stand between a sight and the road.
bool HidesSight(const TilePlan& plan, engine::Vector2 place);

// PlanSlots.cpp
void PlanSlots(TilePlan& plan, TakenGround& taken);

// PlanRoadsides.cpp: first what is built into the tile's template, later what differs from place to place
void PlanFixtures(TilePlan& plan, TakenGround& taken);
void PlanRoadsides(TilePlan& plan, TakenGround& taken);
// Whether a tree there would stand between those who drive and a board or a sight.
bool HidesFromRoad(const TilePlan& plan, engine::Vector2 place);

// PlanPlants.cpp
void PlanPlants(TilePlan& plan, TakenGround& taken);

} // namespace world
