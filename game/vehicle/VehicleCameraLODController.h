#pragma once
// VehicleCameraLODController: shows the details of a bus only in the views that come near enough to see them.

#include "game/vehicle/CameraAngles.h"

#include <memory>
#include <vector>

namespace vehicle {

struct LODData {
    std::vector<engine::Ref<engine::SceneObject>> detailObjects;
    std::vector<CameraAngleEnum> _cameraAngles; // in which they show

    void EnableDisableDetailObjects(bool active) const;
    bool CanSwitch(CameraAngleEnum angle) const;
    void RemoveNull();

    RECORD(LODData, detailObjects, _cameraAngles)
};

class VehicleCameraLODController : public engine::Component {
    COMPONENT(VehicleCameraLODController, Component)

public:
    void OnCameraChanged(CameraAngleEnum angle);
    // Tries an angle out while a bus is being made.
    void PreviewCull() { OnCameraChanged(_cameraAngleEnum); }
    void RemoveNull();

    std::vector<std::shared_ptr<LODData>> _lodDatas;

    FIELDS(_lodDatas, _cameraAngleEnum)

private:
    CameraAngleEnum _cameraAngleEnum = CameraAngleEnum::Cabin;
};

} // namespace vehicle
