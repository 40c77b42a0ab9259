#include "game/foundation/Registration.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/RideScene.h"
#include "game/gameflow/loading/BootScene.h"
#include "game/gameflow/ride/PauseSystem.h"

namespace gameflow {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBootScene), STEP(RegisterRideScene)},
    .afterFirstScene = {STEP(BundleSceneLoader::Create)},
    .channels = {foundation::CallOnRaise<foundation::GameEventSO, &PauseSystem::OnPauseButtonClicked>(
        "Events/Ride/Pause")},
};

} // namespace gameflow
