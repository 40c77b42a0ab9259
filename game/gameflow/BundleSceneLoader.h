#pragma once
// BundleSceneLoader: leads from one of the game's scenes to another. Only stands in for that: it shows no loading
// screen.

#include "engine/scene/Scene.h"
#include "game/gameflow/SceneIndex.h"

namespace gameflow {

class BundleSceneLoader : public engine::Component {
    COMPONENT(BundleSceneLoader, Component)

public:
    static engine::Ref<BundleSceneLoader> GetInstance() { return _instance; }
    static void Create();

    // `id` is for the loading screen.
    engine::Task<> LoadSingleScene(int sceneIndex, int id);

private:
    void WhenCreated();

    static inline engine::Ref<BundleSceneLoader> _instance;
};

} // namespace gameflow
