#include "game/foundation/Registration.h"
#include "game/vehicle/BusSounds.h"

namespace vehicle {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBusSounds)},
};

} // namespace vehicle
