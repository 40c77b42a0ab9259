#include "game/world/streaming/AssignedTerrainInfo.h"

namespace world {

COMPONENT_CODE(AssignedTerrainInfo)

} // namespace world
