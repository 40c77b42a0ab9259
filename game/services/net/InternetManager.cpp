/*
 * Keeps one answer to whether the game is online and tells others when it changes. Poll runs
 * ComputeConnectivity again and again; that combines the device's state with an optional probe of
 * a page, holds a change back until it has lasted, and hands it to Publish, which raises the
 * events and then runs the waiting actions. WhenCreated sets the shared instance, so Instance only
 * has to make the component.
 */
#include "game/services/net/InternetManager.h"

#include "engine/core/Console.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/net/WebRequest.h"
#include "engine/scene/OwnThread.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;
using foundation::GameDebug;

namespace services {

COMPONENT_CODE(InternetManager)

static constexpr const char* probeSetting = "internet_probe_address";
static constexpr int mostActionsAtOnce = 256;

static Ref<InternetManager> instance;

Ref<InternetManager> InternetManager::Instance() {
    if (!instance) {
        foundation::MakePersistentService<InternetManager>("[InternetManager]");
    }
    return instance;
}

bool InternetManager::HasInstance() { return static_cast<bool>(instance); }

void InternetManager::WhenCreated() {
    // A second component removes itself and leaves the first in charge; WhenEnabled compares with
    // instance so that the second doesn't poll either.
    if (instance) {
        GetObject().Destroy();
        return;
    }
    instance = this;
    probeUrl = StoredSettings::GetText(probeSetting, probeUrl);
}

void InternetManager::WhenEnabled() {
    if (instance == this && !_pollRoutine) {
        _pollRoutine = StartRoutine(Poll());
    }
}

void InternetManager::WhenDisabled() { StopRoutine(_pollRoutine); }

bool InternetManager::IsProbablyOnline() const { return _hasChecked ? _isOnline : Device::IsOnline(); }

Routine InternetManager::Poll() {
    // The first result counts at once, without the debounce, so that a game that starts online
    // needn't wait for it.
    co_await ComputeConnectivity(true);
    while (true) {
        co_await Seconds(checkInterval);
        co_await ComputeConnectivity(false);
    }
}

Routine InternetManager::ComputeConnectivity(bool forceEvent) {
    const bool isAttached = Device::IsOnline();
    bool isOnline = isAttached;
    if (isAttached && requireHttpProbe && !probeUrl.empty()) {
        const WebRequest probe{
            .address = probeUrl, .wantsBody = false, .longestTime = static_cast<double>(probeTimeoutSeconds)};
        const WebAnswer answer = co_await OnOwnThread([probe] { return probe.Fetch(); });
        // Configure may have switched the probe off during the wait; then being attached is
        // enough.
        isOnline = answer.IsGood() || !requireHttpProbe;
    }
    if (isOnline != _lastComputedOnline) {
        _lastComputedOnline = isOnline;
        _lastFlipTime = Time::GetRealNow();
    }
    _hasChecked = true; // before listeners ask
    // With a debounce of 1.5 seconds and a check each second, a flip first seen at 10.0 is held
    // back at 11.0 and published at 12.0. Flipping back in between starts the clock anew.
    if (isOnline != _isOnline && (forceEvent || Time::GetRealNow() - _lastFlipTime >= debounceSeconds)) {
        Publish(isOnline);
    }
}

void InternetManager::Publish(bool isOnline) {
    _isOnline = isOnline;
    // _isOnline is set by now, so a listener who asks IsOnline gets the new state.
    OnConnectivityChanged.Raise(isOnline);
    (isOnline ? OnBecameOnline : OnBecameOffline).Raise();
    // Runs nothing after going offline, as the loop asks _isOnline before each action.
    DrainWhenOnlineQueue();
}

void InternetManager::DrainWhenOnlineQueue() {
    for (int count = 0; _isOnline && !_pendingWhenOnline.empty() && count < mostActionsAtOnce; ++count) {
        // Taken out before it runs, so that an action that throws isn't run again.
        const std::function<void()> action = std::move(_pendingWhenOnline.front());
        _pendingWhenOnline.pop_front();
        try {
            action();
        } catch (...) {
            GameDebug::LogException();
        }
    }
}

void InternetManager::EnqueueWhenOnline(std::function<void()> action) {
    if (!action) {
        return;
    }
    if (_isOnline) {
        action();
    } else {
        _pendingWhenOnline.push_back(std::move(action));
    }
}

void InternetManager::RefreshNow() {
    if (IsActiveAndEnabled()) {
        StartRoutine(ComputeConnectivity(false));
    }
}

void InternetManager::Configure(bool requireProbe, const std::string& newProbeUrl, std::optional<int> timeoutSeconds) {
    requireHttpProbe = requireProbe;
    probeUrl = newProbeUrl.empty() ? probeUrl : newProbeUrl;
    // Without a value the old timeout stays; 0 becomes 1.
    probeTimeoutSeconds = std::max(timeoutSeconds.value_or(probeTimeoutSeconds), 1);
    RefreshNow();
}

void InternetManager::AddConsoleCommands() {
    Console::Add("internet.probe", "ADDRESS: a page that is asked whether there is an internet; none asks nobody",
                 [](const std::vector<std::string>& arguments) {
                     const std::string address = arguments.empty() ? "" : arguments[0];
                     if (!address.empty() && !foundation::SafeUrl::IsWellFormed(address)) {
                         throw std::invalid_argument("\"" + address + "\" is no address of a page.");
                     }
                     StoredSettings::SetText(probeSetting, address);
                     // Set directly, because Configure takes an empty address as a wish to keep
                     // the old one.
                     Instance()->probeUrl = address;
                     Instance()->RefreshNow();
                     return std::string(address.empty() ? "A network counts as the internet." : "Asks " + address);
                 });
}

} // namespace services
