// Which screens a screen controller knows, what they were handed, and what it says about them.

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;
using foundation::GameDebug;

namespace ui {

DATA_ASSET_CODE(CanvasScreenControllerSO)

// --- Screens ---

bool CanvasScreenControllerSO::Add(Ref<CanvasElement> item) {
    RuntimeSet::Add(item);
    const Ref<CanvasScreen> screen = item.As<CanvasScreen>();
    if (screen && screen->screenId) {
        EnterScreen(screen->screenId, screen);
        LogDebug("Added screen to controller: " + screen->GetObject().GetName());
        UpdateScreenLastUsedTime(screen->screenId);
        EnsureAutoUnloadManager();
    }
    return true;
}

// Another screen with the same id makes place for it.
void CanvasScreenControllerSO::EnterScreen(ScreenId screenId, Ref<CanvasScreen> screen) {
    const auto known = std::ranges::find(_screenDictionary, screenId, &ScreenRow::first);
    if (known != _screenDictionary.end()) {
        known->second = screen;
    } else {
        _screenDictionary.emplace_back(screenId, screen);
    }
}

bool CanvasScreenControllerSO::Remove(Ref<CanvasElement> item) {
    RuntimeSet::Remove(item);
    const Ref<CanvasScreen> screen = item.As<CanvasScreen>();
    if (!screen || GetScreen(screen->screenId) != screen) {
        return true; // it was unloaded, and may have been loaded again before it went
    }
    ForgetScreen(screen->screenId);
    LogDebug("Removed screen from controller: " + screen->GetObject().GetName());
    const Scene* scene = screen->GetObject().GetScene();
    if (scene && !scene->IsLoaded()) {
        LeaveHistory(screen->screenId);
    }
    return true;
}

void CanvasScreenControllerSO::ForgetScreen(ScreenId screenId) {
    std::erase_if(_screenDictionary, [&](const ScreenRow& row) { return row.first == screenId; });
}

// The next scene would start with a way back to screens that it doesn't have.
void CanvasScreenControllerSO::LeaveHistory(ScreenId screenId) {
    _screenHistory.Remove(screenId);
    if (_activeScreen == screenId) {
        _activeScreen = {};
    }
    if (_previousScreen == screenId) {
        _previousScreen = {};
    }
}

Ref<CanvasScreen> CanvasScreenControllerSO::GetScreen(ScreenId screenId) const {
    const auto found = std::ranges::find(_screenDictionary, screenId, &ScreenRow::first);
    return screenId && found != _screenDictionary.end() ? found->second : Ref<CanvasScreen>();
}

ScreenState CanvasScreenControllerSO::GetScreenState(ScreenId screenId) const {
    const Ref<CanvasScreen> screen = GetScreen(screenId);
    return screen ? screen->GetScreenState() : ScreenState::None;
}

std::vector<CanvasScreenControllerSO::ScreenId> CanvasScreenControllerSO::GetScreensByState(ScreenState state) const {
    std::vector<ScreenId> screenIds = GetLoadedScreens();
    std::erase_if(screenIds, [&](const ScreenId& screenId) { return GetScreenState(screenId) != state; });
    return screenIds;
}

std::vector<CanvasScreenControllerSO::ScreenId> CanvasScreenControllerSO::GetLoadedScreens() const {
    std::vector<ScreenId> screenIds;
    for (const auto& [screenId, screen] : _screenDictionary) {
        screenIds.push_back(screenId);
    }
    return screenIds;
}

// --- Data for screens ---

void CanvasScreenControllerSO::SetCustomScreenData(ScreenId screenId, ScreenData data) {
    if (screenId) {
        _customScreenData[screenId] = std::move(data);
        LogDebug("Set custom data for screen: " + screenId->GetName());
    }
}

bool CanvasScreenControllerSO::RemoveCustomScreenData(ScreenId screenId) {
    const bool wasThere = _customScreenData.erase(screenId) > 0;
    if (wasThere) {
        LogDebug("Removed custom data for screen: " + screenId->GetName());
    }
    return wasThere;
}

void CanvasScreenControllerSO::NoticeDataTaken(ScreenId screenId, bool isRemoved) {
    if (isRemoved) {
        _customScreenData.erase(screenId);
    }
    LogDebug((isRemoved ? "Retrieved and removed custom data for screen: " : "Retrieved custom data for screen: ") +
             screenId->GetName());
}

// --- What it says ---

void CanvasScreenControllerSO::FireEvent(const ScreenEvent& event, ScreenId screenId) const {
    if (enableEvents) {
        event.Raise(screenId);
    }
}

static std::string WithTime(const std::string& message) {
    return Format("[ScreenController] {0}  {1}", message, static_cast<float>(Time::GetNow()));
}

void CanvasScreenControllerSO::LogDebug(const std::string& message) const {
    if (enableDebugLogs) {
        GameDebug::Log(WithTime(message));
    }
}

void CanvasScreenControllerSO::LogWarning(const std::string& message) const {
    GameDebug::LogWarning(WithTime(message));
}

void CanvasScreenControllerSO::LogError(const std::string& message) const { GameDebug::LogError(WithTime(message)); }

// --- Settings ---

std::vector<std::string> CanvasScreenControllerSO::ValidateConfiguration() const {
    std::vector<std::string> faults;
    for (std::size_t i = 0; i < screenResources.size(); ++i) {
        if (!screenResources[i]) {
            faults.push_back(Format("Screen resource at index {0} is null", i));
        } else if (!screenResources[i]->screenId) {
            faults.push_back(Format("Screen resource at index {0} has null screenId", i));
        }
    }
    if (screenResources.empty()) {
        faults.emplace_back("No screen resources configured");
    }
    if (!defaultScreen) {
        faults.emplace_back("No default screen configured");
    }
    if (maxHistorySize < 1) {
        faults.emplace_back("Maximum history size must be greater than 0");
    }
    return faults;
}

void CanvasScreenControllerSO::WhenLoaded() {
    GameDebug::Log("CanvasScreenControllerSO Enabled  True"); // the game is running
    Reset();
}

void CanvasScreenControllerSO::Reset() {
    for (const ScreenId& screenId : GetOpenScreens()) {
        GetScreen(screenId)->CloseCanvas();
    }
    for (const Ref<CanvasScreenResourceIdSO>& resource : screenResources) {
        if (resource) {
            resource->lastUsedTime = 0.0f;
        }
    }
    _holderDictionary.clear();
    _screenDictionary.clear();
    _customScreenData.clear();
    _loadTimes.clear();
    _screenHistory.Clear();
    _loadingScreens.clear();
    _resourceCache.reset();
    _activeScreen = {};
    _previousScreen = {};
    for (ScreenEvent* event : {&OnScreenOpened, &OnScreenClosed, &OnScreenLoadStarted, &OnScreenLoadCompleted,
                               &OnScreenLoadFailed, &OnActiveScreenChanged}) {
        event->Clear();
    }
    LogDebug("Screen controller reset completed");
}

bool CanvasScreenControllerSO::HasScreen(ScreenId screenId) const {
    return std::ranges::any_of(screenResources, [&screenId](const Ref<CanvasScreenResourceIdSO>& resource) {
        return resource->screenId == screenId;
    });
}

} // namespace ui
