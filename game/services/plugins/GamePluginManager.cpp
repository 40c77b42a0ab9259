/*
 * Starts registered plugins one after another and gives those that lacked a connection another
 * chance. Initialize sorts and walks the list; a plugin that may start goes through Start, which
 * waits in InitializePluginWithTimeout while RunPlugin does the work as a routine of its own.
 * _skippedOffline holds those to retry, and InternetManager's OnBecameOnline sets
 * RetrySkippedOffline going. The lists hold bare pointers, and a plugin may be removed during a
 * co_await, so it is looked up in _plugins again after the wait.
 */
#include "game/services/plugins/GamePluginManager.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/analytics/ConsentManager.h"
#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/net/InternetManager.h"

#include <algorithm>

using namespace engine;
using analytics::BootBreadcrumbs;
using analytics::ConsentManager;
using foundation::GameDebug;
using foundation::IPlugin;

namespace services {

COMPONENT_CODE(GamePluginManager)

static bool Contains(const std::vector<IPlugin*>& plugins, IPlugin* plugin) {
    return std::ranges::find(plugins, plugin) != plugins.end();
}

Ref<GamePluginManager> GamePluginManager::Get() {
    static Ref<GamePluginManager> instance;
    if (!instance) {
        instance = &foundation::MakePersistentService<GamePluginManager>("PluginManager");
    }
    return instance;
}

void GamePluginManager::WhenCreated() {
    InternetManager::Instance()->OnBecameOnline.Add(this, [this] { OnBecameOnline(); });
}

bool GamePluginManager::IsRegistered(Plugin plugin) const { return Contains(_plugins, plugin); }

void GamePluginManager::AddPlugin(IPlugin& plugin) {
    GameDebug::Log("PluginManager: Adding Plugin " + plugin.GetName());
    if (!IsRegistered(&plugin)) {
        _plugins.push_back(&plugin);
    }
}

void GamePluginManager::RemovePlugin(IPlugin& plugin) {
    std::erase(_plugins, &plugin);
    // Must leave this list too, or a later retry would start from a stale pointer.
    std::erase(_skippedOffline, &plugin);
}

void GamePluginManager::RememberForLater(Plugin plugin) {
    // A plugin that retries by itself isn't listed, else it could be started from two sides; one
    // that is listed already isn't added twice.
    if (!plugin->RetriesItselfWhenOnline() && !Contains(_skippedOffline, plugin)) {
        _skippedOffline.push_back(plugin);
    }
}

Routine GamePluginManager::Initialize() {
    // The highest priority comes first, and equal ones keep their order: 5, 10, 5 becomes 10, then
    // the first 5, then the second.
    std::ranges::stable_sort(_plugins, std::greater(), &IPlugin::GetPriority);
    // A copy, because plugins may be added or removed while one is awaited, which would upset a
    // loop over _plugins itself. What is added meanwhile isn't part of this pass.
    const std::vector<Plugin> plugins = _plugins;
    for (const Plugin plugin : plugins) {
        if (!IsRegistered(plugin)) {
            continue; // it went while others started
        }
        const std::string name = plugin->GetName();
        GameDebug::Log(Format("PluginManager: Checking Plugin {0} for initialization at {1}", name, Time::GetNow()));
        if (plugin->RequireInternetForInitialize() && !InternetManager::Instance()->IsProbablyOnline()) {
            GameDebug::LogWarning("PluginManager: Plugin " + name +
                                  " requires internet but is offline. Skipping initialization.");
            BootBreadcrumbs::Note("plugin_skip_offline", name);
            RememberForLater(plugin);
        } else if (plugin->RequireConsentForInitialize() && !ConsentManager::HasConsent()) {
            GameDebug::LogWarning("PluginManager: Plugin " + name +
                                  " requires consent but consent has not been granted. Skipping initialization.");
            // Missing consent doesn't put a plugin on the list for retries, as a returning
            // connection wouldn't change it.
            BootBreadcrumbs::Note("plugin_skip_consent", name);
        } else {
            GameDebug::Log(Format("PluginManager: Initializing Plugin {0} at {1}", name, Time::GetNow()));
            co_await Start(plugin, "plugin");
        }
    }
}

Routine GamePluginManager::Start(Plugin plugin, const char* step) {
    // Copied, since the plugin may be gone after the wait while the log still needs its name.
    const std::string name = plugin->GetName();
    BootBreadcrumbs::Start(step, name);
    co_await InitializePluginWithTimeout(plugin);
    // The end of the wait doesn't mean success: the plugin may have thrown, been stopped or been
    // removed. So it is asked itself, but only if it is still registered.
    const bool isStarted = IsRegistered(plugin) && plugin->IsInitialized();
    BootBreadcrumbs::Done(step, name, isStarted);
    if (isStarted) {
        GameDebug::Log(Format("PluginManager: Plugin {0} initialized at {1}", name, Time::GetNow()));
        // Success takes it off the list; a failed retry leaves it there for the next connection.
        std::erase(_skippedOffline, plugin);
        co_return;
    }
    GameDebug::LogWarning(Format("PluginManager: Plugin {0} failed to initialize at {1}", name, Time::GetNow()));
    // A failure while online isn't remembered: a returning connection is what sets off a retry,
    // and it wouldn't help here.
    if (IsRegistered(plugin) && plugin->RequireInternetForInitialize() &&
        !InternetManager::Instance()->IsProbablyOnline()) {
        RememberForLater(plugin);
    }
}

// What is stopped here never goes on. The service behind it may still answer its plugin later.
Routine GamePluginManager::InitializePluginWithTimeout(Plugin plugin) {
    // Runs beside this routine, so that the loop below can check on it each frame and stop it.
    const RoutineRef start = StartRoutine(RunPlugin(plugin));
    const double deadline = Time::GetRealNow() + plugin->GetInitTimeoutSeconds();
    while (start) {
        // Registration is asked first, because ShouldAbort calls the plugin.
        if (!IsRegistered(plugin) || ShouldAbort(plugin, deadline)) {
            StopRoutine(start);
            break;
        }
        co_await NextFrame();
    }
}

Routine GamePluginManager::RunPlugin(Plugin plugin) {
    const std::string name = plugin->GetName();
    try {
        co_await plugin->Initialize(this);
    } catch (...) {
        // Logged and not passed on, so that one plugin's exception doesn't keep the next ones from
        // starting.
        GameDebug::LogError(Format("PluginManager: Plugin {0} threw during initialization: {1}", name,
                                   Log::GetReason(std::current_exception())));
    }
}

bool GamePluginManager::ShouldAbort(Plugin plugin, double deadline) const {
    // Once the first check has ended, this answer changes only after the debounce, so a short
    // dropout doesn't abort a start.
    if (plugin->RequireInternetForInitialize() && !InternetManager::Instance()->IsProbablyOnline()) {
        GameDebug::LogWarning("PluginManager: Plugin " + plugin->GetName() +
                              " went offline during initialization. Aborting without waiting for timeout. Continuing "
                              "with the next plugin.");
        return true;
    }
    if (Time::GetRealNow() > deadline) {
        GameDebug::LogWarning(Format("PluginManager: Plugin {0} initialization timed out after {1}s (slow/no "
                                     "internet?). Continuing with the next plugin.",
                                     plugin->GetName(), plugin->GetInitTimeoutSeconds()));
        return true;
    }
    return false;
}

void GamePluginManager::OnBecameOnline() {
    // One pass at a time, else a plugin that is awaited in the first would be started again by the
    // second.
    if (!_retryingSkipped && !_skippedOffline.empty()) {
        StartRoutine(RetrySkippedOffline());
    }
}

Routine GamePluginManager::RetrySkippedOffline() {
    _retryingSkipped = true;
    const std::vector<Plugin> skipped = _skippedOffline;
    for (const Plugin plugin : skipped) {
        if (!IsRegistered(plugin) || plugin->IsInitialized()) {
            std::erase(_skippedOffline, plugin);
            continue;
        }
        if (!InternetManager::Instance()->IsOnline()) {
            break; // the others wait for the next time
        }
        if (plugin->RequireConsentForInitialize() && !ConsentManager::HasConsent()) {
            // Stays on the list and is looked at again when the connection next returns.
            continue;
        }
        GameDebug::Log(Format("PluginManager: Connection is back - initializing skipped Plugin {0} at {1}",
                              plugin->GetName(), Time::GetNow()));
        co_await Start(plugin, "plugin_retry");
    }
    // Reached after the break too; while the flag is set, OnBecameOnline starts no pass.
    _retryingSkipped = false;
}

std::string GamePluginManager::Describe() const {
    std::string text;
    for (const Plugin plugin : _plugins) {
        const bool waits = Contains(_skippedOffline, plugin);
        text += plugin->GetName() +
                (plugin->IsInitialized() ? ": runs"
                 : waits                 ? ": waits for a connection"
                                         : ": off") +
                "\n";
    }
    return text;
}

} // namespace services
