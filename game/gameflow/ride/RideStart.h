#pragma once
// The tile on which a ride begins: in its first city, or, when it is gone on with, where its bus was left.

#include <string>
#include <vector>

namespace world {
struct TerrainGenData;
}

namespace gameflow {

class GameData;
class GameManager;

// Marks it, and the ride as resumed if it is. Returns how many tiles match; it should be one.
int FlagInitialTerrain(GameManager& ride, std::vector<world::TerrainGenData>& route);

std::string DescribeInitialTerrain(const GameData& ride); // what was looked for

} // namespace gameflow
