#include "game/gameflow/ride/PauseSystem.h"

#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/RideTime.h"

namespace gameflow {

COMPONENT_CODE(PauseSystem)

void PauseSystem::Pause() { GetRide().time->Hold(TimeHold::Pause); }

void PauseSystem::Resume() { GetRide().time->Release(TimeHold::Pause); }

void PauseSystem::OnPauseButtonClicked() { IsPaused() ? Resume() : Pause(); }

bool PauseSystem::IsPaused() const { return GetRide().time->IsHeldFor(TimeHold::Pause); }

static void LeaveFor(SceneIndex scene) {
    BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(scene), -1);
}

void PauseSystem::Reload() {
    GetRide()._gameData->RestartRide();
    LeaveFor(SceneIndex::Ride);
}

void PauseSystem::Exit() { LeaveFor(SceneIndex::Menu); }

} // namespace gameflow
