#pragma once
// TileSurfaces: meshes of what lies on the ground of a tile, all from its plan.

#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

namespace world {

// The asphalt of a road, without junctions. Uv of divided roads is (metres outwards from between the
// lanes, metres along), of others (metres to the right, metres along); alpha is the paint.
engine::MeshData BuildAsphalt(const TilePlan& plan, int road);
// The asphalt of crossings and mouths.
engine::MeshData BuildJunctions(const TilePlan& plan);
// Medians, and what lies in yards: raised slabs on the asphalt. Earth between their kerbs is of the ground's material.
struct IslandMeshes {
    engine::MeshData kerbs, earth;
};
IslandMeshes BuildIslands(const TilePlan& plan);
// A square of land, cut out where something is paved. Its edges hang down by `skirt`.
engine::MeshData BuildLand(const TilePlan& plan, engine::Vector2 low, float size, float cell, float skirt);

// Rivers, lakes and the sea, and bridges over them.
void AddWaterside(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
