#include "game/gameflow/loading/BootScene.h"

#include "engine/assets/Resources.h"
#include "engine/render/Camera.h"
#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/loading/BootServices.h"
#include "game/gameflow/loading/LoadingScreen.h"
#include "game/rendering/FrameRateManager.h"
#include "game/world/builders/Surfaces.h"

using namespace engine;

namespace gameflow {

namespace {

class BundleSceneLoaderWrapper : public Component {
    COMPONENT(BundleSceneLoaderWrapper, Component)

private:
    static constexpr float gateOpensAt = 0.25f; // of the bar: the first pictures have been seen

    void WhenCreated() {
        BundleSceneLoader::Create();
        analytics::BootBreadcrumbs::Note("loader_ready");
        BundleSceneLoader::GetInstance()->OnSceneLoading.Add(this, [this](float share) { _loadedShare = share; });
        BundleSceneLoader::GetInstance()->FakeLoading(BundleSceneLoader::MinLoadingTime);
    }

    // The first picture shows the loading screen; what takes long comes after it, and is there when the bar needs it.
    Routine WhenStarted() {
        co_await NextFrame();
        co_await world::PaintTownAhead();
        if (Scenes::Find(static_cast<int>(SceneIndex::MenuSurroundings))) {
            Scenes::Prepare(static_cast<int>(SceneIndex::MenuSurroundings));
        }
        co_await Until([this] { return _loadedShare >= gateOpensAt; });
        co_await StartBootServices();
        BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(SceneIndex::Menu));
    }

    // A developer's command may have led to another scene before.
    void WhenDestroyed() {
        if (const Ref<BundleSceneLoader> loader = BundleSceneLoader::GetInstance()) {
            loader->GiveUpFakeLoading();
        }
    }

    float _loadedShare = 0.0f; // of the bar; made at run time
};

COMPONENT_CODE(BundleSceneLoaderWrapper)

// The weakest machines can't keep up with their screen: an even pace is worth more there.
void SetPace(SceneObject& object) {
    using foundation::DeviceTierManager;
    if (DeviceTierManager::GetRecommendedCategory() == foundation::DeviceCategory::VeryLow) {
        object.AddComponent<rendering::ZelFrameRateManager>();
    } else {
        object.AddComponent<rendering::FrameRateManager>();
    }
}

void Build(Scene& scene) {
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().clear = CameraClear::Color;
    SetPace(scene.AddObject("Frame Rate"));
    scene.AddObject("Scene Loader").AddComponent<BundleSceneLoaderWrapper>();
}

} // namespace

void RegisterBootScene() {
    LoadingScreen::RegisterPictures();
    Resources::RegisterTemplate("UI/Prefab/Scene Loader", [](SceneObject& root) {
        LoadingScreen::Build(root);
        root.AddComponent<BundleSceneLoader>().loadingPanel = root.GetComponent<LoadingScreen>();
    });
    Scenes::Register({.buildIndex = static_cast<int>(SceneIndex::Boot), .name = "boot", .build = Build});
}

} // namespace gameflow
