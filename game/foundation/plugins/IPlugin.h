#pragma once
// IPlugin: a service from outside the game, or one that may be slow, as cloud saving or advertisements. All are started
// one after the other while the game loads. What needs more time than it says is left behind, and the game comes all
// the same.
//
//   IPluginManager::Instance().AddPlugin(*this);

#include "engine/scene/Routine.h"

#include <string>

namespace foundation {

class IPluginManager;

class IPlugin {
public:
    virtual std::string GetName() const = 0; // of its class
    virtual int GetPriority() const = 0;     // higher starts earlier
    virtual bool RequireInternetForInitialize() const = 0;
    virtual bool RequireConsentForInitialize() const { return false; }
    virtual float GetInitTimeoutSeconds() const { return 10.0f; }
    // It starts itself again when the connection is back.
    virtual bool RetriesItselfWhenOnline() const { return false; }
    virtual bool IsInitialized() const = 0; // asked when its start has ended
    virtual engine::Routine Initialize(IPluginManager* manager) = 0;

protected:
    ~IPlugin() = default;
};

class IPluginManager {
public:
    // Throws before the folder of services has offered one.
    static IPluginManager& Instance() { return make(); }
    static inline IPluginManager& (*make)() = nullptr;

    virtual engine::Routine Initialize() = 0; // starts all that were added
    virtual void AddPlugin(IPlugin& plugin) = 0;
    virtual void RemovePlugin(IPlugin& plugin) = 0;

protected:
    ~IPluginManager() = default;
};

} // namespace foundation
