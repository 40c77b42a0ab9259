#include "game/gameflow/ride/GpsSystem.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"

namespace gameflow {

COMPONENT_CODE(GpsSystem)

void GpsSystem::RefreshDestinationAndExtendRoute() { GetRide().destination->UpdateDestination(); }

} // namespace gameflow
