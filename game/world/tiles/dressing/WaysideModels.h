#pragma once
// WaysideModels: all that builders/waysides makes, ready to be placed.

#include "game/world/builders/ModelAsset.h"

#include <map>
#include <string>
#include <vector>

namespace world {

// By path, as DressingModels keeps them.
std::map<std::string, std::vector<ModelAsset>, std::less<>> MakeWaysideModels();

} // namespace world
