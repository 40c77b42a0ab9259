#include "game/world/dressing/MapItemHolders.h"

namespace world {

COMPONENT_CODE(MapItemHolderBase)
COMPONENT_CODE(BuildingHolder)
COMPONENT_CODE(TreeHolder)
COMPONENT_CODE(PropsHolder)
COMPONENT_CODE(MapItemHolderReference)

} // namespace world
