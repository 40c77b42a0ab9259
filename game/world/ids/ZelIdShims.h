#pragma once
// ZelIdShims: from the numbers and texts of saved games and data files to the ids of the world, and back.

#include "game/world/ids/WorldIds.h"
#include "game/world/regions/RegionSO.h"

#include <string>
#include <string_view>
#include <vector>

namespace world::ZelIdShims {

// By name, or a number as a text. What is neither gives None.
TerrainID ToTerrainID(std::string_view id);
TerrainPrefabID ToTerrainPrefabID(std::string_view id);

// The name, or the number where there is none. None is empty as a place, and "None" as a shape.
std::string ToIdString(TerrainID id);
std::string ToIdString(TerrainPrefabID id);

bool TryGetCityID(const AreaTypeData& area, CityID& cityID);
std::vector<CityID> GetCitiesOfTheStates(RegionSO& regions, int stateID);
bool TryGetCitiesOfTheRegion(RegionSO& regions, RegionType region, std::vector<CityID>& cityIDs);

} // namespace world::ZelIdShims
