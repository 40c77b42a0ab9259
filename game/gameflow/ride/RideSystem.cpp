/*
 * Holds only the component macro; the hooks' empty defaults are in the header.
 */
#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

COMPONENT_CODE(RideSystem)

} // namespace gameflow
