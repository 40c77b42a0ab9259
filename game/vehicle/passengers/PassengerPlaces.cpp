/*
 * Needs no code beyond the component macro, as the places are plain data.
 */
#include "game/vehicle/passengers/PassengerPlaces.h"

namespace vehicle {

COMPONENT_CODE(PassengerPlaces)

} // namespace vehicle
