// Which screen of a controller has the focus, and the way back.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;

namespace ui {

void CanvasScreenControllerSO::SetActiveScreen(ScreenId screenId, const ScreenParameter& parameter) {
    _previousScreen = _activeScreen;
    _activeScreen = screenId;
    _screenHistory.Push(screenId, parameter);
    FireEvent(OnActiveScreenChanged, _activeScreen);
}

// What was unloaded meanwhile comes back. False when it can't.
Task<bool> CanvasScreenControllerSO::LoadAgain(ScreenId screenId) {
    if (screenId && !IsScreenLoaded(screenId)) {
        co_await PreloadScreenAsync(screenId);
        co_await WaitForScreenLoadAsync(screenId);
    }
    co_return IsScreenLoaded(screenId);
}

// The last entry is never taken away, so that something is left to show.
Task<> CanvasScreenControllerSO::SetActiveScreenFromHistory(ScreenId closingScreenId) {
    _previousScreen = _activeScreen;
    if (_screenHistory.IsEmpty()) {
        _activeScreen = {};
        LogDebug("No screens in history, cleared active screen");
        FireEvent(OnActiveScreenChanged, _activeScreen);
        co_return;
    }
    if (closingScreenId && _screenHistory.GetCount() > 1 && _screenHistory.GetNewest().screenId == closingScreenId) {
        _screenHistory.Pop();
    }
    const ScreenHistory::Entry entry = _screenHistory.GetNewest();
    _activeScreen = entry.screenId;
    if (!IsScreenLoaded(entry.screenId)) {
        const Ref<Scene> scene = &Scenes::GetActive();
        const bool isBack = co_await LoadAgain(entry.screenId);
        if (!scene || _activeScreen != entry.screenId) {
            co_return; // its scene has ended, or another screen was asked for
        }
        if (!isBack && _screenHistory.GetCount() > 1) {
            _screenHistory.Remove(entry.screenId);
            co_return co_await SetActiveScreenFromHistory();
        }
    }
    if (IsScreenLoaded(entry.screenId) && !IsScreenOpened(entry.screenId)) {
        co_await HandleParentElementsBeforeOpen(entry.screenId);
        if (!IsScreenLoaded(entry.screenId)) {
            co_return; // its scene has ended meanwhile
        }
        GetScreen(entry.screenId)->OpenCanvas(entry.parameter.appear, entry.parameter.speed);
        LogDebug("Focused previous screen from history: " + entry.screenId->GetName());
        FireEvent(OnScreenOpened, entry.screenId);
    }
    LogDebug("Set active screen from history: " + entry.screenId->GetName());
    FireEvent(OnActiveScreenChanged, _activeScreen);
}

void CanvasScreenControllerSO::ClearHistory() {
    _screenHistory.Clear();
    _previousScreen = {};
    _activeScreen = defaultScreen;
    _screenHistory.Push(defaultScreen, ScreenParameter::Default());
    LogDebug("Screen history cleared");
}

bool CanvasScreenControllerSO::CanGoBack() const {
    const Ref<CanvasScreen> screen = GetScreen(_activeScreen);
    return !isWayBackOpen || isWayBackOpen() || (screen && screen->_currentSubMenuDepth > 0);
}

Task<bool> CanvasScreenControllerSO::GoBack() {
    if (!CanGoBack()) {
        co_return false;
    }
    try {
        if (_screenHistory.IsEmpty()) {
            co_await UpdateScreenInternal(defaultScreen, ScreenParameter::OpenExclusive());
            co_return true;
        }
        const ScreenHistory::Entry newest = _screenHistory.GetNewest();
        const Ref<CanvasScreen> screen = GetScreen(newest.screenId);
        if (screen && screen->_currentSubMenuDepth > 0) {
            screen->OnSubMenuClosed(); // it may have closed all of them
            screen->_currentSubMenuDepth = std::max(screen->_currentSubMenuDepth - 1, 0);
            co_return true;
        }
        if (!screen && !IsScreenLoading(newest.screenId)) { // it was unloaded, so there is nothing to close
            co_await SetActiveScreenFromHistory(newest.screenId);
            co_return true;
        }
        ScreenParameter closing = newest.parameter;
        closing.open = false;
        closing.data = {}; // or the screen would find it again when it is next opened
        co_return co_await UpdateScreenInternal(newest.screenId, closing);
    } catch (...) {
        LogError("Error during GoBack: " + Log::GetReason(std::current_exception()));
    }
    co_return false;
}

Task<bool> CanvasScreenControllerSO::GoBack(int steps) {
    for (int step = 1; step <= steps; ++step) {
        if (!co_await GoBack()) {
            co_return false;
        }
        if (IsAtDefaultScreen()) {
            LogDebug(Format("Reached default screen during multi-step GoBack, stopping at step {0}", step));
            co_return true;
        }
    }
    co_return steps > 0;
}

Task<bool> CanvasScreenControllerSO::GoBackToDefault() {
    if (!defaultScreen) {
        LogError("No default screen configured");
        co_return false;
    }
    for (const ScreenId& screenId : GetOpenScreens()) {
        GetScreen(screenId)->CloseCanvas();
        FireEvent(OnScreenClosed, screenId);
    }
    _screenHistory.Clear();
    co_return co_await OpenDefaultScreen();
}

// A screen that has been told to close counts as open until the next frame and wouldn't be opened again before.
Task<bool> CanvasScreenControllerSO::OpenDefaultScreen() {
    const Ref<Scene> scene = &Scenes::GetActive();
    co_await NextFrame();
    if (!scene) {
        co_return false; // the next one has a first screen of its own
    }
    co_return co_await OpenScreen(defaultScreen);
}

} // namespace ui
