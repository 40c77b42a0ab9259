#include "game/foundation/Registration.h"
#include "game/devtools/buses/BusesScene.h"
#include "game/devtools/route/RideDriver.h"
#include "game/devtools/route/RouteScene.h"

namespace devtools {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBusesScene), STEP(RegisterRouteScene), STEP(AddRideDriverCommand)},
};

} // namespace devtools
