#include "game/gameflow/ride/RideTraffic.h"

namespace gameflow {

COMPONENT_CODE(RideTraffic)

} // namespace gameflow
