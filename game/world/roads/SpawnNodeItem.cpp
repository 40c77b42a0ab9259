#include "game/world/roads/SpawnNodeItem.h"

namespace world {

COMPONENT_CODE(SpawnNodeItem)

} // namespace world
