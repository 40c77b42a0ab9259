#include "game/cameras/VehicleGlassController.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/GlassReference.h"

namespace cameras {

COMPONENT_CODE(VehicleGlassController)

void VehicleGlassController::Initialize(engine::Ref<vehicle::GlassReference> glass, ICameraControllerHelper& camera) {
    if (!glass || glass->glass.empty()) {
        foundation::GameDebug::LogError("[VehicleGlassController] The bus has no glass.");
        return;
    }
    _glassReference = glass;
    ICameraControllerHelper::CameraChangedEvent listeners = camera.GetOnCameraChanged();
    listeners.Add(this, &VehicleGlassController::UpdateGlassMaterial);
    camera.SetOnCameraChanged(std::move(listeners));
    UpdateGlassMaterial(camera.GetCurrentCameraAngle());
}

void VehicleGlassController::UpdateGlassMaterial(CameraAngleEnum angle) {
    switch (angle) {
    case CameraAngleEnum::Orbit:
    case CameraAngleEnum::Follow:
        _glassReference->ShowFromOutside();
        break;
    case CameraAngleEnum::Cabin:
    case CameraAngleEnum::PassengerView:
    case CameraAngleEnum::InteriorCamView:
    case CameraAngleEnum::DriverSeatView:
        _glassReference->ShowFromInside();
        break;
    default:
        break;
    }
}

} // namespace cameras
