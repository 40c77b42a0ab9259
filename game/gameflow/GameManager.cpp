#include "game/gameflow/GameManager.h"

#include "engine/core/Log.h"
#include "game/cameras/SimCameraLegacyBridge.h"

namespace gameflow {

COMPONENT_CODE(GameManager)

static engine::Ref<GameManager> instance;

void GameManager::AnnounceStandIn() {
    engine::Log::Info("GameManager is a stand-in: it knows the state of a ride and leads none.");
}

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
