#include "game/gameflow/GameManager.h"

#include "game/cameras/SimCameraLegacyBridge.h"

namespace gameflow {

COMPONENT_CODE(GameManager)

static engine::Ref<GameManager> instance;

engine::Ref<GameManager> GameManager::GetInstance() { return instance; }

void GameManager::WhenCreated() {
    if (instance) {
        GetObject().Destroy();
        return;
    }
    instance = this;
}

void GameManager::SetCutsceneCamera(bool on) {
    if (rideCamera) {
        rideCamera->ToggleCameraFollow(!on);
    }
}

} // namespace gameflow
