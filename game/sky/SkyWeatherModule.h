#pragma once
// What the sky is made of: drivers, which are always there, and modules, which components add to it.

#include "engine/scene/Component.h"

namespace sky {

class QualityTier;
class SkyWeatherSystem;

struct ISkyWeatherModule {
    virtual ~ISkyWeatherModule() = default;
    virtual void Initialize(SkyWeatherSystem& system) = 0;
    virtual void Tick(float deltaTime) = 0;
    virtual void Shutdown() = 0;
};

// A driver that does more or less by the quality of the picture.
struct ISkyWeatherQualityReceiver {
    virtual void OnQualityTierApplied(const QualityTier& tier, int tierIndex) = 0;

protected:
    ~ISkyWeatherQualityReceiver() = default;
};

// The base of components that add something to the sky: it finds the sky by itself, also one that comes later, and runs
// while the picture's quality allows it.
class SkyWeatherModule : public engine::Component, public ISkyWeatherModule {
    COMPONENT(SkyWeatherModule, Component)

public:
    int order = 0; // smaller ones tick first

    FIELDS(order, _minimumTier, _tickStride)

    int GetMinimumTier() const { return _minimumTier; }
    void SetMinimumTier(int tier); // 0 low to 3 ultra
    int GetTickStride() const { return _tickStride; }
    void SetTickStride(int frames); // ticks only in each so many-th frame, with all the time since then

    // The one that ticks it, and the one that it is registered with. None when there is none.
    SkyWeatherSystem* GetSystem() const { return _system.Get(); }
    SkyWeatherSystem* GetOwner() const { return _owner.Get(); }
    bool IsRunning() const { return _isRunning; }

    void Initialize(SkyWeatherSystem& system) override;
    void Tick(float deltaTime) override;
    void Shutdown() override;

    // For the system, which tells its modules what happens.
    void SetOwner(SkyWeatherSystem* owner);
    void RefreshRunning(int tierIndex);
    void HandleTierChanged(const QualityTier& tier, int tierIndex);
    void HandleLowMemory();
    void HandleApplicationPause(bool isPaused);
    void HandleSnap();

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();

    virtual void OnModuleStart() {}
    virtual void OnModuleStop() {}
    virtual void OnModuleTick(float /*deltaTime*/) {}
    virtual void OnTierChanged(const QualityTier& /*tier*/, int /*tierIndex*/) {}
    virtual void OnLowMemory() {}
    virtual void OnApplicationPaused(bool /*isPaused*/) {}
    virtual void OnSnap() {} // the weather has jumped

private:
    void RegisterWhenReady(SkyWeatherSystem& system);

    int _minimumTier = 0;
    int _tickStride = 1;
    engine::Ref<SkyWeatherSystem> _system;
    engine::Ref<SkyWeatherSystem> _owner;
    float _accumulated = 0.0f;
    int _phase = 0; // so that modules with the same stride tick in different frames
    bool _isRunning = false;
};

} // namespace sky
