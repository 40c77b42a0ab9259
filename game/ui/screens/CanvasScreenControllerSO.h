#pragma once
// CanvasScreenControllerSO: the one object through which an interface shows and hides its screens. The menu has one,
// and so has the ride.
//
//   controller->UpdateScreen(screens::store, ScreenParameter::OpenExclusive());
//   controller->GoBack();
//   const std::optional<JobFilter> filter = controller->TryGetCustomScreenData<JobFilter>(screenId);
//
// Screens are known while they are enabled. One that isn't there yet is loaded by the first request for it and put into
// its holder; one that has been closed for long is unloaded again.
//
// The operations that return a task may be ignored or awaited; they say whether anything happened. Requests that wait
// don't hold up others.

#include "game/foundation/events/RuntimeSet.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/CanvasScreenHolder.h"
#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/screens/ScreenHistory.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/ui/screens/ScreenParameter.h"

#include <functional>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

namespace ui {

class CanvasScreenAutoUnloadManager;

class CanvasScreenControllerSO : public foundation::RuntimeSet<CanvasElement> {
    DATA_ASSET(CanvasScreenControllerSO, RuntimeSet<CanvasElement>)

public:
    template <class T>
    using Ref = engine::Ref<T>;
    using ScreenId = Ref<CanvasScreenIdSO>;
    using BoolTask = engine::Task<bool>;
    using ScreenEvent = engine::Event<ScreenId>;

    // --- Settings ---

    std::vector<Ref<CanvasScreenResourceIdSO>> screenResources; // screens that can be loaded
    bool enableDebugLogs = true;
    bool enableEvents = true;
    int maxHistorySize = 20;
    bool enableAutoUnload = true;
    float unloadCheckInterval = 30.0f; // seconds of game time

    Ref<CanvasScreenIdSO> GetPopUp() const { return _popUp; }
    Ref<CanvasScreenIdSO> GetDefaultScreen() const { return defaultScreen; }
    void SetPopUp(ScreenId screenId) { _popUp = screenId; }
    void SetDefaultScreen(ScreenId screenId) { defaultScreen = screenId; }

    // What is wrong with the settings, one text for each fault.
    std::vector<std::string> ValidateConfiguration() const;

    // --- Events; parents raise none ---

    ScreenEvent OnScreenOpened; // when it begins to open
    ScreenEvent OnScreenClosed;
    ScreenEvent OnScreenLoadStarted;
    ScreenEvent OnScreenLoadCompleted;
    ScreenEvent OnScreenLoadFailed;
    ScreenEvent OnActiveScreenChanged; // with none after CloseAll

    // --- Opening and closing ---

    // Carries out the parameter's instruction. A request for a screen that isn't loaded yet gives false and is carried
    // out when it is; one for a screen that is being loaded is dropped.
    BoolTask UpdateScreen(ScreenId screenId, ScreenParameter screenParameter = ScreenParameter::Default());
    // Waits for a screen that is being loaded.
    BoolTask UpdateScreenAsync(ScreenId screenId, ScreenParameter screenParameter = ScreenParameter::Default());

    BoolTask OpenScreen(ScreenId screenId, Appear appear = Appear::None, float speed = 0.25f, ScreenData data = {});
    BoolTask OpenScreenExclusive(ScreenId screenId, Appear appear = Appear::None, float speed = 0.25f,
                                 ScreenData data = {});
    BoolTask CloseScreen(ScreenId screenId, float speed = 0.25f);
    BoolTask ToggleScreen(ScreenId screenId, Appear appear = Appear::None, float speed = 0.25f);
    BoolTask CloseAllScreens();

    // --- History ---

    // Closes a menu inside the active screen, or the screen.
    BoolTask GoBack();
    // Whether there is a way back from the active screen: menus inside it close in any case. No other way is barred.
    bool CanGoBack() const;
    // Made at run time: a tour that leads the player through screens closes it for that long.
    std::function<bool()> isWayBackOpen;
    BoolTask GoBack(int steps); // ends at the default screen
    BoolTask GoBackToDefault();
    void ClearHistory();
    // What it was opened for is done: the way back leads past it.
    void RemoveFromHistory(ScreenId screenId) { _screenHistory.Remove(screenId); }
    Ref<CanvasScreenIdSO> GetActiveScreen() const { return _activeScreen; }
    Ref<CanvasScreenIdSO> GetPreviousScreen() const { return _previousScreen; }
    int GetHistoryCount() const { return _screenHistory.GetCount(); }
    bool IsAtDefaultScreen() const { return defaultScreen && IsActiveScreenIsDefaultScreen(); }
    bool IsActiveScreenIsDefaultScreen() const { return _activeScreen == defaultScreen; }

