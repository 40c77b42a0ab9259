// How a screen controller loads screens that aren't there yet, and unloads those that nobody needs.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/ui/screens/AnalyticsMenuLogger.h"
#include "game/ui/screens/CanvasScreenAutoUnloadManager.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;

namespace ui {

// --- Holders ---

void CanvasScreenControllerSO::RegisterScreenHolder(ScreenId screenId, Ref<CanvasScreenHolder> canvasScreenHolder,
                                                    bool foreceRigister) {
    // Both are dereferenced for the log below, so a null ends the call before the dictionary is
    // touched.
    if (!screenId || !canvasScreenHolder) {
        LogError("Cannot register screen holder: screenId or holder is null");
        return;
    }
    const std::string names = screenId->GetName() + "  " + canvasScreenHolder->GetObject().GetName();
    // try_emplace leaves a holder that is already there untouched and says so with false. The
    // first one to register therefore keeps the place, unless the caller forces the change.
    if (_holderDictionary.try_emplace(screenId, canvasScreenHolder).second) {
        LogDebug("Registered screen holder for: " + names);
    } else if (foreceRigister) {
        _holderDictionary[screenId] = canvasScreenHolder;
        LogDebug("Force re-registered screen holder for: " + names);
    } else {
        LogDebug("Screen holder already registered for: " + names);
    }
}

void CanvasScreenControllerSO::UnregisterScreenHolder(ScreenId screenId, Ref<CanvasScreenHolder> canvasScreenHolder) {
    const auto found = _holderDictionary.find(screenId);
    // The holder has to be the registered one. If B has replaced A by force, a late call for A
    // finds B here and leaves it in place.
    if (screenId && canvasScreenHolder && found != _holderDictionary.end() && found->second == canvasScreenHolder) {
        _holderDictionary.erase(found);
        LogDebug("Unregistered screen holder for: " + screenId->GetName() + "  " +
                 canvasScreenHolder->GetObject().GetName());
    }
}

// --- What can be loaded ---

void CanvasScreenControllerSO::RebuildResourceCache() const {
    // Starts from an empty map even if there was one before, so entries that have left
    // screenResources don't survive. Where two resources name the same screen, the later one in
    // the list wins.
    _resourceCache.emplace();
    for (const Ref<CanvasScreenResourceIdSO>& resource : screenResources) {
        if (resource && resource->screenId) {
            (*_resourceCache)[resource->screenId] = resource;
        }
    }
    LogDebug(Format("Resource cache rebuilt with {0} entries", _resourceCache->size()));
}

Ref<CanvasScreenResourceIdSO> CanvasScreenControllerSO::GetResource(ScreenId screenId) const {
    // The map is built at the first question and then kept. A change to screenResources shows here
    // only after RebuildResourceCache has run again.
    if (!_resourceCache) {
        RebuildResourceCache();
    }
    const auto found = _resourceCache->find(screenId);
    return found != _resourceCache->end() ? found->second : Ref<CanvasScreenResourceIdSO>();
}

void CanvasScreenControllerSO::UpdateScreenLastUsedTime(ScreenId screenId) {
    if (const Ref<CanvasScreenResourceIdSO> resource = GetResource(screenId)) {
        // The time is kept in the resource, on the real clock, so it also runs on while the world
        // is held. GetTimeSinceLastUse has to read the same clock.
        resource->lastUsedTime = static_cast<float>(Time::GetRealNow());
        LogDebug("Updated last used time for screen: " + screenId->GetName());
    }
}

float CanvasScreenControllerSO::GetTimeSinceLastUse(ScreenId screenId) const {
    const Ref<CanvasScreenResourceIdSO> resource = GetResource(screenId);
    // -1 stands for a screen without a resource. It is below every positive unloadAfter, so such a
    // screen never looks overdue.
    return resource ? static_cast<float>(Time::GetRealNow()) - resource->lastUsedTime : -1.0f;
}

float CanvasScreenControllerSO::GetScreenLoadTime(ScreenId screenId) const {
    const auto found = _loadTimes.find(screenId);
    return found != _loadTimes.end() ? found->second : -1.0f;
}

// --- Loading ---

namespace {

// Takes a screen off the list of those that are being loaded, however that ends.
class LoadingMark {
public:
    // The mark holds a reference to the set, so the set has to outlive it. The destructor also
    // runs when an exception ends the load; otherwise the screen would count as loading for good
    // and its requests would be cancelled.
    LoadingMark(std::unordered_set<Ref<CanvasScreenIdSO>>& all, Ref<CanvasScreenIdSO> screenId)
        : _all(all), _screenId(screenId) {
        _all.insert(screenId);
    }

