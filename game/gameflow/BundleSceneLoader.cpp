#include "game/gameflow/BundleSceneLoader.h"

#include "engine/core/Log.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(BundleSceneLoader)

void BundleSceneLoader::Create() {
    Log::Info("BundleSceneLoader is a stand-in: scenes change without a loading screen.");
    foundation::MakePersistentService<BundleSceneLoader>("BundleSceneLoader");
}

void BundleSceneLoader::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
}

Task<> BundleSceneLoader::LoadSingleScene(int sceneIndex, int /*id*/) {
    foundation::GameDebug::Log("Request to load scene with index: " + std::to_string(sceneIndex));
    const std::shared_ptr<SceneLoad> load = Scenes::Load(sceneIndex);
    co_await load->Done();
}

} // namespace gameflow
