#include "game/vehicle/collisions/VehicleCollisionHandler.h"

namespace vehicle {

COMPONENT_CODE(VehicleCollisionHandler)

} // namespace vehicle
