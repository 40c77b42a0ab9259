#include "game/gameflow/BundleSceneLoader.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "engine/text/TextShaper.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/loading/LoadingScreen.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

#include <malloc.h>

#include <algorithm>
#include <cmath>
#include <limits>

using namespace engine;
using foundation::GameDebug;
using foundation::ManagedUpdateHub;

namespace gameflow {

COMPONENT_CODE(BundleSceneLoader)

static constexpr const char* SCENE_LOADER_OBJECT_PATH = "UI/Prefab/Scene Loader";
static constexpr float revealBefore = 0.4f; // seconds before the end, as a scene's first pictures take longest
static constexpr float waitingAt = BundleSceneLoader::MinLoadingTime / 2; // the bar's timer until the scene is there

// --- Life ---

// What the last scene took, and loading the new one: some 20 MB, scattered over the heap.
static void GiveMemoryBack() {
    TextShaper::ForgetWords();
    engine::detail::ForgetGoneObjects();
    malloc_trim(0);
}

void BundleSceneLoader::Create() {
    if (_instance) {
        return;
    }
    SceneObject& object = Instantiate(*Resources::LoadTemplate(SCENE_LOADER_OBJECT_PATH));
    Scenes::KeepAcrossLoads(object);
}

void BundleSceneLoader::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    Scenes::OnAllUnloaded.Add(this, [] { GiveMemoryBack(); });
}

void BundleSceneLoader::WhenEnabled() { ManagedUpdateHub::Register(this); }

void BundleSceneLoader::WhenDisabled() { ManagedUpdateHub::Unregister(this); }

// --- The loading screen ---

void BundleSceneLoader::FakeLoading(float seconds) {
    _timer = seconds;
    _isLoading = true;
    _isClosingReported = false;
    loadingPanel->SetTitle(career::PlayerData::Instance()->companyName);
    loadingPanel->OpenLoadingScreen();
    ShowProgress();
}

void BundleSceneLoader::WhenQuitting() {
    const bool isRide = _singleLoadIndex == static_cast<int>(SceneIndex::Ride);
    if (isRide && IsLoadingScreenOpen()) {
        RideLoadGuard::Leave(); // else the next rides would do without rain
    }
}

void BundleSceneLoader::GiveUpFakeLoading() {
    if (!_isSingleLoadRunning) {
        _isLoading = false;
        _timer = 0.0f;
        Close();
    }
}

void BundleSceneLoader::Close() {
    _stuckCloseIn = -1.0f;
    ReportClosed();
    loadingPanel->CloseLoadingScreen();
}

void BundleSceneLoader::ReportClosed() {
    if (!std::exchange(_isClosingReported, true)) {
        onLoadingScreenClosed.Raise();
    }
}

void BundleSceneLoader::ToggleAutoClose(bool isOn) { loadingPanel->AutoCloseAfterLoading = isOn; }

void BundleSceneLoader::RevealCamerasBehindScreen() { loadingPanel->RevealCamerasBehindScreen(); }

void BundleSceneLoader::PauseTextureCameraWhileLoading(Ref<Camera> camera) { loadingPanel->PauseTextureCamera(camera); }

bool BundleSceneLoader::IsLoadingScreenOpen() const { return loadingPanel && loadingPanel->IsOpen(); }

void BundleSceneLoader::ManagedUpdate(float /*deltaTime*/) {
    const float seconds = std::min(Time::GetUnscaledDelta(), Time::longestFrame);
    WatchForStuckScreen(seconds);
    MoveBar(seconds);
    if (_isLoading) {
        _timer = _timer > waitingAt ? _timer - seconds : _timer;
        ShowProgress();
    } else if (_timer > 0.0f) {
        _timer -= seconds;
        ShowProgress();
        if (_timer < revealBefore && loadingPanel->AutoCloseAfterLoading) {
            loadingPanel->RevealCamerasBehindScreen();
        }
        if (_timer <= 0.0f && !Renderer::IsWhole()) {
            _timer = std::numeric_limits<float>::min(); // nobody sees half a scene
        }
        if (_timer <= 0.0f) {
            FinishLoading();
        }
    }
}

void BundleSceneLoader::ShowProgress() {
    const float share = Clamp01((MinLoadingTime - _timer) / MinLoadingTime);
    if (_isLoading || loadingPanel->AutoCloseAfterLoading) {
        _barShare = share;
        loadingPanel->UpdateFillBar(_barShare);
    }
    OnSceneLoading.Raise(share);
}

// Nobody knows how long a scene takes that closes the screen itself: the bar never stands, and is never at its end.
void BundleSceneLoader::MoveBar(float seconds) {
    constexpr float pace = 5.0f; // seconds in which two thirds of the rest are done
    if (!_isLoading && !loadingPanel->AutoCloseAfterLoading && IsLoadingScreenOpen()) {
        _barShare += (1.0f - _barShare) * (1.0f - std::exp(-seconds / pace));
        loadingPanel->UpdateFillBar(_barShare);
    }
}

void BundleSceneLoader::FinishLoading() {
    GiveMemoryBack(); // while nobody sees that it takes a moment
    if (!loadingPanel->AutoCloseAfterLoading) {
        _stuckCloseIn = StuckCloseSeconds;
    }
    ReportClosed();
    loadingPanel->AutoClose();
}

// Whoever was to close the screen may have failed.
void BundleSceneLoader::WatchForStuckScreen(float seconds) {
    if (_stuckCloseIn <= 0.0f) {
        return;
    }
    _stuckCloseIn -= seconds;
    if (_stuckCloseIn > 0.0f) {
        return;
    }
    _stuckCloseIn = -1.0f;
    if (IsLoadingScreenOpen()) {
        Log::Error(Format("[BundleSceneLoader] Loading screen still up {0}s after 100% — forcing it closed.",
                          StuckCloseSeconds));
        ToggleAutoClose(true);
        Close();
    }
}

