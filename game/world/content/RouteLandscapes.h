#pragma once
// RouteLandscapes: what the country is like along a route. Towns lie in the land of their city, and highways
// between two landscapes in the one between them, unless their tile shows a certain one.

#include "game/world/content/GOModifierInputGenerator.h"

#include <vector>

namespace world {

// One for each tile, in the order of the route.
std::vector<TerrainPresetType> FindLandscapes(const std::vector<GOInputGeneratorInitalizationData>& tiles,
                                              RegionSO& regions, const ResourceTableInfo& tables,
                                              const EnvironmentPresetInfo& landscapes);

} // namespace world
