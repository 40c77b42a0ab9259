#pragma once
// TileMarkers: what the rest of the game finds on a tile by its components, made from its plan.

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

class SpawnNodeItem;

// TerrainRoot and RoadSetData with all road ends and a place to begin a ride; for a tile at the origin that isn't
// turned.
void AddRoadSet(engine::SceneObject& tile, const TilePlan& plan);

// Where buses begin and end their rides in this yard.
SpawnNodeItem& GetStart(engine::SceneObject& tile, const TilePlan& plan, const PlannedForecourt& court);
// The buildings by which rides look for them.
void NameStarts(engine::SceneObject& tile, ResourceID busStand, ResourceID depot);

// One child of "Yards" for each yard, at its platform and looking along it, with its WaypointItem.
void AddYards(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
