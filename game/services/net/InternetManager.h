#pragma once
// InternetManager: whether the game reaches the internet now. The device only knows whether it is attached to a
// network; a player who wants to be sure sets the address of a page that answers nothing (console: internet.probe
// ADDRESS), which is then asked each second. A new state counts once it has held for a moment, so that a weak
// connection doesn't flicker.

#include "engine/scene/Component.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

namespace services {

class InternetManager : public engine::Component {
    COMPONENT(InternetManager, Component)

public:
    static engine::Ref<InternetManager> Instance(); // made on first use, outlives all scenes
    static bool HasInstance();

    bool IsOnline() const { return _isOnline; }
    // Before the first check has ended: whether there is a network at all.
    bool IsProbablyOnline() const;
    bool HasChecked() const { return _hasChecked; }

    engine::Event<bool> OnConnectivityChanged; // comes before the other two
    engine::Event<> OnBecameOnline;
    engine::Event<> OnBecameOffline;

    // Runs now when the game is online, else when it will be.
    void EnqueueWhenOnline(std::function<void()> action);
    // Checks once more, beside the regular checks.
    void RefreshNow();
    // An empty address keeps the old one.
    void Configure(bool requireProbe, const std::string& newProbeUrl, std::optional<int> timeoutSeconds = {});

    float checkInterval = 1.0f; // seconds of the game
    bool requireHttpProbe = true;
    std::string probeUrl; // none: a network is as good as the internet
    int probeTimeoutSeconds = 3;
    float debounceSeconds = 1.5f; // real ones
    FIELDS(checkInterval, requireHttpProbe, probeUrl, probeTimeoutSeconds, debounceSeconds)

    static void AddConsoleCommands();

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    engine::Routine Poll();
    engine::Routine ComputeConnectivity(bool forceEvent);
    void Publish(bool isOnline);
    void DrainWhenOnlineQueue();

    bool _isOnline = false;
    bool _hasChecked = false;
    bool _lastComputedOnline = false;
    double _lastFlipTime = -999.0; // real seconds since the start
    engine::RoutineRef _pollRoutine;
    std::deque<std::function<void()>> _pendingWhenOnline;
};

} // namespace services
