#include "game/world/streaming/TerrainRoot.h"

namespace world {

COMPONENT_CODE(TerrainRoot)
COMPONENT_CODE(TerrainIDMarker)

} // namespace world
