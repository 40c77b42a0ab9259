#pragma once
// PermissionCheckingStatus: whether downloads may be kept on this machine. A phone asks its owner. A desktop doesn't:
// the answer is whether the player's data folder can be written.

#include "engine/scene/Component.h"

namespace devtools {

GAME_ENUM(FolderPermissionType, int, Permission_Denied, Permission_Denied_NotAsk, Permission_Granted)

class PermissionCheckingStatus : public engine::Component {
    COMPONENT(PermissionCheckingStatus, Component)

public:
    engine::Event<FolderPermissionType> permissionStatusCallBack;
    FIELDS(permissionStatusCallBack)

    // A refusal also comes by the event.
    bool PermissionAskingMethod();
    // Where its owner can change it: the folder itself.
    static void OpenSetting();
};

} // namespace devtools
