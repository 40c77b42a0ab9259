#pragma once
// GamePluginManager: starts the game's plugins, the most important one first, each within its own time. Those that
// couldn't for want of a connection are started when it is back. See IPlugin.h.
//
// While the window is hidden no frames are made, so that game and plugins stand still without its doing.

#include "engine/scene/Component.h"
#include "game/foundation/plugins/IPlugin.h"

#include <vector>

namespace services {

class GamePluginManager : public engine::Component, public foundation::IPluginManager {
    COMPONENT(GamePluginManager, Component)

public:
    static engine::Ref<GamePluginManager> Get(); // made on first use, outlives all scenes

    engine::Routine Initialize() override;
    void AddPlugin(foundation::IPlugin& plugin) override;
    void RemovePlugin(foundation::IPlugin& plugin) override;

    std::string Describe() const; // one line a plugin

private:
    using Plugin = foundation::IPlugin*;

    void WhenCreated();
    bool IsRegistered(Plugin plugin) const;
    void RememberForLater(Plugin plugin);
    void OnBecameOnline();
    engine::Routine RetrySkippedOffline();
    engine::Routine Start(Plugin plugin, const char* step);
    engine::Routine InitializePluginWithTimeout(Plugin plugin);
    engine::Routine RunPlugin(Plugin plugin);
    bool ShouldAbort(Plugin plugin, double deadline) const;

    std::vector<Plugin> _plugins;
    std::vector<Plugin> _skippedOffline;
    bool _retryingSkipped = false;
};

} // namespace services
