#include "game/foundation/Registration.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/RideScene.h"
#include "game/gameflow/loading/BootScene.h"

namespace gameflow {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBootScene), STEP(RegisterRideScene)},
    .afterFirstScene = {STEP(BundleSceneLoader::Create)},
};

} // namespace gameflow
