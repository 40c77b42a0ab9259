#pragma once
// BundleSceneLoader: leads from one scene of the game to another. Single loads happen behind the loading screen, whose
// bar waits at one half until the scene is there; additive loads are not seen.
//
//   BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(SceneIndex::Menu));
//   co_await loader.LoadAdditiveScene(static_cast<int>(SceneIndex::MenuSurroundings), -1);
//
// Every single load leaves behind what must not reach the next scene: a held or fast time, silence, and the history of
// screens. One single load runs at a time; while it does, others wait.

#include "engine/scene/Scene.h"
#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/gameflow/SceneIndex.h"

#include <map>
#include <string>
#include <vector>

namespace engine {
class Camera;
}

namespace gameflow {

class LoadingScreen;

struct SceneEventData {
    engine::Ref<engine::Scene> Scene;
    int index = 0;
    engine::SceneLoadMode mode = engine::SceneLoadMode::Single;
};

class BundleSceneLoader : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(BundleSceneLoader, Component)

public:
    static constexpr float MinLoadingTime = 5.0f;     // seconds from 0 to 100 %
    static constexpr float StuckCloseSeconds = 60.0f; // how long the screen may stay after 100 %

    // None before the first scene.
    static engine::Ref<BundleSceneLoader> GetInstance() { return _instance; }
    // Makes the one that outlives all scenes, once.
    static void Create();

    // --- Loading. `id` is a key of one's own for the scene; -1 takes its index ---

    engine::Task<> LoadSingleScene(int sceneIndex, int id = -1);
    engine::Task<> LoadAdditiveScene(int sceneIndex, int id = -1);
    engine::Task<> UnloadScene(int sceneIndex, int id = -1);
    engine::Task<> UnloadAllAdditiveScenes(); // last first

    engine::Event<> OnLoadingStart;
    engine::Event<const SceneEventData&> OnLoadingComplete; // not for a load that failed

    // --- The loading screen ---

    // Shows it before there is anything to load. `seconds` are left of the bar's five.
    void FakeLoading(float seconds);
    // Ends that when nobody loads anything here after all.
    void GiveUpFakeLoading();
    void Close();
    // Off: the screen stays until Close. Its bar comes nearer and nearer to 100 % meanwhile.
    void ToggleAutoClose(bool isOn);
    void RevealCamerasBehindScreen();
    void PauseTextureCameraWhileLoading(engine::Ref<engine::Camera> camera);
    bool IsLoadingScreenOpen() const;
    // Whether the least time that the screen shows has passed.
    bool IsMinimumTimeOver() const { return _timer <= 0.0f; }

    engine::Event<float> OnSceneLoading;   // the share of that time, each frame while it runs or waits
    engine::Event<> onLoadingScreenClosed; // once for each time that it opens: when that time is over

    void ManagedUpdate(float deltaTime) override;

    engine::Ref<LoadingScreen> loadingPanel;
    FIELDS(loadingPanel)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenQuitting();
    void ShowProgress();
    void MoveBar(float seconds);
    void FinishLoading();
    void ReportClosed();
    void WatchForStuckScreen(float seconds);
    void OpenFor(int sceneIndex);
    engine::Task<bool> LoadScene(int sceneIndex, engine::SceneLoadMode mode, int id);
    void Note(engine::Ref<engine::Scene> scene, engine::SceneLoadMode mode, int id);

    float _timer = 0.0f; // seconds until the least time is over
    float _barShare = 0.0f;
    bool _isLoading = false;
    bool _isClosingReported = false; // since it was opened
    bool _isSingleLoadRunning = false;
    int _singleLoadIndex = -1;                               // of the last one that began
    float _stuckCloseIn = -1.0f;                             // seconds; below 0 is off
    std::map<int, engine::Ref<engine::Scene>> _loadedScenes; // by id or index
    std::vector<int> _loadedSubScenes;                       // the keys of additive ones, in the order of loading

    static inline engine::Ref<BundleSceneLoader> _instance;
};

} // namespace gameflow