    // --- Data for screens, at most one value each ---

    void SetCustomScreenData(ScreenId screenId, ScreenData data);
    bool RemoveCustomScreenData(ScreenId screenId);
    bool HasCustomScreenData(ScreenId screenId) const { return _customScreenData.contains(screenId); }

    // Takes it, or only reads it. Data of another type stays and gives nothing.
    template <class T>
    std::optional<T> TryGetCustomScreenData(ScreenId screenId, bool removeAfterGet = true) {
        const auto found = _customScreenData.find(screenId);
        const std::optional<T> data = found != _customScreenData.end() ? found->second.template As<T>() : std::nullopt;
        if (data) {
            NoticeDataTaken(screenId, removeAfterGet);
        }
        return data;
    }

    // --- The screens that are there ---

    bool Add(Ref<CanvasElement> item) override;
    bool Remove(Ref<CanvasElement> item) override;

    Ref<CanvasScreen> GetScreen(ScreenId screenId) const;
    // None when it isn't a T.
    template <class T>
    Ref<T> TryGetScreen(ScreenId screenId) const {
        return GetScreen(screenId).template As<T>();
    }
    bool IsScreenOpened(ScreenId screenId) const { return GetScreenState(screenId) == ScreenState::Open; }
    ScreenState GetScreenState(ScreenId screenId) const;
    std::vector<ScreenId> GetScreensByState(ScreenState state) const;
    std::vector<ScreenId> GetOpenScreens() const { return GetScreensByState(ScreenState::Open); }
    std::vector<ScreenId> GetLoadedScreens() const;

    // --- Loading ---

    void RegisterScreenHolder(ScreenId screenId, Ref<CanvasScreenHolder> canvasScreenHolder,
                              bool foreceRigister = false);
    void UnregisterScreenHolder(ScreenId screenId, Ref<CanvasScreenHolder> canvasScreenHolder);

    // Loads it without opening it. False when it was there, or can't be loaded.
    BoolTask PreloadScreenAsync(ScreenId screenId);
    engine::Task<> WaitForScreenLoadAsync(ScreenId screenId);
    bool IsScreenLoaded(ScreenId screenId) const { return GetScreen(screenId) != nullptr; }
    bool IsScreenLoading(ScreenId screenId) const { return _loadingScreens.contains(screenId); }
    bool IsAnyScreenLoading() const { return !_loadingScreens.empty(); }
    // Real seconds that its last load took; -1 when it never was loaded.
    float GetScreenLoadTime(ScreenId screenId) const;
    const std::unordered_map<ScreenId, float>& GetLoadTimeStatistics() const { return _loadTimes; }
    const std::vector<Ref<CanvasScreenResourceIdSO>>& GetScreenResources() const { return screenResources; }
    // Whether its table has the screen: an interface may lack some that others have.
    bool HasScreen(ScreenId screenId) const;
    // After a change of `screenResources`.
    void RebuildResourceCache() const;

    // --- Unloading ---

    // False when it isn't there, or is open.
    bool UnloadScreen(ScreenId screenId);
    void UnloadAllLoadedScreens(); // but for the open ones, and those that came with their scene
    void ForceUnloadUnusedScreens() { CheckAndUnloadUnusedScreens(); }
    // Real seconds; -1 for a screen that can't be loaded.
    float GetTimeSinceLastUse(ScreenId screenId) const;

    // Forgets everything but the settings.
    void Reset();

    FIELDS(_popUp, screenResources, defaultScreen, _parentOpenDelay, _parentCloseDelay, enableDebugLogs, enableEvents,
           maxHistorySize, enableAutoUnload, unloadCheckInterval, OnScreenOpened, OnScreenClosed, OnScreenLoadStarted,
           OnScreenLoadCompleted, OnScreenLoadFailed, OnActiveScreenChanged)

protected:
    void WhenLoaded() override;

private:
    friend class CanvasScreenAutoUnloadManager;

