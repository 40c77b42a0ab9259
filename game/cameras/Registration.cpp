#include "game/foundation/Registration.h"
#include "game/cameras/LookAround.h"
#include "game/cameras/RideCamera.h"
#include "game/cameras/SimCameraLegacyBridge.h"

namespace cameras {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AddConsoleCommands), STEP(LookAround::AnnounceStandIn)},
    .channels = {foundation::CallOnRaise<foundation::GameEventSO, &SimCameraLegacyBridge::SetNextCameraAngle>(
        "Events/Ride/View")},
};

} // namespace cameras
