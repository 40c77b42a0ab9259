#pragma once
// VehicleGlassController: lets the glass of the player's bus look as it does from where the camera is.

#include "game/cameras/SimCameraLegacyBridge.h"

namespace vehicle {
class GlassReference;
}

namespace cameras {

class VehicleGlassController : public engine::Component {
    COMPONENT(VehicleGlassController, Component)

public:
    void Initialize(engine::Ref<vehicle::GlassReference> glass, ICameraControllerHelper& camera);

private:
    // Stop cameras and the like stand on either side: there the glass stays as it was.
    void UpdateGlassMaterial(CameraAngleEnum angle);

    engine::Ref<vehicle::GlassReference> _glassReference;
};

} // namespace cameras
