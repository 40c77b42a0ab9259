#include "game/world/tiles/markers/TileBoard.h"

namespace world {

COMPONENT_CODE(TileBoard)

} // namespace world
