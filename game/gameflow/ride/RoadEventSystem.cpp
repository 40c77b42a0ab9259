#include "game/gameflow/ride/RoadEventSystem.h"

namespace gameflow {

COMPONENT_CODE(RoadEventSystem)

} // namespace gameflow
