#include "game/foundation/Registration.h"
#include "game/cameras/LookAround.h"
#include "game/cameras/RideCamera.h"

namespace cameras {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AddConsoleCommands), STEP(LookAround::AnnounceStandIn)},
};

} // namespace cameras