    ~LoadingMark() { _all.erase(_screenId); }

    // A copy would take the screen off the list when it ends, while the load may still be running.
    LoadingMark(const LoadingMark&) = delete;
    LoadingMark& operator=(const LoadingMark&) = delete;

private:
    std::unordered_set<Ref<CanvasScreenIdSO>>& _all;
    Ref<CanvasScreenIdSO> _screenId;
};

} // namespace

// Second half of a request for a screen that wasn't there: UpdateScreenInternal hands the
// parameter over, and gets it back once the screen is placed. If the load fails, the request ends
// here.
Task<> CanvasScreenControllerSO::LoadAndUpdateScreen(ScreenId screenId, ScreenParameter parameter) {
    const Ref<CanvasScreenResourceIdSO> resource = GetResource(screenId);
    if (!resource) {
        LogError("No resource found for screen: " + screenId->GetName());
        co_return;
    }
    if (!_holderDictionary.contains(screenId)) {
        // Only a warning: LoadScreenAsync then places the screen without a parent.
        LogWarning("No holder found for screen: " + screenId->GetName() + ", using default holder");
    }
    if (co_await LoadScreenAsync(screenId, resource)) {
        co_await UpdateScreenInternal(screenId, std::move(parameter));
    }
}

Task<bool> CanvasScreenControllerSO::PreloadScreenAsync(ScreenId screenId) {
    const Ref<CanvasScreenResourceIdSO> resource = screenId ? GetResource(screenId) : nullptr;
    // True means that this very call has loaded the screen. One that is there already, or is on
    // its way through another call, gives false as well.
    if (!resource || IsScreenLoaded(screenId) || IsScreenLoading(screenId)) {
        co_return false;
    }
    co_return co_await LoadScreenAsync(screenId, resource);
}

Task<> CanvasScreenControllerSO::WaitForScreenLoadAsync(ScreenId screenId) {
    // Comes back at once if nothing is being loaded. It doesn't tell whether the load succeeded,
    // so callers have to check that themselves.
    co_await Until([this, screenId] { return !IsScreenLoading(screenId); });
}

Task<bool> CanvasScreenControllerSO::LoadScreenAsync(ScreenId screenId, Ref<CanvasScreenResourceIdSO> resource) {
    const std::string& name = screenId->GetName();
    try {
        LogDebug("Loading screen: " + name);
        const double begin = Time::GetRealNow();
        // The holder is looked up before the wait. One that is registered during the load has no
        // effect on this screen.
        const auto holder = _holderDictionary.find(screenId);
        const bool hasHolder = holder != _holderDictionary.end();
        const Ref<CanvasScreenHolder> place = hasHolder ? holder->second : nullptr;
        const Ref<SceneObject> screenTemplate = co_await LoadTemplate(screenId, resource->GetResourcePath());
        // The reference turns null when its object is destroyed during the wait, and hasHolder
        // still knows that there was one. Without it, a screen whose holder is gone would be
        // placed without a parent, like one that never had a holder.
        if (hasHolder && !place) {
            LogWarning("Holder for " + name + " was destroyed during load; dropping it");
        } else if (!screenTemplate) {
            LogError("Failed to load screen: " + name);
        } else if (!screenTemplate->GetComponent<CanvasScreen>()) {
            LogError("Loaded object does not contain CanvasScreen component: " + name);
        } else {
            PlaceScreen(screenId, *screenTemplate, place ? &place->GetObject() : nullptr);
            // Measured from before the load until the screen is placed and set up, not just for
            // reading the resource.
            _loadTimes[screenId] = static_cast<float>(Time::GetRealNow() - begin);
            LogDebug(Format("Successfully loaded screen: {0} in {1:F2}s", name, _loadTimes[screenId]));
            FireEvent(OnScreenLoadCompleted, screenId);
            co_return true;
        }
    } catch (...) {
        LogError("Exception loading screen " + name + ": " + Log::GetReason(std::current_exception()));
    }
    // Reached by an exception and by each of the refusals above, as success has returned before.
    // Those who wait for the load thus hear of its end either way.
    FireEvent(OnScreenLoadFailed, screenId);
    co_return false;
}

Task<Ref<SceneObject>> CanvasScreenControllerSO::LoadTemplate(ScreenId screenId, std::string path) {
    // Set before the event, so listeners already find the screen loading. It ends with this
    // function, before LoadScreenAsync places the screen; otherwise the request that follows the
    // load would be cancelled because the screen is still loading.
    const LoadingMark mark(_loadingScreens, screenId);
    FireEvent(OnScreenLoadStarted, screenId);
    const std::shared_ptr<ResourceRequest> load = Resources::LoadLater(path);
    co_await load->Done();
    co_return load->resource.As<SceneObject>();
}

void CanvasScreenControllerSO::PlaceScreen(ScreenId screenId, const SceneObject& screenTemplate, SceneObject* parent) {
    const Ref<CanvasScreen> screen = Instantiate(screenTemplate, parent).GetComponent<CanvasScreen>();
    screen->SetScale(1.0f);
    // Added before ExternalInit, so that it is already on the object when the screen sets itself
    // up.
    screen->GetObject().AddComponent<AnalyticsMenuLogger>();
    screen->ExternalInit();
    EnterScreen(screenId, screen); // which it has done itself if it was made for this controller
}

// --- Unloading ---

bool CanvasScreenControllerSO::UnloadScreen(ScreenId screenId) {
    const Ref<CanvasScreen> screen = GetScreen(screenId);
    if (!screen) {
        return false;
    }
    // An open screen has to be closed first. The callers get false for it, as for a screen that
    // isn't loaded.
    if (screen->GetScreenState() == ScreenState::Open) {
        LogWarning("Cannot unload open screen: " + screenId->GetName());
        return false;
    }
    // The controller lets go of the screen before the object is destroyed, so that no lookup finds
    // a screen that is about to vanish. Load time and custom data go with it; the next load starts
    // without them.
    ForgetScreen(screenId);
    _loadTimes.erase(screenId);
    _customScreenData.erase(screenId);
    screen->GetObject().Destroy();
    LogDebug("Unloaded screen: " + screenId->GetName());
    return true;
}

void CanvasScreenControllerSO::UnloadAllLoadedScreens() {
    for (const Ref<CanvasScreenResourceIdSO>& resource : screenResources) {
        if (resource) {
            // Goes by the resources, so a screen without one stays. Open screens stay too, as
            // UnloadScreen refuses them.
            UnloadScreen(resource->screenId);
        }
    }
    LogDebug("Unloaded all loaded screens");
}

bool CanvasScreenControllerSO::IsUnused(const CanvasScreenResourceIdSO& resource) const {
    const ScreenId screenId = resource.screenId;
    // An unloadAfter of 0 or less keeps the screen for good.
    if (resource.unloadAfter <= 0.0f || !IsScreenLoaded(screenId) || IsScreenOpened(screenId)) {
        return false;
    }
    // A screen in the history is still needed for the way back, and the default screen is where
    // failed requests end up.
    if (_screenHistory.Contains(screenId) || IsScreenLoading(screenId) || screenId == defaultScreen) {
        return false;
    }
    LogDebug("Evaluating screen for unload: " + screenId->GetName());
    // With an unloadAfter of 60 and a last use at second 100, the screen can go from second 160
    // on. The count starts at the last recorded use, which need not be the moment it was closed.
    return GetTimeSinceLastUse(screenId) >= resource.unloadAfter;
}

void CanvasScreenControllerSO::CheckAndUnloadUnusedScreens() {
    LogDebug("Checking for unused screens to unload...");
    for (const Ref<CanvasScreenResourceIdSO>& resource : screenResources) {
        if (resource && IsUnused(*resource) && UnloadScreen(resource->screenId)) {
            LogDebug("Auto-unloaded unused screen: " + resource->screenId->GetName());
        }
    }
}

void CanvasScreenControllerSO::EnsureAutoUnloadManager() {
    // Can be called repeatedly: as long as the manager exists, no second one is made.
    if (!enableAutoUnload || _autoUnloadManager) {
        return;
    }
    SceneObject& object = SceneObject::Create("CanvasScreenAutoUnloadManager");
    // Without this the manager would end with the scene in which it was first needed, and the
    // checks with it.
    Scenes::KeepAcrossLoads(object);
    _autoUnloadManager = &object.AddComponent<CanvasScreenAutoUnloadManager>();
    _autoUnloadManager->Initialize(this, unloadCheckInterval);
    LogDebug("Auto-unload manager started");
}

} // namespace ui
