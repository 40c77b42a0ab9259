#pragma once
// TileSets: the tiles of the catalogue, by what they are. A new one is a function in one of these files and its name in
// the list at the file's end.

#include "game/world/tiles/TileDescription.h"

#include <vector>

namespace world {

std::vector<TileDescription> DescribeHighways(); // and the land around them
std::vector<TileDescription> DescribeRestStops();
std::vector<TileDescription> DescribeTowns();
std::vector<TileDescription> DescribeMountainRoads();
std::vector<TileDescription> DescribeScenicRoads();

// Where roads leave a tile.
namespace exits {
inline constexpr engine::Vector2 top{0, tileReach};
inline constexpr engine::Vector2 bottom{0, -tileReach};
inline constexpr engine::Vector2 right{tileReach, 0};
inline constexpr engine::Vector2 left{-tileReach, 0};
} // namespace exits

// A fuel station with a mechanic for each way, with their middles at these distances. Both lie at the same end of the
// road: who comes to the other one has some way without any, and the tile looks different from both sides.
std::vector<TileForecourt> PutStations(float left, float right);

} // namespace world
