#include "game/foundation/Registration.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/facilities/stops/StandBuilder.h"

namespace facilities {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(BusPassengerBridge::FitPlayerBuses), STEP(RegisterStands)},
};

} // namespace facilities
