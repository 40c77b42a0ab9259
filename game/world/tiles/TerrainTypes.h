#pragma once
// What kinds of tiles there are, and how their roads meet those of neighbours.

#include "engine/core/Enum.h"

namespace world {

// None is land without roads.
GAME_ENUM(TerrainType, int, CityLarge, Highway, CityMedium, CitySmall, CityInHill, None)

// A side of a tile: Top is z forward, Right is x. One turn by 90 degrees to the right takes each to the next.
GAME_ENUM(TerrainMergeDirection, int, Top, Right, Bottom, Left, None)

// The kind of road that leaves a tile. All tiles meet in the same section, FourLane.
GAME_ENUM(ConnectingRoadType, int, None, FourLane, SixLane, TwoLane, ConnectingHighway)

// What the country is like, see TerrainPresets.h.
GAME_ENUM(TerrainPresetType, int, Very_Green, Light_Green, Deccan, Dessert, Snow, Green, Dry, Hill_Station, Challenge,
          Coastal, Swamp)

} // namespace world
