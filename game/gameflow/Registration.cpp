#include "game/foundation/Registration.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"

namespace gameflow {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(GameManager::AnnounceStandIn)},
    .afterFirstScene = {STEP(BundleSceneLoader::Create)},
};

} // namespace gameflow
