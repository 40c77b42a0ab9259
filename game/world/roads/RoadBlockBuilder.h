#pragma once
// Stands a row of barriers and a bank of earth across every road that leaves a tile: a RoadBlock each, all switched off
// until the route says which of them are needed.

namespace engine {
class SceneObject;
}

namespace world {

struct TilePlan;

void AddRoadBlocks(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