    // The request, step by step: ScreenNavigation.cpp
    BoolTask UpdateScreenGuarded(ScreenId screenId, ScreenParameter parameter);
    BoolTask UpdateScreenInternal(ScreenId screenId, ScreenParameter parameter);
    BoolTask ExecuteScreenInstruction(ScreenId screenId, ScreenParameter parameter);
    BoolTask ExecuteOpenAndFocus(ScreenId screenId, ScreenParameter parameter, const char* message);
    BoolTask ExecuteOpenExclusive(ScreenId screenId, ScreenParameter parameter);
    BoolTask ExecuteToggle(ScreenId screenId, ScreenParameter parameter);
    BoolTask ExecuteCloseAndFocusPrevious(ScreenId screenId);
    BoolTask ExecuteCloseIfOpen(ScreenId screenId, const char* message);
    BoolTask ExecuteCloseAdditive(ScreenId screenId);
    BoolTask ExecuteCloseAll();
    BoolTask OpenIfClosed(ScreenId screenId, ScreenParameter parameter);
    BoolTask CloseIfOpened(ScreenId screenId);
    engine::Task<> HandleParentElementsBeforeOpen(ScreenId screenId);
    engine::Task<> HandleParentElementsAfterClose(ScreenId screenId);

    // ScreenBack.cpp
    void SetActiveScreen(ScreenId screenId, const ScreenParameter& parameter);
    BoolTask LoadAgain(ScreenId screenId);
    engine::Task<> SetActiveScreenFromHistory(ScreenId closingScreenId = {});
    BoolTask OpenDefaultScreen();

    // ScreenRegistry.cpp
    void EnterScreen(ScreenId screenId, Ref<CanvasScreen> screen);
    void ForgetScreen(ScreenId screenId);
    void LeaveHistory(ScreenId screenId);
    void NoticeDataTaken(ScreenId screenId, bool isRemoved);

    // ScreenLoading.cpp
    Ref<CanvasScreenResourceIdSO> GetResource(ScreenId screenId) const;
    void UpdateScreenLastUsedTime(ScreenId screenId);
    engine::Task<> LoadAndUpdateScreen(ScreenId screenId, ScreenParameter parameter);
    BoolTask LoadScreenAsync(ScreenId screenId, Ref<CanvasScreenResourceIdSO> resource);
    engine::Task<Ref<engine::SceneObject>> LoadTemplate(ScreenId screenId, std::string path);
    void PlaceScreen(ScreenId screenId, const engine::SceneObject& screenTemplate, engine::SceneObject* parent);
    bool IsUnused(const CanvasScreenResourceIdSO& resource) const;
    void CheckAndUnloadUnusedScreens();
    void EnsureAutoUnloadManager();

    void FireEvent(const ScreenEvent& event, ScreenId screenId) const;
    void LogDebug(const std::string& message) const;
    void LogWarning(const std::string& message) const;
    void LogError(const std::string& message) const;

    Ref<CanvasScreenIdSO> _popUp;        // opened over the others by whoever has to tell or ask something
    Ref<CanvasScreenIdSO> defaultScreen; // at the bottom of the history, and shown when something went wrong
    float _parentOpenDelay = 0.05f;      // seconds between the parents and the screen
    float _parentCloseDelay = 0.05f;

    using ScreenRow = std::pair<ScreenId, Ref<CanvasScreen>>;

    std::vector<ScreenRow> _screenDictionary; // in the order of their arrival
    std::unordered_map<ScreenId, Ref<CanvasScreenHolder>> _holderDictionary;
    std::unordered_map<ScreenId, ScreenData> _customScreenData;
    std::unordered_set<ScreenId> _loadingScreens;
    std::unordered_map<ScreenId, float> _loadTimes;
    mutable std::optional<std::unordered_map<ScreenId, Ref<CanvasScreenResourceIdSO>>> _resourceCache;
    ScreenHistory _screenHistory;
    Ref<CanvasScreenIdSO> _activeScreen;
    Ref<CanvasScreenIdSO> _previousScreen;

    static inline Ref<CanvasScreenAutoUnloadManager> _autoUnloadManager;
};

} // namespace ui
