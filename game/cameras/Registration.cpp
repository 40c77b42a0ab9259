#include "game/foundation/Registration.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/cameras/RideCamera.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCinematicAnchor.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"

namespace cameras {

// Only the map's own camera sees what is drawn on it.
static void HideMapFromCameras() {
    engine::Camera::usualMask = engine::allLayers & ~foundation::MaskOf({foundation::Layer::Minimap});
}

static void AnswerViewButton() {
    [[maybe_unused]] static const engine::Token listener =
        vehicle::OnRideHudMade.Add([](const vehicle::HudPlaces& places) {
            places.hud.OnViewClicked.Add(&places.hud, [] {
                if (const auto camera = engine::Scenes::FindFirst<SimCameraLegacyBridge>()) {
                    camera->SetNextCameraAngle();
                }
            });
        });
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(HideMapFromCameras), STEP(AddConsoleCommands), STEP(SimCinematicAnchor::StandAtLandmarks),
                       STEP(AnswerViewButton)},
};

} // namespace cameras
