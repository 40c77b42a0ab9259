/*
 * Switches groups of detail objects on and off with the camera's angle. A change of angle hides
 * the objects of all groups and then shows those whose group lists the new angle, so a group
 * without angles stays hidden.
 */
#include "game/vehicle/VehicleCameraLODController.h"

#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

namespace vehicle {

COMPONENT_CODE(VehicleCameraLODController)

void LODData::EnableDisableDetailObjects(bool active) const {
    for (const engine::Ref<engine::SceneObject>& object : detailObjects) {
        if (object) {
            object->SetActive(active);
        }
    }
}

bool LODData::CanSwitch(CameraAngleEnum angle) const {
    return std::ranges::find(_cameraAngles, angle) != _cameraAngles.end();
}

// Drops references to objects that are gone. The group stays, even when it ends up empty.
void LODData::RemoveNull() {
    std::erase_if(detailObjects, [](const engine::Ref<engine::SceneObject>& object) { return !object; });
}

void VehicleCameraLODController::OnCameraChanged(CameraAngleEnum angle) {
    // Hiding has to be finished before anything is shown. In one pass, an object shown by the
    // first group would be hidden again by a second one that doesn't list the angle.
    for (const std::shared_ptr<LODData>& group : _lodDatas) {
        if (!group) {
            foundation::GameDebug::LogError(
                "[VehicleCameraLODController]:::LOD Data is not assigned in the inspector and "
                "has missing Elements.");
            continue;
        }
        group->EnableDisableDetailObjects(false);
    }
    for (const std::shared_ptr<LODData>& group : _lodDatas) { // an object may stand in several groups
        if (group && group->CanSwitch(angle)) {
            group->EnableDisableDetailObjects(true);
        }
    }
}

void VehicleCameraLODController::RemoveNull() {
    for (const std::shared_ptr<LODData>& group : _lodDatas) {
        if (group) {
            group->RemoveNull();
        }
    }
}

} // namespace vehicle
