/*
 * Registers the bootstrap component, whose own logic stands in the header.
 */
#include "game/ai_vehicles/stops/InHouseBusBridgeBootstrap.h"

namespace ai_vehicles {

COMPONENT_CODE(InHouseBusBridgeBootstrap)

} // namespace ai_vehicles