// --- Loading ---

// What the last scene did to the whole game ends with it.
static void ForgetLastScene() {
    Time::SetScale(1.0f);
    vehicle::GameAudioVolume::SetSuppressed(false);
    for (const Ref<ui::CanvasScreenControllerSO>& controller :
         Resources::LoadAll<ui::CanvasScreenControllerSO>("UI/Controllers")) {
        controller->ClearHistory();
    }
}

// "Chennai – Salem"
static std::string NameRide() {
    const PlayableRouteData& route = GameData::Load()->playableRouteData;
    if (!route.IsRouteSetFromSourceToDestination()) {
        return {};
    }
    career::CityInfoData from;
    career::CityInfoData to;
    const career::CityInfo& cities = career::CityInfo::Get();
    const bool areKnown = cities.TryGetCityInfo(route.source, from) && cities.TryGetCityInfo(route.destination, to);
    return areKnown ? from.cityName + " – " + to.cityName : "";
}

void BundleSceneLoader::OpenFor(int sceneIndex) {
    const bool isRide = sceneIndex == static_cast<int>(SceneIndex::Ride);
    loadingPanel->SetTitle(isRide ? NameRide() : career::PlayerData::Instance()->companyName);
    ToggleAutoClose(true); // until the new scene wants to close it itself
    loadingPanel->OpenLoadingScreen();
    if (isRide) {
        RideLoadGuard::Begin();
    }
    if (!_isLoading) {
        _timer = MinLoadingTime;
        _isLoading = true;
        ShowProgress(); // or the first picture has the last ride's
    }
    _isClosingReported = false;
    _stuckCloseIn = -1.0f;
}

Task<> BundleSceneLoader::LoadSingleScene(int sceneIndex, int id) {
    GameDebug::Log("Request to load scene with index: " + std::to_string(sceneIndex));
    if (!Scenes::Find(sceneIndex)) {
        Log::Error(Format("[BundleSceneLoader] There is no scene with index {0}.", sceneIndex));
        co_return;
    }
    const bool isOnTheWay = _isSingleLoadRunning && _singleLoadIndex == sceneIndex;
    co_await Until([this] { return !_isSingleLoadRunning; });
    if (isOnTheWay) {
        co_return; // two buttons lead there, and both were pressed
    }
    _isSingleLoadRunning = true;
    _singleLoadIndex = sceneIndex;
    OpenFor(sceneIndex);
    const bool isThere = co_await LoadScene(sceneIndex, SceneLoadMode::Single, id);
    _isSingleLoadRunning = false;
    _isLoading = false;
    if (!isThere && sceneIndex != static_cast<int>(SceneIndex::Menu)) {
        co_await LoadSingleScene(static_cast<int>(SceneIndex::Menu)); // better than a world with nothing in it
    }
}

Task<> BundleSceneLoader::LoadAdditiveScene(int sceneIndex, int id) {
    GameDebug::Log("Request to load additive scene with index: " + std::to_string(sceneIndex));
    co_await LoadScene(sceneIndex, SceneLoadMode::Additive, id);
}

// Whether the scene is there. A listener that fails must not end this: no scene could be loaded any more.
Task<bool> BundleSceneLoader::LoadScene(int sceneIndex, SceneLoadMode mode, int id) {
    Guarded("a listener to the start of a load", [this] { OnLoadingStart.Raise(); });
    const std::shared_ptr<SceneLoad> load = Scenes::Load(sceneIndex, mode);
    if (mode == SceneLoadMode::Single) {
        load->OnBuilt.Add(this, [](Scene&) { ForgetLastScene(); });
    }
    co_await load->Done();
    if (!load->scene) {
        co_return false;
    }
    if (mode == SceneLoadMode::Single && sceneIndex == static_cast<int>(SceneIndex::Ride)) {
        RideLoadTiming::Mark(ridePhase::sceneLoaded);
    }
    Note(load->scene, mode, id);
    Guarded("a listener to the end of a load", [&] { OnLoadingComplete.Raise({load->scene, sceneIndex, mode}); });
    co_return true;
}

void BundleSceneLoader::Note(Ref<Scene> scene, SceneLoadMode mode, int id) {
    const int key = id == -1 ? scene->GetBuildIndex() : id;
    std::erase_if(_loadedScenes, [](const auto& entry) { return !entry.second; }); // went with the last single load
    if (mode == SceneLoadMode::Single) {
        _loadedSubScenes.clear();
    } else {
        _loadedSubScenes.push_back(key);
    }
    _loadedScenes.emplace(key, scene);
}

Task<> BundleSceneLoader::UnloadScene(int sceneIndex, int id) {
    auto found = _loadedScenes.find(id);
    found = found != _loadedScenes.end() ? found : _loadedScenes.find(sceneIndex);
    if (found == _loadedScenes.end() || !found->second) {
        GameDebug::LogError("Scene with index " + std::to_string(sceneIndex) + " not found in loaded scenes.");
        co_return;
    }
    const std::shared_ptr<SceneLoad> unload = Scenes::Unload(*found->second);
    if (const auto sub = std::ranges::find(_loadedSubScenes, found->first); sub != _loadedSubScenes.end()) {
        _loadedSubScenes.erase(sub);
    }
    _loadedScenes.erase(found);
    co_await unload->Done();
}

Task<> BundleSceneLoader::UnloadAllAdditiveScenes() {
    while (!_loadedSubScenes.empty()) {
        const int key = _loadedSubScenes.back();
        _loadedSubScenes.pop_back();
        co_await UnloadScene(key, key);
    }
}

} // namespace gameflow
