/*
 * Probes the data folder with access() for write permission alone, and opens it for its owner; a
 * success is told just by the return value, without an event.
 */
#include "game/devtools/bundles/PermissionCheckingStatus.h"

#include "engine/core/Files.h"
#include "engine/device/Device.h"

#include <unistd.h>

namespace devtools {

COMPONENT_CODE(PermissionCheckingStatus)

bool PermissionCheckingStatus::PermissionAskingMethod() {
    const bool isGranted = access(engine::Files::GetDataFolder().c_str(), W_OK) == 0;
    if (!isGranted) {
        permissionStatusCallBack.Raise(FolderPermissionType::Permission_Denied);
    }
    return isGranted;
}

void PermissionCheckingStatus::OpenSetting() { engine::Device::OpenFile(engine::Files::GetDataFolder()); }

} // namespace devtools
