#include "game/world/streaming/AdditiveSceneBounds.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace world {

using engine::Ref;
using engine::Scene;
using engine::SceneObject;
using engine::Scenes;
using Code = AdditiveLoadOperationCode;
using LoadState = AdditiveLoadSceneState;

COMPONENT_CODE(CustomBounds)
COMPONENT_CODE(AdditiveSceneBounds)

Code AdditiveSceneBounds::LoadSceneIfPossible() {
    if (_additiveLoadSceneState == LoadState::Unloading && _unloadTimer > 0.0f) {
        _additiveLoadSceneState = LoadState::Loaded; // it hadn't begun to go
        return Code::None;
    }
    if (_additiveLoadSceneState != LoadState::NotLoaded || _sceneIndex < 0) {
        return Code::None;
    }
    BeginLoad();
    return Code::Load;
}

void AdditiveSceneBounds::BeginLoad() {
    OnSceneLoading.Raise();
    _additiveLoadSceneState = LoadState::Loading;
    _load = Scenes::Load(_sceneIndex, engine::SceneLoadMode::Additive);
    _load->OnBuilt.Add(this, &AdditiveSceneBounds::PrepareScene);
    _load->OnCompleted.Add(this, [this](Ref<Scene> scene) { StartRoutine(FinishLoad(scene)); });
}

void AdditiveSceneBounds::PrepareScene(Scene& scene) {
    OnSceneBuilt.Raise(scene, *this);
    _parts.clear();
    for (SceneObject* root : scene.GetRootObjects()) {
        const engine::Pieces parts = engine::PutToSleep(*root);
        _parts.insert(_parts.end(), parts.begin(), parts.end());
    }
}

engine::Routine AdditiveSceneBounds::FinishLoad(Ref<Scene> scene) {
    _load.reset();
    _scene = scene;
    if (scene) {
        co_await engine::NextFrame(); // this one has had the scene enter the world
        if (dress) {
            const engine::Pieces dressing = co_await dress(*scene);
            _parts.insert(_parts.end(), dressing.begin(), dressing.end());
        }
        OnSceneWaking.Raise(*this);
        co_await engine::Wake(_parts);
        _additiveLoadSceneState = LoadState::Loaded;
        OnSceneLoaded.Raise(*scene, *this);
        co_return;
    }
    engine::Log::Error("[AdditiveSceneBounds] the scene " + std::to_string(_sceneIndex) +
                       " can't be loaded: " + GetObject().GetName() + " stays empty");
    _additiveLoadSceneState = LoadState::NotLoaded;
    OnSceneUnloaded.Raise(std::exchange(_sceneIndex, -1), *this); // nobody shall ask for it again
}

Code AdditiveSceneBounds::UnloadSceneIfPossible() {
    if (_additiveLoadSceneState == LoadState::Loaded) {
        _additiveLoadSceneState = LoadState::Unloading;
        _unloadTimer = MAX_UNLOAD_TIME;
    }
    return _additiveLoadSceneState == LoadState::Unloading ? CountDown() : Code::None;
}

Code AdditiveSceneBounds::CountDown() {
    if (_unloadTimer <= 0.0f) {
        return Code::None; // it is on its way
    }
    _unloadTimer -= engine::Time::GetDelta();
    if (_unloadTimer > 0.0f) {
        return Code::None;
    }
    StartRoutine(Unload());
    return Code::Unload;
}

engine::Routine AdditiveSceneBounds::Unload() {
    OnPreSceneUnload.Raise(*_scene, *this);
    co_await engine::Remove(_parts);
    co_await Scenes::Unload(*_scene)->Done();
    _additiveLoadSceneState = LoadState::NotLoaded;
    OnSceneUnloaded.Raise(_sceneIndex, *this);
}

// Whoever streams may go before his tiles: they must not stay behind.
void AdditiveSceneBounds::WhenDestroyed() {
    const auto unload = [](Ref<Scene> scene) {
        if (scene) {
            Scenes::Unload(*scene);
        }
    };
    if (_load) {
        _load->OnCompleted.Add(unload);
    }
    unload(_scene);
}

} // namespace world
