#include "game/foundation/Registration.h"
#include "engine/render/Camera.h"
#include "game/cameras/RideCamera.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCinematicAnchor.h"
#include "game/foundation/Layers.h"

namespace cameras {

// Only the map's own camera sees what is drawn on it.
static void HideMapFromCameras() {
    engine::Camera::usualMask = engine::allLayers & ~foundation::MaskOf({foundation::Layer::Minimap});
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(HideMapFromCameras), STEP(AddConsoleCommands), STEP(SimCinematicAnchor::StandAtLandmarks)},
    .channels = {foundation::CallOnRaise<foundation::GameEventSO, &SimCameraLegacyBridge::SetNextCameraAngle>(
        "Events/Ride/View")},
};

} // namespace cameras
